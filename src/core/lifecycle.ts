import { guarded } from './async';
import type { SaveState } from './host-env';
import { type HostName, supply, want } from './wiring';

/**
 * A moment at which many modules have something to do. The order of the steps stands here; each module registers
 * its own with `on`. Its `home` runs them all; of the game's, the phone app runs those named in `onThePhone`, and
 * alone those in `phoneOnly`.
 */
export function moment<Detail = void>(title: string, logSource: string, home: HostName = 'game') {
  return <const Name extends string>(
    order: readonly Name[],
    onThePhone: readonly NoInfer<Name>[] = [],
    phoneOnly: readonly NoInfer<Name>[] = [],
  ) => {
    const steps = new Map<Name, (detail: Detail) => unknown>();
    const wire = (name: Name) => `step of ${title}: ${name}`;
    for (const name of order) {
      const shared = onThePhone.includes(name) ? 'both' : home;
      want(wire(name), phoneOnly.includes(name) ? 'phone' : shared);
    }
    /** A step that fails is logged, and the next one runs all the same. */
    const runStep = (name: Name, detail: Detail) => guarded(logSource, name, () => steps.get(name)?.(detail));
    return {
      order,
      runStep,
      on(name: Name, step: (detail: Detail) => unknown): void {
        supply(wire(name));
        steps.set(name, step);
      },
      /** Every step, in one turn. */
      run(detail: Detail): void {
        for (const name of order) runStep(name, detail);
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
 * Another Zoi is played (game/session/owner runs the steps). Only "raise the lock" and "read the
 * contacts" are waited for: what stands between them happens in one turn.
 */
export const ownerChange = moment<Swap>('a swap', 'owner')(
  [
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
  ],
  ['save the card edits', 'save the memory edits'],
);

export interface SaveLoad {
  state: SaveState;
  /** Another save, in which the same ids may be other people. False for a household switch or a restore. */
  real: boolean;
}

/** The steps that the phone app takes too, before and after it takes over a session that names another save. */
export const BEFORE_ANOTHER_SAVE = [
  'reset the card',
  'reset the memory page',
  'forget who is known',
  'forget who was asked about their bond',
] as const;
export const AFTER_ANOTHER_SAVE = ['redraw the card', 'redraw the memory page'] as const;

/** The game loaded a save, restored a backup or switched household. */
export const saveLoaded = moment<SaveLoad>('a load', 'state')(
  [
    'restart the cover',
    'reset the card',
    'reset the memory page',
    'forget who is known',
    'forget who was asked about their bond',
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
    'redraw the memory page',
    'show the data pages anew',
    'warm the service',
  ],
  [...BEFORE_ANOTHER_SAVE, ...AFTER_ANOTHER_SAVE],
);

/** A read of the game clock gave an hour. */
export const clockRead = moment(
  'a clock read',
  'clock',
)([
  'count a turned day',
  'date the take-overs',
  'learn the season',
  'redraw the lock clock',
  'redraw the hub top',
]);

/** The game says that this Zoi has died. */
export const zoiDied = moment<string>('a death', 'dm')(['stop their ring and replies']);

/** The game has refused everything, or said nothing, for some seconds. */
export const gameAway = moment('an outage', 'gate')(['tell the player']);

/** It answers again: what was given up on meanwhile gets another try. */
export const gameBack = moment(
  'the end of an outage',
  'gate',
)([
  'take the notice down',
  'look for blocking screens again',
  'read the clock',
  'read the contacts',
  'read the holidays',
  'copy the portraits',
]);

/** The Settings list has drawn its own values; these rows belong to other modules. */
export const settingsShown = moment('the Settings list', 'settings')(
  ['draw the phone app row', 'draw the account rows', 'ask the game for its providers'],
  ['draw the account rows'],
  ['ask the game for its providers'],
);
