import { nearCopies } from '../../../chatkit/repeats/copies';
import { firstTextFix } from '../../../chatkit/style/first-text';
import { hasWords } from '../../../chatkit/words';
import { firstName } from '../../../conversations/names';
import { DAY_MINUTES } from '../../../core/basics/numbers';
import { gameMinute } from '../../../core/clock';
import { log } from '../../../core/log';
import type { Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { session } from '../../../core/session';
import { textsBy, wordsOf } from '../chat-texts';
import { firstTexts } from '../ports';
import type { Reading } from './dm-reply';

/** A Zoi who texts of their own accord writes one text, which their habits may split into this many. */
const MOST_TEXTS = 3;
const LONG_SILENCE_DAYS = 99;

const ofOwnAccord = ({ exchange }: Reading): boolean => exchange.why === 'proactive';

function dropJunk({ reply, exchange }: Reading): void {
  const junk = reply.texts.filter((text) => !hasWords(text));
  if (junk.length === 0) return;
  log.info('dm', 'proactive: junk dropped, nothing posted', { junk });
  reply.texts = reply.texts.filter(hasWords);
  if (reply.texts.length === 0) firstTexts.proUncount(exchange.responder, exchange.sender);
}

export function keepFirstText(reading: Reading): void {
  if (!ofOwnAccord(reading)) return;
  reading.reply.texts = reading.reply.texts.slice(0, 1);
  // The voice would drop junk without a word, and the try would count against the day.
  dropJunk(reading);
}

function silenceDays({ msgs }: Conversation): number {
  const now = gameMinute();
  const last = services.HalcyraTreat?.lastTextAt?.(msgs) ?? null;
  return now === null || last === null ? LONG_SILENCE_DAYS : (now - last) / DAY_MINUTES;
}

/** Cuts a status report, a stock line about a silence that was none, and a meeting that never happened. */
function cutUntruths({ outcome, exchange, reply }: Reading): void {
  const { text, cut } = firstTextFix(reply.texts[0] ?? '', {
    ...outcome.first,
    silenceDays: silenceDays(exchange.conv),
    names: Object.values(session.nameCache),
  });
  if (cut.length === 0) return;
  const cuts = cut.join(', ');
  log.info(
    'dm',
    text ? `proactive: ${cuts} cut from the text` : `proactive: dropped, nothing posted (${cuts})`,
  );
  reply.texts = text ? [text] : [];
  if (!text) firstTexts.proUncount(exchange.responder, exchange.sender);
}

function dropCopies({ exchange: { conv, responder, sender }, reply }: Reading): void {
  const hits = nearCopies(reply.texts, wordsOf(textsBy(conv.msgs, responder)), [firstName(conv, sender)]);
  if (hits.length === 0) return;
  const near = hits.find(({ rule }) => rule !== 'same');
  if (near) log.info('dm', 'proactive: too like an earlier text, dropped', { rule: near.rule });
  else log.info('dm', 'proactive: the same text again, dropped');
  reply.texts = reply.texts.filter((text) => !hits.some((hit) => hit.text === text));
  if (reply.texts.length === 0) reply.status = 'unread';
}

/** Nobody waits for a first text, so a poor one is not posted at all. */
export function checkFirstText(reading: Reading): void {
  if (!ofOwnAccord(reading)) return;
  const { reply } = reading;
  reply.texts = reply.texts.slice(0, MOST_TEXTS);
  for (const check of [dropJunk, cutUntruths, dropCopies]) {
    if (reply.texts.length > 0) check(reading);
  }
}

export function recordPick(reading: Reading): void {
  if (!ofOwnAccord(reading)) return;
  const { exchange, extras, reply } = reading;
  firstTexts.proPicked(
    exchange.responder,
    extras.reason,
    reply.texts.length > 0 ? reply.status : 'skip',
    exchange.sender,
  );
}
