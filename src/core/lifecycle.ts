import { guarded } from './async';
import type { SaveState } from './host-env';

/**
 * A moment at which many rooms have something to do. The order stands here; each step lives with its
 * room, which hands it in with `on`. A step that nobody handed in is passed over.
 */
function turningPoint<Moment = void>(source: string) {
  return <const Name extends string>(order: readonly Name[]) => {
    const steps = new Map<Name, (moment: Moment) => unknown>();
    /** A step that fails is logged, and the next one runs all the same. */
    const runStep = (name: Name, moment: Moment) => guarded(source, name, () => steps.get(name)?.(moment));
    return {
      order,
      runStep,
      on(name: Name, step: (moment: Moment) => unknown): void {
        steps.set(name, step);
      },
      /** Every step, in one turn. */
      run(moment: Moment): void {
        for (const name of order) runStep(name, moment);
      },
    };
  };
}

export interface Swap {
  from: string | null;
  to: string;
  /** False for the first owner. */
  isSwap: boolean;
  /** The swap happens under the lock screen, because the panel is open. */
  locked: boolean;
  /** Set by "raise the lock": ties the later steps to the lock that was raised for them. */
  lockToken?: number;
}

/**
 * Another Zoi is played (in the game; core/owner walks it). Only "raise the lock" and "read the
 * contacts" are waited for: what stands between them happens in one turn.
 */
export const ownerChange = turningPoint<Swap>('owner')([
  'raise the lock',
  'miss the ringing call',
  // Saved after the change, open edits would land on the new Zoi.
  'save the card edits',
  'save the memory edits',
  'take the owner',
  'note the take-over',
  'name the owner on the lock',
  'fold the legacy threads',
  'tell the brain',
  'return to the hub',
  'show the loading ring',
  'read the contacts',
  'look for a backup',
  'hide the icon from a child',
  'say ready',
  'close for a child',
  'fill the lock',
]);

export interface SaveLoad {
  state: SaveState;
  /** Another save, in which the same ids may be other people. False for a household switch or a restore. */
  real: boolean;
}

/** The game loaded a save, restored a backup or switched household. */
export const saveLoaded = turningPoint<SaveLoad>('state')([
  'restart the cover',
  'reset the card',
  'forget the calls',
  'forget texting first',
  'reset the witnesses',
  'forget the world',
  'forget the lost numbers',
  'clear the ties',
  'ready the event rows',
  'doubt the owner',
  // After a real load the owner is still the previous save's; the next possession check folds them.
  'fold the legacy threads',
  'drop old moods',
  'forget the last day',
  'look for a backup',
  'copy the portraits',
  'mark the save read',
  'log the load',
  'stop the exchanges',
  'resend what was left on sent',
  'let go of the old texts',
  'redraw',
  'redraw the card',
  'warm the service',
]);

/** A read of the game clock gave an hour. */
export const clockRead = turningPoint('clock')([
  'count a turned day',
  'learn the season',
  'redraw the lock clock',
  'redraw the hub top',
]);

/** The game has refused everything, or said nothing, for some seconds. */
export const gameAway = turningPoint('gate')(['tell the player']);

/** It answers again: what was given up on meanwhile gets another try. */
export const gameBack = turningPoint('gate')([
  'take the notice down',
  'look for blocking screens again',
  'read the clock',
  'read the contacts',
  'copy the portraits',
]);
