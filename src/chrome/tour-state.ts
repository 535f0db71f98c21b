import { services } from '../core/services';

interface Tour {
  init?(page: Document, hooks: object): void;
  active?(): boolean;
  showing?(): boolean;
  /** True when the tour took the step back as its own. */
  back?(): boolean;
  /** The first-run start; true when it started. */
  auto?(): boolean;
}

declare module '../core/services' {
  interface Services {
    HalcyraTour: Tour;
  }
}

/** The guided tour has started and not ended, even while it waits behind a closed panel. */
export const tourOn = (): boolean => Boolean(services.HalcyraTour?.active?.());

/** The tour is on the screen. Only this holds back what the Ruza do by themselves. */
export const tourShowing = (): boolean => Boolean(services.HalcyraTour?.showing?.() ?? tourOn());

export const tourTakesBack = (): boolean => Boolean(services.HalcyraTour?.back?.());
