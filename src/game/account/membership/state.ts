import { createPoller } from '../../../screens/account/api';
import { keyStartsOver } from '../../../screens/account/state/key';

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

/** A key was saved or given up: it is not judged yet, and may be won back if it dies. */
export function judgeAfresh(): void {
  keyStartsOver();
  Object.assign(rejoin, { rlDone: false, rlTries: 0 });
}
