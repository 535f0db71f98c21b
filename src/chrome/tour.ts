import { port } from '../core/port';

/** The guided tour, as far as the rest of the app has to make way for it. */
export const tour = port('the tour', 'both', {
  /** It has started and not ended, even while it waits behind a closed panel. */
  active: (): boolean => false,
  /** It is on the screen. Only this holds back what the Ruza do by themselves. */
  showing: (): boolean => false,
  /** True when the tour took the step back as its own. */
  back: (): boolean => false,
  /** The first-run start; true when it started. */
  auto: (): boolean => false,
});
