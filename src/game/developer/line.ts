/** The command line: a tool outside the game writes one command into the settings store, and reads the answer there. */
import { jsonOf } from '../../ai/json';
import { errorText, isRecord } from '../../core/basics/text';
import { call } from '../../core/command';
import { host } from '../../core/host-env';
import { chatCommands } from './commands/chats';
import { screenCommands } from './commands/screens';
import type { Commands } from './commands/table';
import { eventCommands } from './probes/events';
import { knowledgeCommands } from './probes/knowledge';
import { newsCommands } from './probes/news';
import { planCommands } from './probes/plans';
import { scheduleCommands } from './probes/schedule';
import { talkCommands } from './probes/talk';
import { treatCommands } from './probes/treat';

/** Every other field is an argument of the command. */
interface CommandRecord {
  n?: unknown;
  do?: string;
}

/** The only things that the line can run. */
export function devCommands() {
  const tables: Commands[] = [
    screenCommands,
    chatCommands,
    newsCommands,
    talkCommands,
    knowledgeCommands,
    treatCommands,
    planCommands,
    scheduleCommands(),
    eventCommands,
  ];
  return new Map(tables.flatMap(Object.entries<Commands[string]>));
}

let lastN: unknown;

async function readCommand(): Promise<CommandRecord | null> {
  const stored = await call('uimod.cfg_load', { mod_id: host.wf?.MOD_ID, section: 'dev_in', key: 'cmd' });
  const record = jsonOf(stored?.value ?? '');
  return isRecord(record) ? record : null;
}

function run(record: CommandRecord): object | Promise<object> {
  const command = devCommands().get(record.do ?? '');
  if (!command) return { error: 'no such command' };
  try {
    const result = command(record as never);
    if (!(result instanceof Promise)) return { result: result || {} };
    return result.then(
      (value) => ({ result: value }),
      (failure) => ({ result: null, error: errorText(failure) }),
    );
  } catch (failure) {
    return { error: errorText(failure) };
  }
}

/** It waits for no earlier command: the tool tells the answers apart by `n`. */
export async function devLine(): Promise<void> {
  const record = await readCommand();
  if (!record?.n || record.n === lastN) return;
  lastN = record.n;
  const value = encodeURIComponent(JSON.stringify({ n: record.n, ...(await run(record)) }));
  await call('uimod.cfg_save', { mod_id: host.wf?.MOD_ID, section: 'dev_out', key: 'result', value });
}
