/*
 * Decides what the outcome of one request means: a reply, a failure to report, or another ask with
 * changed options. An outcome without an answer becomes a failure at once, an error status goes to
 * the refusal path, and a success is read first, since it may still hold an error event, a safety
 * stop or a reply crowded out by thinking. Along the way it updates shared state, namely the
 * current limit and what has been learned about models, so the order of the checks matters.
 */
import { asText, errorText, isRecord, SENTENCE_END } from '../../core/basics/text';
import { log } from '../../core/log';
import { type ChatOptions, hasSideRole } from '../chat-options';
import { explain } from '../failures/explain';
import type { Explanation } from '../failures/explain-rule';
import { type Failure, LEFT } from '../failures/failure';
import { clearLimit, limit, setLimit } from '../failures/limits';
import { waitOf } from '../failures/waits';
import { jsonOf } from '../json';
import { isCloud } from '../providers/providers';
import { looseFields, opensAsObject, outerObject } from '../reply/repair';
import {
  errorEvent,
  refusalIn,
  streamError,
  type ThinkingSigns,
  thinkInfo,
  usageSuffix,
  withoutWords,
} from './answer-signs';
import type { AnswerObject, ReadAnswer } from './answers';
import { type HttpAnswer, type HttpOutcome, isSuccess } from './http';
import { elapsedMs, excerpt } from './log';
import { otherForm } from './other-form';
import type { Plan } from './plan';
import { learned } from './thinking';

/** What an outcome comes to: the reply, a failure, or one more ask with these options changed. */
export type Verdict = { text: string } | { failure: Failure } | { again: ChatOptions };

/** A relay that gives up on a slow provider answers with an empty body after about 30 s. */
const GATEWAY_MS = 25_000;

/**
 * A timeout carries 408 and a network error 0, so both can be looked up by status like a real
 * answer.
 */
const NO_ANSWER = {
  network: { message: 'network error', status: 0 },
  timeout: { message: 'timed out', status: 408 },
};

function unanswered(plan: Plan, kind: keyof typeof NO_ANSWER): Failure {
  const { message, status } = NO_ANSWER[kind];
  log.error(plan.tag, `${plan.label} ${message} after ${elapsedMs(plan)} ms`, { url: plan.url });
  const why = explain(plan.cfg, status)?.why;
  return { kind, message, ...(why && { why }) };
}

/**
 * Uses the error's message if it has one, otherwise the error as JSON, so a plain string keeps its
 * quotes. A body without an error gives just the status.
 */
function httpMessage(plan: Plan, { status, body }: HttpAnswer): string {
  const value = jsonOf(body);
  const error = isRecord(value) && value.error;
  if (!error) return `HTTP ${status}`;
  const words = isRecord(error) && error.message ? asText(error.message) : JSON.stringify(error);
  return `HTTP ${status}: ${excerpt(words, plan, 'message')}`;
}

function noteLimit(words: Explanation | null, opts: ChatOptions): void {
  // An automatic request does not set the ordinary limit, but a player cap is noted whoever asked.
  if (words?.limit && !opts.auto) setLimit(words.limit);
  if (words?.playerCap) setLimit(words.playerCap);
}

function judgeRefusal(plan: Plan, answer: HttpAnswer): Verdict {
  const { status, body } = answer;
  const ms = elapsedMs(plan);
  const message = httpMessage(plan, answer);
  // Both signs are needed: an empty body after 26,000 ms counts as a gateway timeout, while a JSON
  // error after the same time does not.
  const gateway = ms >= GATEWAY_MS && body.trim() === '';
  const hint = gateway ? ' (looks like the provider timed out)' : '';
  const data = { url: plan.url, model: plan.model, body: excerpt(body, plan) };
  log.error(plan.tag, `${plan.label} failed ${message} after ${ms} ms${hint}`, data);

  // Comes before the limit is noted, so a refusal that is about to be asked again in another form
  // leaves no limit behind.
  const again = otherForm(plan, answer);
  if (again) return { again };

  const words = explain(plan.cfg, status, body, gateway);
  noteLimit(words, plan.opts);
  const fatal = Boolean(words?.fatal);
  // A 429 alone is not enough: the wording must match too, and a fatal explanation rules
  // throttling out. The per-minute flag below builds on this one.
  const throttled =
    status === 429 && isCloud(plan.cfg) && !fatal && /throttling_error|Rate limit exceeded/i.test(body);
  return {
    failure: {
      kind: 'http',
      status,
      message: log.redact(message),
      gateway,
      throttled,
      perMinute: throttled && /Limit type: requests/i.test(body),
      guard: Boolean(words?.guard),
      keyRefused: Boolean(words?.keyRefused),
      ...(words?.why && { why: log.redact(words.why) }),
      fatal,
      waitMs: waitOf(answer.retryAfter, body),
    },
  };
}

