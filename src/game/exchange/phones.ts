import { services } from '../../core/services';

/** The Zoi takes the phone out in the game to text, or puts it away. */
export function phoneHold(zoi: string, on: boolean): void {
  services.HalcyraChat?.phoneHold?.(zoi, on, 'texting');
}

/** The Zoi takes it out, reads, and puts it away. */
export function phoneGlance(zoi: string): void {
  services.HalcyraChat?.phoneMoment?.(zoi, 'reads a DM');
}
