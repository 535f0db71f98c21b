/*
 * Puts the chat between the player and the played Zoi together as one object of methods and ties
 * it to the phone. What concerns the current chat is looked up through playedId at the moment of
 * the call, so a change of Zoi needs no copying here. The view is made on the first onShow and
 * kept; later changes reach it through talkChanged, once installTalk has subscribed redraw to it.
 */
import type { ChatBrain } from '../../../src/core/brain/chat';
import { fullName } from '../../world/person';
import { keysSettled } from '../settings/record';
import { globals, kept, zoiOf } from '../surroundings';
import { bond } from './bond';
import { allTalks, foldTalk, isPlayers, mendTalks, playedId, type Talk, talkOf } from './chats';
import { devProbe, devTalkBlock, devTalkFirst, devTalkReconsider } from './developer';
import { commit, resumeAnswers, send, stopAnswer, stopAnswers, talkChanged } from './exchange';
import { openScreen } from './screen';

/** Null until Talk is first shown. */
let screen: ReturnType<typeof openScreen> | null = null;

function redraw(): void {
  // A change while another screen is up draws nothing; onShow draws afresh, so nothing is lost by
  // skipping it.
  if (globals.HalcyraPhone?.viewing().screen === 'halcyra') screen?.redraw();
}

function summary({ zoi, msgs }: Talk) {
  const last = msgs.at(-1);
  const person = zoiOf(zoi);
  return {
    who: zoi,
    name: person ? fullName(person) : 'Unknown',
    texts: msgs.length,
    last: last && {
      role: isPlayers(last) ? 'user' : 'assistant',
      content: last.t,
      time: last.time,
      day: last.day,
    },
  };
}

export const talkSummaries = () => allTalks().map(summary);

const unreadCount = (): number => talkOf(playedId())?.unread ?? 0;

/**
 * The filter is run for its effect: foldTalk is called on every talk that exists, and the result
 * counts those for which it returned something truthy. An undefined talk counts as not folded.
 */
const foldAll = (talks: (Talk | undefined)[]): number =>
  talks.filter((talk) => talk && foldTalk(talk, true)).length;

export const talk = {
  ...bond,
  /** For tests, which send a text under an id as the phone does. */
  talkSend: send,
  devProbe,
  devTalkBlock,
  devTalkFirst,
  devTalkReconsider,
  unreadCount,
  redraw,
  unread: () => unreadCount() > 0,
  historyLength: () => talkOf(playedId())?.msgs.length ?? 0,
  talkChats: async () => talkSummaries(),
  foldTalk: (all) => foldAll(all ? allTalks() : [talkOf(playedId())]) > 0,
  foldAllTalk: async () => foldAll(allTalks()),
  refreshHead: () => screen?.drawPortrait(),
  scrollToMsg: (id) => void screen?.scrollTo(id),
  /** Words meant for one Zoi do not wait in the box for the next. */
  setOwner: () => screen?.clearDraft(),

  onShow() {
    const talkView = globals.HalcyraTalkScreen;
    if (!talkView) return;
    screen ??= openScreen(talkView);
    screen.drawPortrait();
    screen.redraw(true);
    globals.HalcyraFlavorNote?.('hc', playedId());
  },

  clearTalk(who) {
    stopAnswer(who);
    delete kept().hcTalk?.[who];
    bond.bondReset(who);
    commit();
  },
} satisfies Partial<ChatBrain> & { talkSend: unknown };

export function installTalk(): void {
  talkChanged.on(redraw);
  talkChanged.on(() => globals.HalcyraPhone?.refreshHub());
  // The handler that was there before still runs, and runs first. Answers under way are stopped
  // before the talks are mended, and they resume only after keysSettled, which the handler does
  // not wait for.
  const earlier = globals._onStateLoaded;
  globals._onStateLoaded = (state) => {
    earlier?.(state);
    stopAnswers();
    mendTalks();
    screen?.clearDraft();
    screen?.drawPortrait();
    void keysSettled().then(resumeAnswers);
  };
}
