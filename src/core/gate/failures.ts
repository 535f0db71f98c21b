import type { Params } from '../host-env';
import { log } from '../log';
import { changesNothing, codeOf, failureText, type GateRefusal } from './rules';
import { steadyNow } from './time';

const GATE_MISSING_MS = 300_000;
const MISSING_IDS = ['entity_id', 'target_id', 'owner_id', 'target_entity_id'];
const FAIL_LOG_MS = 30_000;

/** Failures that are ordinary answers: a setting never written, and the probe that asks for the folder's name. */
const EXPECTED: Record<string, RegExp> = {
  'uimod.cfg_load': /key not found/i,
  'uimod.cfg_save': /where<>\.cfg/,
};

/** By command and id: when the game said that it has no such id. */
const missing = new Map<string, number>();
const tally = { refused: 0, unanswered: 0, loggedAt: 0 };

const idsIn = (params: Params): string[] =>
  MISSING_IDS.flatMap((name) => (params[name] == null ? [] : String(params[name])));

export function forgetMissing(): void {
  missing.clear();
}

/** The game's own refusal again, when this read names an id that it did not have a moment ago. */
export function refusalFromMemory(command: string, params: Params): GateRefusal | null {
  const id = idsIn(params).find((named) => missing.has(`${command}|${named}`));
  const key = `${command}|${id}`;
  if (steadyNow() - (missing.get(key) ?? -Infinity) < GATE_MISSING_MS) {
    return { code: 'CLI_FAILED', message: `not found: ${id} (the game said so a moment ago)` };
  }
  missing.delete(key);
  return null;
}

function noteMissing(command: string, params: Params, text: string): void {
  // Under the id that the game named: a read about a gone Zoi and a living one must not close the living one.
  const id = text.match(/not found:\s*(\d+)/i)?.[1];
  if (id && changesNothing(command) && idsIn(params).includes(id))
    missing.set(`${command}|${id}`, steadyNow());
}

function summary(): string {
  const { refused, unanswered, loggedAt } = tally;
  const counts = [
    refused && `refused ${refused} command${refused === 1 ? '' : 's'}`,
    unanswered && `never answered ${unanswered}`,
  ];
  const since = loggedAt ? ` in the last ${Math.round((steadyNow() - loggedAt) / 1000)} s` : '';
  return `the game ${counts.filter(Boolean).join(' and ')}${since}`;
}

/** The first failure after a quiet stretch is logged at once; those that follow are summed into the next line. */
export function noteFailure(command: string, params: Params, failure: unknown): void {
  const [code, message] = [codeOf(failure), failureText(failure)];
  noteMissing(command, params, message);
  if (code === 'SESSION_CHANGED' || EXPECTED[command]?.test(message)) return;
  tally[code === 'NO_ANSWER' ? 'unanswered' : 'refused']++;
  if (steadyNow() - tally.loggedAt < FAIL_LOG_MS) return;
  log.warn('gate', summary(), { command, code, message });
  Object.assign(tally, { refused: 0, unanswered: 0, loggedAt: steadyNow() });
}
