/*
 * Wires the rows of the `forget` screen to the clearing that each one starts. A tap blanks the
 * status line and makes an `ask` for the save loaded at that moment; the row's function uses it to
 * put its question, and a yes calls the door or a service. The outcome goes to the one status line
 * through `fgNote`. Rows that need a person first go through a picker, and a few rows just open
 * another page.
 */
import { askConfirm } from '../../chrome/dialogs/confirm';
import { openPicker } from '../../chrome/dialogs/picker';
import { onTap } from '../../chrome/kit/buttons';
import { setStatus } from '../../chrome/kit/states';
import { nav } from '../../chrome/nav';
import { defineScreen, render, route } from '../../chrome/screens';
import { guarded, orElse } from '../../core/async';
import { $ } from '../../core/basics/dom';
import type { BondOutcome } from '../../core/brain/bond';
import type { Later } from '../../core/brain/later';
import { QB } from '../../core/build';
import { door } from '../../core/door';
import { refusedAtOnce, whenHostDone } from '../../core/host-done';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { clock, ownerFirst, session } from '../../core/session';
import { personName } from '../memory/names';
import { bondAskAgain } from '../people/bond/asked';
import { spell } from '../spell/engine';
import { openClearChats } from './clear-chats';
import { FAILED, keyMemories } from './clear-words';
import { type Ask, askForThisSave, type Say } from './same-save';

/**
 * Follows a subject, either one name or "Every Zoi", so it has to stay in the third person
 * singular.
 */
const AFTER_RESET =
  "treats you as a stranger again, and VELLADM asks how you know each other. Their memories stay. It can't be undone.";

const fgNote: Say = (words, look) => setStatus($('fg-status'), words, look);
const sayDone = (words: string) => fgNote(words, 'good');

/** For a tap that has nothing to act on, so that it does not seem to do nothing. */
const fgNothing = (title: string, msg: string) =>
  askConfirm({ title, msg, yes: 'OK', tone: 'primary', single: true });

/**
 * The success words wait until the host is done, because a call that was not refused at once may
 * still be under way.
 */
function sayWhenDone(answer: unknown, done: string): void {
  if (refusedAtOnce(answer)) fgNote(FAILED, 'bad');
  else whenHostDone(answer, () => sayDone(done));
}

function confirmForget(owner: string, about: string, ask: Ask): void {
  // Read before the question is put, so the words after the yes name the same two as the question
  // did.
  const [first, name] = [ownerFirst(), personName(about)];
  ask({
    title: `Forget ${name}?`,
    msg: `${first} forgets the feelings, the summary and every key memory about ${name}, pinned ones too. The texts stay in the chat. It can't be undone.`,
    yes: 'Forget',
    onYes: () => sayWhenDone(door.memory.forget(owner, about), `${first} forgot ${name}.`),
  });
}

function forgetOne(ask: Ask): void {
  const owner = session.ownerId;
  if (!owner) {
    fgNothing('No Zoi yet', 'Open the game with a Zoi first.');
    return;
  }
  // Kept as a function and handed to the picker as one: every call reads the memory list anew. The
  // emptiness check below makes a call of its own.
  const items = () =>
    door.memory.memList(owner).map(({ about, m }) => ({
      title: personName(about),
      sub: keyMemories(m.items.length),
      onPick: () => confirmForget(owner, about, ask),
    }));
  if (items().length === 0) fgNothing('Nothing to forget', `${ownerFirst()} does not remember anyone yet.`);
  else openPicker({ title: `What ${ownerFirst()} remembers`, rowClass: 'preset-row', items });
}

const forgetAll = (ask: Ask) =>
  ask({
    title: 'Forget everything?',
    msg: "Every Zoi forgets everyone: their feelings, summaries and key memories, pinned ones too. Your own notes stay, and so do the texts in the chats. It can't be undone.",
    yes: 'Forget everything',
    onYes: () => sayWhenDone(door.memory.forgetAll(), 'Every Zoi forgot everyone.'),
  });

/** `clear` gives how many it cleared. Without the module that is none. */
async function sayCleared(clear: () => Later<number> | undefined, done: string, none: string): Promise<void> {
  // Null is kept for a call that failed, so it can be told apart from a count of zero. A result of
  // 2 says `done`, 0 or undefined says `none`, and a throw or rejection says that it did not work.
  const count = await orElse(() => clear() ?? 0, null);
  if (count === null) fgNote(FAILED, 'bad');
  else if (count) sayDone(done);
  else fgNote(none);
}

const clearPlans = (ask: Ask) =>
  ask({
    title: 'Clear all plans?',
    msg: "Every plan is called off, and its event and schedule items come off the game. Nobody texts about it. It can't be undone.",
    async onYes() {
      const clear = () => services.HalcyraPlans?.clearAll?.();
      await sayCleared(clear, 'All plans cleared.', 'There were no plans to clear.');
      // Comes after the await, so the redraw happens once the plans have been answered for,
      // whichever way that went.
      guarded('settings', 'redraw', render);
    },
  });