/** The text before the error event is real: a voice call still speaks it. */
function cutByGuard(plan: Plan, error: string, partial: string): Failure {
  // Logs the length of the partial reply, not its words.
  const line = `${plan.label}: the content guard cut the reply after ${partial.length} characters`;
  log.warn(plan.tag, line, { ms: elapsedMs(plan) });
  return { kind: 'http', status: 400, message: log.redact(error), guard: true, partial };
}

/** A service tells in a successful answer, once it has begun, what it would have refused with. */
function judgeErrorEvent(plan: Plan, event: AnswerObject, partial: string): Verdict {
  const code = isRecord(event.error) ? Number(event.error.code) : 0;
  // A code of 429 is kept, as a number or a numeric string. A missing code, a word or a 200
  // becomes 503, so the event is still handled as a server failure.
  const status = code >= 400 && code <= 599 ? code : 503;
  // Dressing the event up as an ordinary HTTP refusal lets one path handle the log, the retry in
  // another form and the limits.
  const refusal: HttpAnswer = { ended: 'answered', status, body: withoutWords(event), retryAfter: null };
  const verdict = judgeRefusal(plan, refusal);
  // The partial text goes only with a failure; a verdict to ask again starts the reply over.
  return 'failure' in verdict ? { failure: { ...verdict.failure, partial } } : verdict;
}

/**
 * Runs for a successful answer without an error event, even if its text is empty. The thinking
 * step is stored because the provider accepted the request with it.
 */
function learnFrom({ cfg, tag, model, thinking }: Plan, signs: ThinkingSigns): void {
  if (signs.saw && !isCloud(cfg) && !learned.thinkers.has(model)) {
    learned.thinkers.add(model);
    log.info(
      tag,
      `${model} thinks before it answers: from now on it gets the least thinking and room for it`,
    );
  }
  if (thinking) learned.effortAt.set(model, thinking.step);
}

/** When thinking used up the token cap, the request is asked once more with a higher cap. */
function needsHigherCap(plan: Plan, text: string, { cut, saw, thought }: ThinkingSigns): boolean {
  const { tag, label } = plan;
  // With text, both a cut and signs of thinking are needed, since a long reply may simply reach
  // its cap. Without text, either sign is enough: an empty, cut answer is asked again even if no
  // thinking was seen.
  const crowdedOut = text ? cut && saw : cut || saw;
  // The cutRetry check stops a loop: the second ask carries that option, so it cannot lead to a
  // third for the same reason.
  if (crowdedOut && !isCloud(plan.cfg) && !plan.opts.cutRetry) {
    // Added here as well, because an empty, cut answer can get this far without the visible
    // thinking that marks a model earlier.
    learned.thinkers.add(plan.model);
    const spent = thought > 0 ? ` (${thought} tokens of thinking)` : '';
    const cause = `the thinking used up the token cap${spent}`;
    log.warn(
      tag,
      `${label} came back ${text ? 'cut off' : 'empty'}: ${cause}; asking again with room for the thinking`,
    );
    return true;
  }
  // No further ask is allowed at this point, so the shortened text is kept and the log says why it
  // is short.
  if (crowdedOut && text) {
    const cause = `the thinking left too little of the token cap${plan.thinking ? ' even with room for it' : ''}`;
    log.warn(tag, `${label} was cut off: ${cause}; the next requests give it more room`);
  }
  return false;
}

