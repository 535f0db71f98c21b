/*
 * Brings the model's texts into the form in which they are sent. Each step replaces reply.texts
 * for the next: they are cut to the plan, cleaned, their emoji tamed, voiced, and then compared
 * with earlier texts, so the comparison sees the voiced wording. That last step can throw, which
 * ends the whole reading.
 */
import type { Failure } from '../../../ai/failures/failure';
import { aiTags } from '../../../chatkit/model/tags';
import { freshTexts } from '../../../chatkit/repeats/fresh';
import { tameEmoji } from '../../../chatkit/style/faces/emoji';
import { stripSignature } from '../../../chatkit/style/signature';
import { nameIn } from '../../../conversations/names';
import { convKey } from '../../../conversations/pair';
import { log } from '../../../core/log';
import { textsBy, wordsOf } from '../chat-texts';
import { caseFor, emojiFor, voiceByCode } from '../typing-style';
import type { Reading, ReadingFor } from './dm-reply';

/** How many of the Zoi's last texts are searched for stock phrases, and for repeats. */
const STOCK_SPAN = 12;
const REPEAT_SPAN = 10;

/** Fatal, since the same request would most likely bring the same words again. */
const ONLY_REPEATS: Failure = {
  kind: 'repeat',
  fatal: true,
  why: 'The AI repeated an earlier reply.',
  message: 'no fresh reply',
};

/**
 * Cutting at upto first leaves out messages that came after the request; the count is then taken
 * from the end of the responder's own texts.
 */
const lastOwnTexts = ({ conv, responder, upto }: ReadingFor, count: number): string[] =>
  wordsOf(textsBy(conv.msgs.slice(0, upto), responder).slice(-count));

export function holdToPlan({ outcome: { turn }, reply }: Reading): void {
  if (!turn) return;
  // A maxTexts of 0 sets no limit; with 2, the first two of three texts stay.
  if (turn.maxTexts && reply.texts.length > turn.maxTexts) {
    log.debug('dm', `the model wrote ${reply.texts.length} texts; keeping ${turn.maxTexts}`);
    reply.texts = reply.texts.slice(0, turn.maxTexts);
  }
  if (turn.thought !== true) reply.thought = '';
}

/** Takes out tags and signatures, and brings the texts to the Zoi's capitals. Of the tags only a feeling counts. */
export function cleanTexts({ exchange: { conv, responder }, reply }: Reading): void {
  const tagged = reply.texts.map((text) => aiTags(text));
  const name = nameIn(conv, responder);
  const cased = caseFor(responder);
  // Replaces any feel already on the reply; takeExtras falls back on this one when the answer has
  // no such field.
  reply.feel = tagged.find(({ feel }) => feel)?.feel;
  // The filter comes last, since a text that was only a tag is empty by then.
  reply.texts = tagged.map(({ text }) => cased(stripSignature(text, name))).filter((text) => text.trim());
}

export function holdEmoji({ outcome, exchange, reply }: Reading): void {
  reply.texts = tameEmoji(reply.texts, emojiFor(exchange.responder, outcome.tier));
}

export function inTheirVoice({ outcome, exchange, reply }: Reading): void {
  const { conv, responder, sender, upto, rr } = exchange;
  // Stays the same for the same pair, point and number of earlier tries; a first tried text turns
  // its ending from 0 to 1.
  const seed = `dm:${convKey(sender, responder)}:${upto}:${rr?.tried.length ?? 0}`;
  const names = [nameIn(conv, sender), nameIn(conv, responder)];
  reply.texts = voiceByCode(
    reply.texts,
    responder,
    outcome.tier,
    lastOwnTexts(exchange, STOCK_SPAN),
    seed,
    names,
  );
}

export function dropRepeats({ exchange, reply }: Reading): void {
  const fresh = freshTexts(reply.texts, [
    ...lastOwnTexts(exchange, REPEAT_SPAN),
    ...(exchange.rr?.texts ?? []),
  ]);
  const dropped = reply.texts.length - fresh.length;
  if (dropped > 0) log.info('dm', 'duplicate reply texts removed', { count: dropped });
  // Requires that something was dropped, so a first text already emptied by keepFirstText passes
  // without a failure.
  if (reply.status === 'reply' && dropped > 0 && fresh.length === 0) throw ONLY_REPEATS;
  reply.texts = fresh;
}