const clearNews = (ask: Ask) =>
  ask({
    title: 'Clear what every Zoi knows?',
    msg: "Everything on every Knows tab goes, with what they meant to do about it. Facts from the game, like who is married, come back by themselves. It can't be undone.",
    onYes: () =>
      sayCleared(
        () => services.HalcyraNews?.clearAll?.(clock.dayNum),
        'What every Zoi knows was cleared.',
        'There was nothing to clear.',
      ),
  });

/** Null is everyone. */
async function reset(who: string | null, done: string): Promise<void> {
  // A throw or a rejection becomes null and is reported like an answer whose `ok` is false.
  const answer: BondOutcome | null = await orElse(() => door.chat.bondReset(who), null);
  if (!answer || answer.ok === false) {
    // Being offline wins over the error text. An answer of `{ ok: false, error: 'X' }` shows X,
    // while null or an answer without an error falls through to the general failure words.
    const why = answer?.offline ? 'The game is closed. Try again when it is open.' : answer?.error;
    return fgNote(why || FAILED, 'bad');
  }
  // Reached after a success alone, since the failures return above. A null `who` is passed on as
  // it is.
  bondAskAgain(who);
  sayDone(done);
}

async function resetOne(ask: Ask): Promise<void> {
  const chats = await orElse(() => door.chat.talkChats(), null);
  // The names may take a slow game a while, and the player has gone to another page.
  if (route.screen !== 'forget') return;
  // Null means that the chats could not be read, which must not be told as having no chats to
  // reset.
  if (!chats) return fgNote(FAILED, 'bad');
  if (chats.length === 0) {
    const why = 'No Zoi has a VELLADM chat with you yet, so there is nowhere you stand to reset.';
    return fgNothing('Nothing to reset', why);
  }
  // Unlike the memory rows, this is a plain array: the names were already awaited above, and the
  // picker shows them as they were read.
  const items = chats.map(({ who, name }) => ({
    title: name,
    onPick: () =>
      ask({
        title: `Reset with ${name}?`,
        msg: `${name} ${AFTER_RESET}`,
        yes: 'Reset',
        // The reset starts inside the yes, and its promise is returned to the dialog.
        onYes: () => reset(String(who), `Where you stand with ${name} starts over.`),
      }),
  }));
  openPicker({ title: 'Reset where you stand', rowClass: 'preset-row', items });
}

const resetAll = (ask: Ask) =>
  ask({
    title: 'Reset with everyone?',
    msg: `Every Zoi ${AFTER_RESET}`,
    yes: 'Reset',
    // Null reaches `bondReset` unchanged, so everyone is reset in one call rather than one call
    // per chat.
    onYes: () => reset(null, 'Where you stand starts over with everyone.'),
  });

/**
 * Leaves the `ask` it is given unused and calls `askConfirm` directly: the learned words are
 * stored apart from the game save, so a change of save does not matter to the question.
 */
const clearLearnedWords = () =>
  askConfirm({
    title: 'Clear learned words?',
    msg: 'The words you added to the spell check are forgotten, and it will flag them again.',
    onYes() {
      spell.setWords([]);
      sayDone('Learned words cleared.');
    },
  });

const clearLog = () =>
  askConfirm({
    title: 'Clear the log?',
    msg: 'The troubleshooting log is emptied. You will not be able to copy what it held.',
    // The log is emptied first and the outcome said second, so a throw while clearing leaves no
    // words of success.
    onYes() {
      log.clear();
      sayDone('Log cleared.');
    },
  });

/** A row that changes the save asks through `ask`. */
const ROWS: Record<string, (ask: Ask) => unknown> = {
  'set-clear': () => openClearChats('talk'),
  'set-clear-dms': () => openClearChats('dms'),
  'fg-mem-one': forgetOne,
  'fg-mem-all': forgetAll,
  'fg-plans': clearPlans,
  'fg-knows': clearNews,
  'fg-bond-one': resetOne,
  'fg-bond-all': resetAll,
  'fg-backups': () => nav('backup'),
  ...(!QB && { 'fg-patreon': () => nav('mydata') }),
  'fg-spell': clearLearnedWords,
  'fg-log': clearLog,
};

export function installClearData(): void {
  defineScreen({ name: 'forget', depth: 2, onShow: () => fgNote('') });
  for (const [id, tapped] of Object.entries(ROWS)) {
    // The `ask` is made inside the tap, not at install time, because it must belong to the save
    // that is loaded when the player taps.
    onTap($(id), () => {
      // What the last row did would read as the word on this one, should this one fail.
      fgNote('');
      tapped(askForThisSave(fgNote));
    });
  }
}
