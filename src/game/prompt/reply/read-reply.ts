import { parseReply } from '../../../ai/reply/parse';
import { jsonExtras } from '../../../chatkit/model/extras';
import { firstTexts } from '../ports';
import { blockByCode, goodWord, settleUnblock } from './blocks';
import { ownMood, startActing, takeExtras } from './decisions';
import type { DmReply, Reading, ReadingFor, RequestOutcome, Unasked } from './dm-reply';
import { checkFirstText, keepFirstText, recordPick } from './first-text';
import { cleanTexts, dropRepeats, holdEmoji, holdToPlan, inTheirVoice } from './texts';

export type { Answered, DmReply, ReadingFor, RequestOutcome } from './dm-reply';

/** The model writes the meaning and code holds the form: first the texts as they are sent, then what they decide. */
const STEPS: readonly ((reading: Reading) => void)[] = [
  holdToPlan,
  cleanTexts,
  holdEmoji,
  keepFirstText,
  inTheirVoice,
  dropRepeats,
  checkFirstText,
  recordPick,
  takeExtras,
  blockByCode,
  goodWord,
  settleUnblock,
  ownMood,
  startActing,
];

/** Texts to a sleeper wait unread; everything else that was never asked comes to nothing. */
function noRequest({ blocked }: Unasked, { responder, sender, why, event }: ReadingFor): DmReply {
  if (why === 'proactive') firstTexts.proPicked(responder, null, blocked ? 'skip' : 'asleep', sender);
  return { status: event || why === 'unblock' || blocked ? 'skip' : 'unread', texts: [], asleep: true };
}

/** Throws an AI failure when the answer is unreadable, or only repeats earlier texts. */
export function readDmReply(outcome: RequestOutcome, exchange: ReadingFor): DmReply {
  if (outcome.asleep) return noRequest(outcome, exchange);
  const reading: Reading = {
    outcome,
    exchange,
    reply: parseReply(outcome.text),
    extras: jsonExtras(outcome.text),
  };
  for (const step of STEPS) step(reading);
  return reading.reply;
}