/** What came whole before a safety filter stopped the reply: its texts or sentences. Half a summary is nothing. */
function cameWhole(reply: string, { opts }: Plan): string {
  if (hasSideRole(opts)) return '';
  if (opensAsObject(reply)) {
    // A reply in object form is handed back as it came, not repaired, as long as it parses or
    // yields at least one text.
    return jsonOf(outerObject(reply)) || looseFields(reply)?.texts.length ? reply : '';
  }
  // The pattern must carry the global flag, or matchAll throws. For "Sure. And th" with its last
  // match on the full stop, index 4 plus length 1 keeps "Sure."; with no match nothing is kept.
  const [end] = [...reply.matchAll(SENTENCE_END)].slice(-1);
  return end ? reply.slice(0, end.index + end[0].length) : '';
}

/** No text came, or the provider's safety filter stopped it half way. */
function noReply(plan: Plan, { status, body }: HttpAnswer, { objects, text }: ReadAnswer): Failure {
  const refusal = refusalIn(objects);
  const declined = refusal ? ` (the provider declined: ${refusal.reason})` : '';
  const got = text ? 'half a reply' : 'no text';
  // The raw body goes to the log only while chat text may be logged; otherwise the objects are
  // passed through withoutWords first.
  const data = { body: excerpt(log.chatTextOn() ? body : withoutWords(objects), plan) };
  log.error(plan.tag, `${plan.label} returned ${got} after ${elapsedMs(plan)} ms${declined}`, data);
  return { kind: 'empty', status, message: 'empty reply', ...(refusal && { why: refusal.why }) };
}

function judgeSuccess(plan: Plan, answer: HttpAnswer, read: ReadAnswer): Verdict {
  const { tag, label, opts } = plan;
  const { text, objects } = read;
  // Checked before anything is learned from the answer, as a reply broken off by an error says
  // little about caps or thinking.
  const event = errorEvent(read);
  // A reply released by the sentence fails straight away with its partial text and never takes the
  // path that may ask again.
  if (event && plan.bySentence) return { failure: cutByGuard(plan, streamError(read), text) };
  if (event) return judgeErrorEvent(plan, event, text);

  const signs = thinkInfo(read);
  learnFrom(plan, signs);
  // Must come before the empty check, which would otherwise report a failure where a higher cap
  // may still bring a reply.
  if (needsHigherCap(plan, text, signs)) return { again: { cutRetry: 1 } };
  // Without a refusal the text is taken as it is; after one, only its whole part counts, and an
  // empty rest becomes a failure.
  const taken = refusalIn(objects) ? cameWhole(text, plan) : text;
  if (!taken) return { failure: noReply(plan, answer, read) };

  // A success on the maker's service shows that the limit has passed, but automatic and role
  // requests do not count as proof.
  if (limit() && isCloud(plan.cfg) && !opts.auto && !opts.role) clearLimit();
  // Counts all the text that arrived, which can be more than what is returned after a safety stop.
  log.info(tag, `${label} ok in ${elapsedMs(plan)} ms (${text.length} chars)${usageSuffix(objects)}`);
  if (log.chatTextOn()) log.debug(tag, `${label} raw reply`, excerpt(text, plan));
  return { text: taken };
}

/** No outcome means that the player went over to another provider first. */
export function judge(plan: Plan, outcome: HttpOutcome | null, read: (body: string) => ReadAnswer): Verdict {
  if (!outcome) {
    log.info(plan.tag, `${plan.label} left after ${elapsedMs(plan)} ms: ${LEFT.message}`);
    return { failure: LEFT };
  }
  if (outcome.ended === 'unstarted') {
    log.error(plan.tag, `${plan.label} could not start`, { error: errorText(outcome.error) });
    return { failure: { kind: 'network', message: 'could not start request' } };
  }
  if (outcome.ended !== 'answered') return { failure: unanswered(plan, outcome.ended) };
  // The body is read as a reply only for a 2xx status; a refused body goes to the refusal path as
  // raw text.
  return isSuccess(outcome.status)
    ? judgeSuccess(plan, outcome, read(outcome.body))
    : judgeRefusal(plan, outcome);
}
