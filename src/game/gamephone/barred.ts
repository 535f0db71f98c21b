import { session } from '../../core/session';
import { tooYoung } from '../town/world';

/** The flag belongs to one Zoi: after a swap the next one may open the app at once. */
export const car = { zoi: null as string | null, inside: false };

export const ownerInCar = (): boolean => car.inside && car.zoi === session.ownerId;

export const ownerTooYoung = (): boolean => session.ownerId !== null && tooYoung(session.ownerId);
