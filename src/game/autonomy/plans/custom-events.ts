/*
 * Gathers the form, the rows and the run of a custom event behind one object, so that the caller
 * need not know which module does what. The run is built once per call of `customEvents`, around
 * the given schedule; form and rows are fetched anew at each use. Where a module is absent, calls
 * give undefined or a plain refusal and do not throw.
 */
import type { GameEvents, Schedule } from '../../../core/brain/town/events';
import { call } from '../../../core/command';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { eventForm, keepSlotReady } from '../events/form';
import { eventAftermath, eventCrime, eventCrowd, eventRows, plansLog, wordsCfg } from '../events/instances';
import { eventPoliceWhy } from '../events/witness';
import { played } from '../hooks';

/** For a meeting that the game has no event for: its form, its rows and its run, as one object. */
export function customEvents(schedule: Schedule, { gone, look }: GameEvents) {
  const run = services.HalcyraEventRun?.create({
    call,
    schedule,
    crowd: eventCrowd(),
    gone,
    look,
    crime: eventCrime,
    policeWhy: eventPoliceWhy,
    played,
    // The given `look` is a default: one inside `options` replaces it.
    watch: (options: object) => eventAftermath()?.watch({ look, ...options }),
    cfg: wordsCfg,
    log: plansLog,
    warn: (what: string, data?: unknown) => log.warn('plans', what, data),
  });
  // Looks the rows up when called, not when the object is built, so rows created later are found.
  const ofRows =
    (name: 'update' | 'swap' | 'titles' | 'release' | 'extend') =>
    (...given: unknown[]) =>
      eventRows()?.[name](...given);
  // An empty result matters to `pill`: a name that cannot be encoded sends '0', which takes the
  // event down.
  const hex = (text = '') => schedule.hex?.(text) ?? '';

  return {
    form: (...given: unknown[]) => eventForm()?.form(...given),
    // `now` and `until` follow the spread, so they override fields of the same name in `spec`.
    prepare: (spec: object, now: number, until: number) => eventRows()?.prepare({ ...spec, now, until }),
    take: (spec: object, now: number, until: number) => eventRows()?.take({ ...spec, now, until }),
    update: ofRows('update'),
    swap: ofRows('swap'),
    titles: ofRows('titles'),
    release: ofRows('release'),
    extend: ofRows('extend'),
    // Answers `ok: false` when there are no rows to ask, so the caller can read `ok` without a
    // check.
    keepOnly: async (held: unknown) => eventRows()?.keepOnly?.(held) ?? { ok: false },
    warm: keepSlotReady,
    /** Shows the running event to the Lua half; without a name, takes it down. */
    pill: (name?: string, description?: string) =>
      wordsCfg('wordevent', name && hex(name) ? `${hex(name)}_${hex(description)}` : '0'),
    run: (...given: unknown[]) => run?.run(...given),
  };
}
