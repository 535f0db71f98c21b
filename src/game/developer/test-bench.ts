/** Runs a batch of Talk probes or scripts that a tool outside the game has put into the settings store. */
import { sleep } from '../../core/async';
import { brief, errorText, isRecord } from '../../core/basics/text';
import type { TalkProbe } from '../../core/brain/developer';
import { cli } from '../../core/command';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { modId } from '../gamephone/lua/store';

const PROBE_GAP_MS = 1500;
const EVAL_GAP_MS = 150;
const LONGEST_PAUSE_MS = 60_000;
const CODE_SHOWN = 80;
const VALUE_MAX = 6000;

/**
 * Comes from outside as parsed JSON, so these types are not checked. benchPoll tests that there is
 * an id and at least one array.
 */
interface Batch {
  id?: unknown;
  probes?: TalkProbe[];
  evals?: unknown[];
}

type Stored = { value?: string };
/** Adds one result and writes all of them. */
type Report = (result: object) => void;

/**
 * Lives in memory only. lastId keeps a batch from running twice, busy keeps two from overlapping,
 * and polled limits the log to the first answer.
 */
const bench = { lastId: '', busy: false, polled: false };

const place = (key: string) => ({ mod_id: modId(), section: 'hc_test', key });

/** A write that is lost does no harm: the next one carries every result so far. */
async function benchPut(record: object): Promise<void> {
  try {
    await cli('uimod.cfg_save', { ...place('result'), value: JSON.stringify(record) });
  } catch {}
}

/**
 * Null stands for every failure: the call, a bad answer, or no stored value, since parsing an
 * empty string throws.
 */
async function readBatch(): Promise<Batch | null> {
  try {
    const raw = await cli('uimod.cfg_load', place('cmd'));
    if (!bench.polled) log.info('bench', 'first poll answer', brief(raw, 300));
    bench.polled = true;
    // The answer may be text or an object already, and the value may sit at its top, under data or
    // under result. The value is JSON again, hence the second parse.
    const answer: Stored & { data?: Stored; result?: Stored } =
      typeof raw === 'string' ? JSON.parse(raw) : raw;
    return JSON.parse(answer.value ?? answer.data?.value ?? answer.result?.value ?? '');
  } catch {
    return null;
  }
}

/**
 * Runs one probe at a time. The chat service is looked up anew for each, and the run ends early if
 * it has gone.
 */
async function runProbes(probes: TalkProbe[], report: Report): Promise<void> {
  log.info('bench', `test bench: running ${probes.length} probes`);
  for (const probe of probes) {
    const chat = services.HalcyraChat;
    if (!chat?.devProbe) return;
    try {
      const { reply = [], thought = [], error = '', timedOut = false } = (await chat.devProbe(probe)) ?? {};
      report({ text: probe.text, reply, thought, error, timedOut });
    } catch {
      report({ text: probe?.text, error: 'failed' });
    }
    await sleep(PROBE_GAP_MS);
  }
}

/**
 * JSON.stringify gives undefined for undefined or a function, and throws on a cycle; the first
 * becomes '(no value)', the second plain text.
 */
function asJson(value: unknown): string {
  try {
    return JSON.stringify(value) ?? '(no value)';
  } catch {
    return String(value);
  }
}

/**
 * The result is awaited inside the try, so a script may give a promise, and its rejection is
 * reported like a thrown error.
 */
async function evaluate(script: string): Promise<object> {
  const code = script.slice(0, CODE_SHOWN);
  try {
    // biome-ignore lint/security/noGlobalEval: running a developer's script at global scope is what the bench is for
    return { code, value: asJson(await globalThis.eval(script)).slice(0, VALUE_MAX) };
  } catch (failure) {
    return { code, error: errorText(failure) };
  }
}

async function benchEvals(entries: unknown[], report: Report): Promise<void> {
  log.info('bench', `test bench: running ${entries.length} evals`);
  for (const entry of entries) {
    // An entry such as { wait: 500 } pauses for 500 ms. 120000 is cut to 60000, and a wait that is
    // no number pauses for 0.
    if (isRecord(entry) && entry.wait) {
      await sleep(Math.min(Number(entry.wait) || 0, LONGEST_PAUSE_MS));
    } else {
      report(await evaluate(String(entry)));
      await sleep(EVAL_GAP_MS);
    }
  }
}

/**
 * Meant to be called again and again: it returns without effect unless a batch with a new id is
 * stored.
 */
export async function benchPoll(): Promise<void> {
  if (bench.busy) return;
  const { id, probes, evals } = (await readBatch()) ?? {};
  // busy is tested a second time because another poll may have started a batch during the read. To
  // run the same batch again, its id must change.
  if (bench.busy || !id || String(id) === bench.lastId || ![probes, evals].some(Array.isArray)) return;
  Object.assign(bench, { lastId: String(id), busy: true });
  const results: object[] = [];
  const report: Report = (result) => {
    results.push(result);
    void benchPut({ id, done: false, results });
  };
  // When a batch holds both arrays, only the evals run.
  await (Array.isArray(evals) ? benchEvals(evals, report) : runProbes(probes ?? [], report));
  void benchPut({ id, done: true, results });
  bench.busy = false;
  log.info('bench', 'test bench: done');
}
