/*
 * Supplies the form that fills in events, in two variants that share one set of hooks. The full
 * one also gets the rules, the danger mark, character details and the AI helper, and is kept after
 * its first use; the plain one is made anew for each call. After the event rows report ready, the
 * plain form supplies a generic event to warm one slot. The danger mark lives in the save, so
 * `due()` reads what an earlier `mark()` wrote there.
 */
import { orElse } from '../../../core/async';
import { errorText } from '../../../core/basics/text';
import type { KinState } from '../../../core/brain/reply';
import { gameMinute } from '../../../core/clock';
import { call } from '../../../core/command';
import { saveGame, saveState } from '../../../core/host-env';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { present, T } from '../../prompt-text';
import { romanceOf } from '../../social/bond/nudge';
import { isMarriedPair } from '../../town/world';
import { once, small, statsBetween } from '../hooks';
import { moveLib } from '../suggest';
import { eventRows, eventRulesOne, plansLog } from './instances';

declare module '../../../core/host-env' {
  interface SaveState {
    /** The game day of the last event that went dangerously far. */
    hcDangerDay?: number;
  }
}

const DANGER_EVERY_DAYS = 7;
const KNOWN_LINES = 3;
const STATS_TOLD = ['Friendship', 'Romance', 'Business'];

/** It holds for the whole save, whoever is played. */
const danger = {
  due(): boolean {
    const last = saveState().hcDangerDay;
    // A mark from day 10 refuses day 16 and allows day 17. A save without a mark is due at once,
    // but while the day is unread nothing is due.
    return clock.dayNum !== null && (typeof last !== 'number' || clock.dayNum - last >= DANGER_EVERY_DAYS);
  },
  mark(): void {
    if (clock.dayNum === null) return;
    saveState().hcDangerDay = clock.dayNum;
    saveGame();
  },
};

/** The form opens romance only on "none". */
async function evKinState(a: string, b: string): Promise<KinState> {
  const state = await romanceOf(a, b);
  // Other answers shrink to "unknown", which keeps romance shut.
  return state === 'kin' || state === 'none' ? state : 'unknown';
}

async function zoi(id: string) {
  const info = await call('entity.get_character_info', { entity_id: Number(id) });
  // No answer at all is an error; a missing name alone gets a fallback.
  if (!info) throw new Error(`the game did not describe ${id}`);
  const { first_name, last_name, growth_step: age, gender } = info;
  return { first: first_name || 'They', last: last_name || '', age, gender };
}

async function manner(id: string): Promise<string> {
  const { nature, chars = [] } = await orElse(() => services.HalcyraVoice?.traits?.(id), {});
  return present(nature?.name, ...chars.map(({ name }) => name)).join(', ');
}

async function between(a: string, b: string): Promise<string> {
  const stats = await statsBetween(call, a, b);
  // A stat the game did not give is left out, not told as 0: a Friendship of 41.6 with no Romance
  // reads "Friendship 42".
  const told = STATS_TOLD.filter((name) => stats[name]);
  return told.map((name) => `${name} ${Math.round(stats[name]?.value ?? 0)}`).join(', ');
}

const FORM_HOOKS = {
  moves: moveLib,
  spouse: isMarriedPair,
  zoi,
  family: (a: string, b: string) => services.HalcyraChat?.kinOf?.(a, b) ?? false,
  kinState: evKinState,
  tie: (a: string, b: string) => services.HalcyraPlans?.tieWord?.(a, b) ?? '',
  T,
  log: plansLog,
};

const fullForm = once(() =>
  services.HalcyraEventForm?.create({
    ...FORM_HOOKS,
    rules: eventRulesOne(),
    danger,
    knows: (id: string, other: string) => services.HalcyraNews?.knowsFor?.(id, [other], KNOWN_LINES) ?? [],
    manner,
    between,
    small,
  }),
);

/** A plain form never asks the AI. */
export const eventForm = (plain = false) =>
  plain ? services.HalcyraEventForm?.create({ ...FORM_HOOKS, small: async () => '' }) : fullForm();

/** Prepares one slot ahead, so that an event need not wait for its rows. Never rejects. */
export async function keepSlotReady(): Promise<void> {
  try {
    const [form, rows] = [eventForm(true), eventRows()];
    // Thrown only to reach the catch below, so a missing module ends as a log line like any other
    // failure.
    if (!form || !rows) throw new Error('the event modules are not loaded');
    // An unread clock counts as minute 0.
    const warmed = await rows.warm(await form.generic(), gameMinute() ?? 0);
    if (!warmed.ok) plansLog(`no event slot kept ready: ${warmed.why}`);
  } catch (error) {
    log.warn('plans', `no event slot kept ready: ${errorText(error)}`);
  }
}

export async function readyEventRows(when: 'event rows' | 'event rows after a load'): Promise<void> {
  const ready = await orElse(() => eventRows()?.ready(), null);
  // No answer passes in silence; only an answer that is not ok gets logged.
  if (ready?.ok) await keepSlotReady();
  else if (ready) log.warn('plans', `${when}: ${ready.why}`);
}
