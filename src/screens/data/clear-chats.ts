/*
 * Lists the chats of one mode and deletes those the player picks. `openClearChats` stores the mode
 * and navigates; showing the screen then reads the rows, and a tap on a row changes the picked set
 * and redraws. The go button puts a question through the save-bound `ask`, and a yes sends the
 * clear, after which the page is read again. This state sits in the single `page` object, so one
 * mode is on show at a time.
 */
import { onTap, setDisabled } from '../../chrome/kit/buttons';
import { fill } from '../../chrome/kit/page';
import { pickRow } from '../../chrome/kit/rows';
import { setStatus } from '../../chrome/kit/states';
import { nav } from '../../chrome/nav';
import { defineScreen, route } from '../../chrome/screens';
import { shownName } from '../../conversations/names';
import { keyOf, otherId } from '../../conversations/pair';
import { lastText, textsOf } from '../../conversations/texts';
import { fresh, orElse } from '../../core/async';
import { $, setHidden, setText } from '../../core/basics/dom';
import { msSince } from '../../core/basics/numbers';
import { door } from '../../core/door';
import { refusedAtOnce, whenHostDone } from '../../core/host-done';
import { saveGame } from '../../core/host-env';
import { clock, knownOwnerName } from '../../core/session';
import { bondAskAgain } from '../people/bond/asked';
import {
  buttonWords,
  type ChatRow,
  type ClearMode,
  chatLine,
  clearedWords,
  clearQuestion,
  FAILED,
  PAGE_WORDS,
} from './clear-words';
import { type Ask, askForThisSave, type Say } from './same-save';

/**
 * Past one minute, a clear that never got its answer stops holding the next one back.
 */
const CLEARING_MAX_MS = 60_000;

const say: Say = (words, look) => setStatus($('cleardms-status'), words, look);

const page = {
  mode: 'dms' as ClearMode,
  /** Counts the fresh draws, so that an older read is dropped. */
  draws: 0,
  rows: [] as ChatRow[],
  picked: new Set<string>(),
  /** Asks about the save that the rows were read from. */
  ask: null as Ask | null,
  /** A clear that the phone app has sent, and the game has not answered yet. */
  clearing: null as { at: number } | null,
};

interface Chats {
  read(): Promise<ChatRow[]>;
  /** Gives the door's answers. */
  clear(keys: string[]): unknown[];
}

const CHATS: Record<ClearMode, Chats> = {
  talk: {
    read: async () => (await door.chat.talkChats()).map((chat) => ({ ...chat, key: String(chat.who) })),
    clear: (keys) =>
      keys.map((who) => {
        const answer = door.chat.clearTalk(who);
        // Runs straight after the clear is sent, without waiting for its answer.
        bondAskAgain(who);
        return answer;
      }),
  },
  dms: {
    read: async () =>
      door.threads.list().map((conv) => ({
        key: keyOf(conv),
        name: shownName(conv, otherId(conv)),
        texts: textsOf(conv.msgs).length,
        last: lastText(conv),
      })),
    // The whole batch gets one answer here, where Talk gets one per chat; the array lets `clear`
    // treat both modes alike.
    clear: (keys) => [door.threads.clear(keys)],
  },
};

function pick(keys: Iterable<string>): void {
  page.picked = new Set(keys);
  drawClearRows();
}

function chatRow(chat: ChatRow): HTMLElement {
  const picked = page.picked.has(chat.key);
  // The tapped key is left out first, so a tap toggles it: with a and b picked, tapping b leaves
  // a, and tapping c gives a, b and c.
  const others = [...page.picked].filter((key) => key !== chat.key);
  return pickRow({
    title: chat.name,
    sub: chatLine(chat, { day: clock.dayNum, weekday: clock.day_of_week }),
    picked,
    onTap: () => pick(picked ? others : [...others, chat.key]),
  });
}

function drawClearRows(): void {
  const { rows, picked } = page;
  fill($('cleardms-list'), rows.map(chatRow));
  for (const id of ['cleardms-list', 'clear-go-card']) setHidden($(id), rows.length === 0);
  setHidden($('cleardms-empty'), rows.length > 0);
  // With a single row, tapping it does the work of both bar buttons.
  setHidden($('clear-bar'), rows.length < 2);
  setText($('clear-go'), buttonWords(picked.size));
  setDisabled($('clear-go'), picked.size === 0);
}

async function renderClearDms(): Promise<void> {
  // Must go up before `fresh` is called, so that this draw counts as the newest and any read still
  // under way as old.
  page.draws++;
  const newest = fresh(() => [page.draws]);
  setText($('clear-title'), PAGE_WORDS[page.mode].title);
  setText($('clear-note'), PAGE_WORDS[page.mode].note);
  say('');
  // The other mode's rows must not be picked while these are read.
  Object.assign(page, { rows: [], ask: askForThisSave(say) });
  pick([]);
  // The `pick([])` above has just drawn zero rows, which shows the empty note. Without this line
  // the page would claim there are no chats while they are still being read.
  setHidden($('cleardms-empty'), true);
  const rows = await orElse(CHATS[page.mode].read, null);
  // Checked before the failure, so that an older read that failed writes nothing over a newer
  // draw.
  if (!newest()) return;
  if (!rows) return say(FAILED, 'bad');
  page.rows = rows;
  drawClearRows();
}

function noteClearing(answers: unknown[]): void {
  // Answers that are no promises are already in, so there is nothing to wait for.
  if (!answers.some((answer) => answer instanceof Promise)) return;
  const clearing = { at: Date.now() };
  page.clearing = clearing;
  void Promise.allSettled(answers).then(() => {
    // After the time limit a later clear may have put its own object here. Comparing by identity
    // keeps the older answer from releasing the newer clear.
    if (page.clearing === clearing) page.clearing = null;
  });
}

function clear(mode: ClearMode, chats: ChatRow[]): void {
  const answers = CHATS[mode].clear(chats.map(({ key }) => key));
  saveGame();
  const showWhatIsLeft = (words: string, look?: 'good' | 'bad') => {
    if (route.screen !== 'cleardms' || page.mode !== mode) return;
    // The redraw blanks the status line before its first await, so the words must be said after
    // this call; said before it, they would be wiped at once.
    void renderClearDms();
    say(words, look);
  };
  if (refusedAtOnce(...answers)) showWhatIsLeft(FAILED, 'bad');
  whenHostDone(
    answers,
    () => showWhatIsLeft(clearedWords(chats.map(({ name }) => name)), 'good'),
    () => showWhatIsLeft(''),
  );
  noteClearing(answers);
}

function confirmClear(): void {
  if (page.clearing && msSince(page.clearing.at) < CLEARING_MAX_MS) {
    say('Still clearing the last ones.');
    return;
  }
  const { mode } = page;
  // Fixed when the question is put, so the yes clears exactly the chats that the question named.
  const chats = page.rows.filter(({ key }) => page.picked.has(key));
  const names = chats.map(({ name }) => name);
  page.ask?.({ ...clearQuestion(mode, names, knownOwnerName()), onYes: () => clear(mode, chats) });
}

export function openClearChats(mode: ClearMode): void {
  page.mode = mode;
  nav('cleardms');
}

export function installClearChats(): void {
  defineScreen({ name: 'cleardms', onShow: renderClearDms });
  onTap($('clear-all'), () => pick(page.rows.map(({ key }) => key)));
  onTap($('clear-none'), () => pick([]));
  onTap($('clear-go'), confirmClear);
}
