import { render } from '../../../chrome/screens';
import { timesBlocked } from '../../../conversations/blocks';
import { firstName } from '../../../conversations/names';
import { otherId } from '../../../conversations/pair';
import { guarded, orElse, sameLoad } from '../../../core/async';
import { isZoi } from '../../../core/basics/text';
import type { Blocker } from '../../../core/brain/reply';
import type { GoodWord } from '../../../core/brain/social';
import { gameMinute } from '../../../core/clock';
import { call } from '../../../core/command';
import { saveGame, saveState } from '../../../core/host-env';
import { log } from '../../../core/log';
import type { Block, Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { convos, push, sameChat } from '../../store/records';
import { pinLine } from '../../store/remember';
import { unblockPair } from './unblock';

declare module '../../../core/host-env' {
  interface SaveState {
    /** The good words that have not reached their blocker yet. */
    hcWordLater?: GoodWord[];
  }
}

export interface PleaCandidate extends Blocker {
  /** The pair key and the record of the chat that holds the block; a Talk block has neither. */
  dm?: string;
  conv?: Conversation;
}

const hasRoom = (block: Block | undefined, speaker: string): block is Block =>
  Boolean(block && !block.own && services.HalcyraGoodWord?.room?.(block, speaker));

const talkBlocks = () => services.HalcyraChat?.talkBlockList?.() ?? [];

/** The blocks on the player and on `me` that a good word from `speaker` could still reach. */
export function blocksOnMe(me: string, speaker: string): PleaCandidate[] {
  const inTalk = talkBlocks()
    .filter(({ id, block }) => isZoi(id) && String(id) !== speaker && hasRoom(block, speaker))
    .map(({ id, why }) => ({ id: String(id), why, name: firstName(null, String(id)) }));
  const inChats = Object.entries(convos()).flatMap(([dm, conv]) => {
    const { block, ids } = conv;
    if (!block || !ids.includes(me) || [me, speaker].includes(block.by) || !hasRoom(block, speaker))
      return [];
    return { id: block.by, why: block.why, name: firstName(conv, block.by), dm, conv };
  });
  return [...inTalk, ...inChats];
}

function wordLaterList(): GoodWord[] {
  const state = saveState();
  if (!Array.isArray(state.hcWordLater)) state.hcWordLater = [];
  return state.hcWordLater;
}

/** For a word whose visit did not start, or was lost on the way. */
export function keepForLater(word: GoodWord): void {
  const [words, now] = [services.HalcyraGoodWord, gameMinute()];
  if (!words?.later || now === null) return;
  words.later(wordLaterList(), word, now);
  log.info('block', `${word.byName} could not reach ${word.blockerName}: the good word waits`);
  saveGame();
}

/** A good word is said in person: it sends the speaker on a visit, and counts only when that happens. */
export async function goodWordGo(word: GoodWord): Promise<void> {
  if (!services.HalcyraChat?.pleadForPlayer) return;
  const inSameLoad = sameLoad();
  const what = `put in a good word for ${word.forName || 'a friend'}`;
  const visit = { doer: word.by, targetId: word.blocker, what, note: word.said, madeIn: 'dm', word } as const;
  const started = await orElse(() => services.HalcyraPlans?.direct?.(visit), { ok: false });
  if (!started.ok && inSameLoad()) keepForLater(word);
}

const blockMeant = ({ conv, blocker }: GoodWord): Block | undefined =>
  conv ? convos()[conv]?.block : talkBlocks().find(({ id }) => String(id) === blocker)?.block;

/** A word is about one block: it must not wait for the next one of that chat. */
function dropSettledWords(list: GoodWord[]): void {
  const settled = list.filter(({ conv, blocker }) => conv && convos()[conv]?.block?.by !== blocker);
  for (const word of settled) list.splice(list.indexOf(word), 1);
}

/** Sends one waiting word again, if one is due and can still do something. */
export function wordLaterTick(): unknown {
  const [list, now] = [saveState().hcWordLater, gameMinute()];
  if (!Array.isArray(list) || list.length === 0 || now === null) return;
  dropSettledWords(list);
  const word = services.HalcyraGoodWord?.due?.(list, now, (one) => hasRoom(blockMeant(one), one.by));
  if (!word) return;
  if (list.includes(word)) list.splice(list.indexOf(word), 1);
  const going = goodWordGo(word);
  saveGame();
  return going;
}

async function settleWord(conv: Conversation, block: Block, by: string, name: string, said: string) {
  const words = services.HalcyraGoodWord;
  const inSameChat = sameChat(conv);
  const weight = await words?.weigh?.(call, services.HalcyraVoice, by, block.by);
  if (!weight || !inSameChat() || conv.block !== block || !hasRoom(block, by)) return;

  const { tier, lean } = weight;
  const times = timesBlocked(conv, block.by);
  const result = words?.settle?.({ block, by, name, said, day: clock.dayNum, tier, lean, times }) ?? 'none';
  const spokeUp = `${name} spoke up for ${firstName(conv, otherId(conv, block.by))}`;
  log.info('block', `${spokeUp} to ${firstName(conv, block.by)}`, { result, tier });
  if (result !== 'none') {
    push(conv, block.by, 'note', `${name} put in a good word`);
    pinLine(block.by, by, spokeUp);
  }
  if (result === 'ended') return unblockPair(conv, `a good word from ${name}`);
  saveGame();
  render();
}

/** A good word reaches this chat's blocker, and is settled later. False when it can do nothing there. */
export function dmGoodWord(conv: Conversation, by: string, name: string, said: string): boolean {
  const { block } = conv;
  if (!hasRoom(block, by)) return false;
  guarded('block', 'the good word', () => settleWord(conv, block, by, name, said));
  return true;
}

/** The visit has happened. */
export function goodWordSay({ conv: key, blocker, by, byName, said }: GoodWord): void {
  const conv = convos()[key];
  if (conv) dmGoodWord(conv, by, byName, said);
  else services.HalcyraChat?.talkPlea?.(blocker, by, byName, said);
}
