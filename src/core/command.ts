import { isNoAnswer, isRefusal, unwrap, withoutGaps } from './answer';
import { brief, errorText, isRecord } from './basics/text';
import type { Ask, AskAny, AskRaw } from './commands';
import { gate } from './gate';
import { failureNews } from './gate/outage';
import { host, type Params } from './host-env';
import { log } from './log';

/** The field of a command that holds the player's words, or the log itself: it is logged by its length. */
const PRIVATE_FIELD: Record<string, string> = { 'clipboard.copy': 'text', 'uimod.cfg_save': 'value' };

function loggable(command: string, params: Params): Params {
  const fields = Object.entries(params ?? {}).map(([name, value]) => {
    if (typeof value !== 'string') return [name, value];
    return [name, name === PRIVATE_FIELD[command] ? value.length : brief(value)];
  });
  return Object.fromEntries(fields);
}

function logFailure(command: string, params: Params, how: string, detail: unknown): void {
  const words = isRecord(detail) ? detail.message : detail;
  // A setting that was never written is an ordinary answer, and some are read every second.
  if (command === 'uimod.cfg_load' && /key not found/i.test(String(words))) return;
  const news = failureNews(command, `${how} ${brief(words ?? detail)}`);
  if (!news) return;
  log.warn('cli', `${command} ${how}`, { params: loggable(command, params), reply: brief(detail), ...news });
}

function hostCli(command: string, params: Params = {}): unknown {
  if (!host.wf) throw new Error('no mod host');
  return host.wf.cli(command, params);
}

/** The host's command call as it is: no logging, no unwrapping, and it may throw. */
export const cli = hostCli as AskRaw;

/** The game's own answer, or null. The command leaves in the caller's turn, which `bgCall` relies on. */
async function send(command: string, params: Params): Promise<unknown> {
  let how = 'threw';
  try {
    const sent = hostCli(command, params);
    if (!isRecord(sent) || typeof sent.then !== 'function') return sent;
    how = 'rejected';
    const answer: unknown = await sent;
    if (isRefusal(answer)) logFailure(command, params, 'failed', answer);
    return answer;
  } catch (error) {
    logFailure(command, params, how, errorText(error));
    return null;
  }
}

/** `call` without the types, for code whose job is to pass on whatever command it is given. */
export const callAny: AskAny = async (command, params = {}) =>
  withoutGaps(unwrap(await send(command, params))) ?? null;

/** Sends one game command. Never rejects: a failure leaves one line in the log. */
export const call = callAny as Ask;

/** The same behind everything the player is waiting on: for reads that run on a timer. */
export const bgCall: Ask = (command, ...params) => gate.asBg(() => call(command, ...params));

export const callOn = (background: boolean | undefined): Ask => (background ? bgCall : call);

/** Fulfils only when the copy was really made. */
export async function copyText({ text }: { text?: string }): Promise<unknown> {
  const raw = await send('clipboard.copy', { text: String(text ?? '') });
  const answer = unwrap(raw) ?? null;
  if (answer === null || isNoAnswer(raw) || isNoAnswer(answer)) throw new Error('not copied');
  return answer;
}

/** A notice in the game's own interface, for `lifetime` seconds. */
export function toast(message: string, lifetime: number): void {
  void call('toast.show', { message, lifetime });
}
