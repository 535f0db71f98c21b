import { log } from '../../core/log';
import { hideInLog } from '../../core/log/redact';
import { LIVE_END, LIVE_MARK } from '../messages';
import { cloudKey } from '../providers/providers';
import { charsOf } from './budget';
import type { Plan } from './plan';

const LOGGED_CHARS = { message: 200, body: 600, devBody: 4000, system: 6000, live: 3000, newest: 500 };

export const elapsedMs = (plan: Plan): number => Date.now() - plan.startedAt;

/** Some moderators quote the chat that they refuse. */
const QUOTED_CHAT = /("flagged_input"\s*:\s*")(?:[^"\\]|\\[\s\S])*/g;
/** So many characters in a row stand in both the request and its refusal only where one quotes the other. */
const QUOTE_CHARS = 24;

/** As much of a server's text as the log takes: nothing from where it begins to quote the request. */
export function excerpt(text: string, { fitted }: Plan, part: 'message' | 'body' = 'body'): string {
  const told = text.replace(QUOTED_CHAT, '$1');
  if (log.chatTextOn()) return told.slice(0, LOGGED_CHARS.devBody);
  const words = fitted.messages.map(({ content }) => content).join('\n');
  const sent = words + JSON.stringify(words);
  const quotes = (start: number) =>
    start + QUOTE_CHARS <= told.length && sent.includes(told.slice(start, start + QUOTE_CHARS));
  let end = 0;
  while (end < LOGGED_CHARS[part] && !quotes(end)) end++;
  return told.slice(0, end);
}

function logPrompt({ tag, label, opts, fitted: { messages } }: Plan): void {
  const system = messages.find((message) => message.role === 'system');
  if (opts.logPrompt && system)
    log.debug(tag, `${label} system prompt`, system.content.slice(0, LOGGED_CHARS.system));

  const withLive = messages.filter((message) => message.content.startsWith(LIVE_MARK.trim())).pop();
  const [live] = withLive?.content.split(LIVE_END, 1) ?? [];
  if (live) log.debug(tag, `${label} live state`, live.slice(0, LOGGED_CHARS.live));

  const newest = messages[messages.length - 1]?.content.split(LIVE_END).pop();
  if (newest) log.debug(tag, `${label} newest message`, newest.slice(0, LOGGED_CHARS.newest));
}

/** The prompt's words enter the log only in a developer build, and the key never. */
export function logRequest(plan: Plan): void {
  const { opts, fitted } = plan;
  hideInLog(cloudKey(plan.cfg));
  log.info(plan.tag, plan.label, {
    url: plan.url,
    model: plan.model,
    stream: Boolean(opts.stream),
    ...(opts.role && { role: opts.role }),
    messages: fitted.messages.length,
    prompt_chars: charsOf(fitted.messages),
    key_set: Boolean(plan.cfg?.key),
    attempt: opts.attempt || 1,
    schema: plan.schema?.name ?? null,
  });
  if (log.chatTextOn()) logPrompt(plan);
}
