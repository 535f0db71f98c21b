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
/** So many letters in a row stand in both the request and its refusal only where one quotes the other. */
const QUOTE_LETTERS = 20;
/** They stand within so many characters, even where each is written as "\\u00fc". */
const QUOTE_REACH = 8 * QUOTE_LETTERS;

/** The letters alone: every server writes quotation marks, line breaks and accents in its own way. */
const lettersOf = (text: string): string =>
  text
    .replace(/\\+u([\da-f]{4})/gi, (_, code) => String.fromCharCode(Number.parseInt(code, 16)))
    .replace(/\\+[nrt]|[^\p{L}\p{N}]/gu, '');

/** As much of a server's text as the log takes: nothing from where it begins to quote the request. */
export function excerpt(text: string, { fitted }: Plan, part: 'message' | 'body' = 'body'): string {
  const told = text.replace(QUOTED_CHAT, '$1');
  if (log.chatTextOn()) return told.slice(0, LOGGED_CHARS.devBody);
  const sent = lettersOf(fitted.messages.map(({ content }) => content).join());
  const quotes = (start: number) => {
    const letters = lettersOf(told.slice(start, start + QUOTE_REACH)).slice(0, QUOTE_LETTERS);
    return letters.length === QUOTE_LETTERS && sent.includes(letters);
  };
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
