import { render } from '../../chrome/screens';
import { textsOf } from '../../conversations/texts';
import { log } from '../../core/log';
import type { Conversation, LadderReceipt, Message, Receipt } from '../../core/records/conversation';

/** The texts that one exchange answers: the sender's, among the first `upto` messages. */
interface Covered {
  conv: Conversation;
  sender: string;
  responder: string;
  upto: number;
  /** Why the responder writes unasked. What had failed before stays so, to be tried again. */
  event?: string;
}

const RC_RANK: Record<LadderReceipt, number> = { failed: -1, sent: 0, delivered: 1, read: 2 };
const AI_STAGE_LOOK = 60;

const onLadder = (rc: Receipt): rc is LadderReceipt => rc in RC_RANK;

export const neverArrived = ({ rc }: Message): boolean =>
  rc === 'gone' || rc === 'blocked' || rc === 'jailed';

function movesInBurst(rc: Receipt | undefined, state: LadderReceipt): boolean {
  if (!rc) return true;
  if (!onLadder(rc)) return false;
  return state === 'failed' ? rc !== 'read' : RC_RANK[rc] < RC_RANK[state];
}

export function setReceipts({ conv, sender, responder, upto, event }: Covered, state: LadderReceipt): void {
  let inBurst = true;
  for (const text of textsOf(conv.msgs.slice(0, upto)).reverse()) {
    if (text.from === responder) inBurst = false;
    if (text.from !== sender) continue;
    const { rc } = text;
    if (inBurst) {
      if (movesInBurst(rc, state) && !(event && rc === 'failed')) text.rc = state;
      continue;
    }
    // Texts sent while the last answer was still coming in stand before it, and catch up here.
    if (state === 'failed' || !rc) return;
    if (rc === 'failed' || !onLadder(rc)) continue;
    if (RC_RANK[rc] >= RC_RANK[state]) return;
    text.rc = state;
  }
}

/** "answered" and "failed" end the stage. A text that has none never gets one. */
export function setAiStage(
  { conv, sender, upto }: Covered,
  stage: 'wait' | 'out' | 'answered' | 'failed',
): void {
  const changing = textsOf(conv.msgs.slice(0, upto).slice(-AI_STAGE_LOOK)).filter(
    ({ from, aiStage }) => from === sender && aiStage && aiStage !== stage,
  );
  for (const text of changing) {
    if (stage === 'wait' || stage === 'out') text.aiStage = stage;
    else delete text.aiStage;
  }
  if (changing.length > 0) render();
}

/** The reader has seen what the AI wrote to them. */
export function markRead(conv: Conversation, reader: string): void {
  for (const message of conv.msgs) {
    if (message.k === 'text' && message.ai && message.from !== reader) message.rc = 'read';
  }
}

/** Puts a text back at the foot of the ladder, for a new exchange. */
export function sendAnew(text: Message): void {
  text.rc = 'sent';
  text.aiStage = 'wait';
}

/** Settles the stages that a closed game left behind; gives the number of texts that now show as failed. */
export function healAiStage(msgs: Message[], tag: string, key: string): number {
  let count = 0;
  for (const message of msgs.filter(({ aiStage }) => aiStage)) {
    if (message.rc === 'sent') message.aiStage = 'wait';
    else delete message.aiStage;
    if (message.rc !== 'delivered') continue;
    message.rc = 'failed';
    count++;
  }
  if (count > 0) {
    const line =
      'texts the AI never answered (the game closed mid-exchange) now show as failed, to try again';
    log.info(tag, line, { conv: key, count });
  }
  return count;
}
