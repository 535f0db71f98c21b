// The one instance of each event module, made at its first use. Undefined while the brain lacks the module.
import { orElse } from '../../../core/async';
import { asText } from '../../../core/basics/text';
import { call } from '../../../core/command';
import type { Ask } from '../../../core/commands';
import { device, gameLoadSeq, saveState } from '../../../core/host-env';
import { saveId } from '../../../core/save-id';
import { services } from '../../../core/services';
import { modId } from '../../gamephone/lua/store';
import { T } from '../../prompt-text';
import { goneSet, isMarriedPair } from '../../town/world';
import { bond, logOf, moodFrom, once, remember } from '../hooks';

export const plansLog = logOf('plans');

/** Keeps one save's slots apart from another's. While it is empty, the modules use a key that all saves share. */
const evRowsSaveKey = (): string => (gameLoadSeq() > 0 ? saveId() : (saveState().hcSaveId ?? ''));

/** For a module that keeps texts outside the save. */
export const storingHooks = {
  call,
  log: plansLog,
  saveKey: evRowsSaveKey,
  store: { get: device.get, set: device.set },
};

/** A schedule that only sends commands, and keeps nothing. */
export const plainSchedule = () => services.HalcyraSchedule?.create({ call });

export const eventRulesOne = once(
  () =>
    services.HalcyraEventRules?.create({
      call,
      spouse: isMarriedPair,
      ask: (question: unknown) => plainSchedule()?.condition(question),
      log: plansLog,
    }) ?? null,
);

export const eventRows = once(() => services.HalcyraEventRows?.create(storingHooks));

export const eventCrowd = once(() =>
  services.HalcyraCrowd?.create({
    call,
    schedule: plainSchedule(),
    canCast: (zoi: unknown) => services.HalcyraCastRules?.canCast?.(zoi),
    log: plansLog,
  }),
);

export const eventAftermath = once(() =>
  services.HalcyraAftermath?.create({
    call,
    gone: goneSet,
    T,
    log: plansLog,
    bond,
    remember,
    mood: moodFrom('an event'),
  }),
);

export async function isWanted(ask: Ask, id: string): Promise<boolean> {
  return asText(await ask('entity.reflect', { entity_id: Number(id) })).includes('_CriminalBehavior');
}

/** How the game scores a move as a crime, and whether its doer is wanted by now. */
export async function eventCrime(by: string, move: unknown, to: unknown) {
  const crime = await orElse(() => plainSchedule()?.crimeFrom(by, move, to), null);
  return crime?.ok && crime.scores ? { ...crime, wanted: await isWanted(call, by) } : crime;
}

/** Writes one key of the settings that the Lua half reads. */
export const wordsCfg = (key: string, value: string) =>
  call('uimod.cfg_save', { mod_id: modId(), section: 'lua_in', key, value });
