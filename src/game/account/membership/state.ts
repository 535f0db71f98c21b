import { createPoller } from '../../../screens/account/api';

/** The automatic rejoin; `rl` is "relink". */
export const rejoin = {
  rlBusy: false,
  /** This death has had its final answer, or all its tries. */
  rlDone: false,
  rlTries: 0,
  rlTimer: undefined as ReturnType<typeof setTimeout> | undefined,
  /** When it last renewed a key. */
  rlOkAt: 0,
};

/** Asks for the seat while a place in line is saved. */
export const waitlistPoller = createPoller();
