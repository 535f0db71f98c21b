import { isRefusal, parseJSON } from '../answer';
import { isRecord } from '../basics/text';
import type { Params } from '../host-env';

/** A smaller number goes first. */
export const CLASS = { first: -1, front: 0, ordinary: 1, background: 2 } as const;
export type JobClass = (typeof CLASS)[keyof typeof CLASS];

/** How a command is being asked for, at that moment. */
interface Asker {
  background: boolean;
  first: boolean;
  frontWindow: boolean;
}

export interface GateRefusal {
  code: 'NO_ANSWER' | 'SESSION_CHANGED' | 'CLI_FAILED' | 'RATE_LIMITED';
  message: string;
}

const GATE_ANSWER_MS = 20_000;
const REFUSAL_TEXT_MAX = 200;
const GATE_SLOW: Record<string, number> = {
  'gedcom.export': 120_000,
  'world.list_characters': 60_000,
  'game.list_saves': 60_000,
  'entity.scan_objects': 60_000,
  'build.scan_objects': 60_000,
  'entity.scan_characters': 60_000,
  // It waits for the player in the game's file window.
  'smartbuild.set_object_texture': 600_000,
};

const GATE_SHARE_REPORT = 250;
const GATE_SHARE: Record<string, number> = {
  'entity.get_possessed': 300,
  'ui.list_windows': 250,
  'ui.get_blocking': 400,
  'interaction.get_current': 500,
  'interaction.get_queue': 500,
  'motion.get_current': 500,
  'entity.reflect': 500,
  'entity.get_character_info': 1500,
  'environment.get_state': 500,
  'environment.get_time': 500,
  'emotion.get_current': 750,
  'crime.get_status': 1000,
  'relationships.get_value_between': 1000,
  'relationships.list': 2000,
};

const READ_WORD = /(^|\.)(get|list|scan|find|reflect|diagnose|lookup|search|read)(_|$)/;
const HARMLESS_FAMILY = /^(uimod\.cfg_|l10n\.|data\.table_get|clipboard\.|ui\.|screenshot\.)/;

/** What the player sees happen. */
const ACTIONS = [
  'interaction.execute',
  'interaction.cancel',
  'entity.show_speech_bubble',
  'data.patch',
  'clipboard.copy',
  'smartbuild.set_object_texture',
  'build.remove_object',
];

const SAVE_INDEPENDENT = [
  'uimod.cfg_load',
  'uimod.cfg_save',
  'l10n.get',
  'data.table_get',
  'data.table_get_all',
  'system.get_info',
  'system.get_paths',
  'gameplay.get_settings',
];

export function answerWait(command: string): number {
  const forTests = Number(Reflect.get(globalThis, 'HC_GATE_ANSWER_MS'));
  return forTests || (GATE_SLOW[command] ?? GATE_ANSWER_MS);
}

/** For how long one answer serves everyone who asks the same; 0 for a command that is never shared. */
export function shareWindow(command: string, { section, key }: Params): number {
  if (command === 'uimod.cfg_load') return section === 'lua_out' && key === 'phone' ? GATE_SHARE_REPORT : 0;
  return GATE_SHARE[command] ?? 0;
}

/** It cannot change what a shared answer says. */
export const changesNothing = (command: string): boolean =>
  READ_WORD.test(command) || HARMLESS_FAMILY.test(command);

export const outlivesSave = (command: string): boolean => SAVE_INDEPENDENT.includes(command);

function isUrgent(command: string, { section, mod_id }: Params): boolean {
  if (command.startsWith('ui.') || command === 'entity.get_possessed') return true;
  if (command !== 'uimod.cfg_load') return false;
  return section === 'lua_out' || String(section).endsWith('/saved') || mod_id === 'Nimbla_Backups';
}

export function classOf(command: string, params: Params, asker: Asker): JobClass {
  if (asker.first && !asker.background) return CLASS.first;
  if (ACTIONS.includes(command)) return CLASS.front;
  if (asker.background) return CLASS.background;
  return asker.frontWindow || isUrgent(command, params) ? CLASS.front : CLASS.ordinary;
}

/** Writes to the same thing keep their order. Empty for a command that never waits for another. */
export function thingOf(command: string, params: Params): string {
  if (command === 'uimod.cfg_save') return `cfg|${params.mod_id}|${params.section}|${params.key}`;
  const actsOnZoi = command === 'interaction.execute' || command === 'entity.show_speech_bubble';
  return actsOnZoi && params.entity_id != null ? `zoi|${command}|${params.entity_id}` : '';
}

export const codeOf = (failure: unknown): unknown => (isRecord(failure) ? failure.code : undefined);

export const failureText = (failure: unknown): string =>
  String((isRecord(failure) ? failure.message || failure.reply : failure) ?? '');

/** The game's "too many commands". */
export const isLimit = (failure: unknown): boolean =>
  codeOf(failure) === 'RATE_LIMITED' || /요청 제한|rate.?limit/i.test(failureText(failure));

/**
 * An answer that refuses a command for the same reason. It may come as text, in JSON or in bare words; a longer
 * text is what was asked for, and may hold such words itself.
 */
export function isOverLimit(answer: unknown): boolean {
  if (typeof answer !== 'string') return isRefusal(answer) && isLimit(answer);
  if (answer.length > REFUSAL_TEXT_MAX) return false;
  try {
    return isOverLimit(parseJSON(answer));
  } catch {
    return isLimit(answer);
  }
}
