/** What the played Zoi remembers of one person. */

import { askConfirm } from '../../chrome/dialogs/confirm';
import { fitAll } from '../../chrome/growing-fields';
import { focusedBox, isKey } from '../../chrome/keyboard/boxes';
import { onTap } from '../../chrome/kit/buttons';
import { setStatus } from '../../chrome/kit/states';
import { defineScreen, route } from '../../chrome/screens';
import { nameIn } from '../../conversations/names';
import { convKey, keyOf } from '../../conversations/pair';
import { fresh } from '../../core/async';
import { $, setHidden, setNote, setText } from '../../core/basics/dom';
import type { Opinion } from '../../core/brain/memory';
import { dayLabel } from '../../core/clock';
import { door } from '../../core/door';
import { whenHostDone } from '../../core/host-done';
import { gameLoadSeq } from '../../core/host-env';
import { ownerChange, saveLoaded } from '../../core/lifecycle';
import { clock, ownerFirst, session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { TALK } from '../open-profile';
import { feelingsLocked, forgetFeeling } from '../people/rows/feelings';
import { sinceWhen } from '../people/when';
import { openGameTo } from '../ports';
import {
  drawBox,
  feelingBox,
  leaveMemPage,
  page,
  pageOwner,
  saveMemEdits,
  savesItself,
  summaryBox,
} from './autosave';
import { addMemory, drawMemItems } from './items';
import { memName, personName } from './names';
import { costLine } from './words';

const say = (words: string, look?: 'good' | 'bad' | 'busy'): void => setStatus($('mp-status'), words, look);

/**
 * Call it before waiting. The function it gives back tells later whether the screen, the person,
 * the played Zoi and the loaded save are still those of the call; a late answer that fails this
 * must not touch the page.
 */
const samePage = () => fresh(() => [route.screen, route.memAbout, session.ownerId, gameLoadSeq()]);

/**
 * Locked feelings can still be read: the box turns read-only and the forget button goes. With
 * feelings unlocked, the button also needs a text to forget.
 */
function drawFeeling(opinion: Opinion | null): void {
  const editable = !feelingsLocked();
  const since = opinion?.when && `Since ${sinceWhen(opinion.when, clock)}.`;
  setText($('mp-opinion-head'), `How ${ownerFirst()} feels about ${personName(page.about)}`);
  drawBox(feelingBox(), opinion?.t ?? '');
  feelingBox().readOnly = !editable;
  setHidden($('mp-opinion-forget'), !editable || !opinion?.t);
  // Parts that are missing drop out: an undated opinion that can be edited gives just "You can
  // rewrite it.", and an undated locked one gives an empty note.
  setNote('mp-opinion-note', [since, editable && 'You can rewrite it.'].filter(Boolean).join(' '));
}

/** Draws what is remembered now: an old text that stayed in its box would go back over the new one with the next key. */
function drawPage(): void {
  // Reads the owner the page was loaded for, not the Zoi played now, so the texts on show match
  // the record that edits belong to.
  const { memOwner, about } = page;
  const owner = memOwner ?? '';
  setText($('mp-title'), memName(about));
  setText($('mp-cost'), costLine(door.memory.cost(about === TALK ? `talk:${owner}` : convKey(owner, about))));
  drawFeeling(door.memory.opinion(owner, about));
  drawBox(summaryBox(), door.memory.mem(owner, about)?.summary ?? '');
  setHidden($('mp-forget-card'), feelingsLocked());
  fitAll($('scr-memperson'));
}

function redraw(): void {
  // After a swap the page still holds the earlier owner's texts. It is left as it is until it is
  // loaded anew.
  if (page.memOwner !== session.ownerId) return;
  drawPage();
  // A row that is drawn anew would take the keyboard from its box.
  if (!$('mp-items').contains(page.typing ?? focusedBox())) drawMemItems();
}

function loadMemPerson(): void {
  // Has to come before `page` is changed: the waiting edits are saved while it still names the
  // owner and person they were typed for.
  saveMemEdits();
  Object.assign(page, { memOwner: session.ownerId, about: route.memAbout, typing: null });
  say('');
  drawPage();
  drawMemItems();
}

function enter(): void {
  // Emptied here and not in `loadMemPerson`, so the reload after forgetting leaves a half-typed
  // new memory alone.
  $<HTMLInputElement>('mp-new').value = '';
  loadMemPerson();
}

/** True when older texts became memories, false when none was old enough. */
async function fold(about: string): Promise<unknown> {
  if (about === TALK) return door.chat.foldTalk(true);
  const conv = door.threads.get(about);
  if (!conv) return false;
  // Maps each id in the chat to its name there, because the fold gets the conversation with bare
  // ids.
  const names = Object.fromEntries(conv.ids.map((id) => [id, nameIn(conv, id)]));
  return door.memory.maybeFoldConv(conv, keyOf(conv), names, sharedCfg(), true, dayLabel());
}

/**
 * The fold has three outcomes: `false` means nothing was old enough, another falsy value just
 * clears the busy line, and a truthy one redraws the page. Each waits for `stillShown`, or the
 * words would appear on somebody else's page.
 */
async function summarize(): Promise<void> {
  if (!door.setUp.aiChosen())
    return say('No AI chosen yet. Pick one in Settings > AI text provider: your own, or Nimbla AI.', 'bad');
  const stillShown = samePage();
  say('Summarizing...', 'busy');
  try {
    const folded = await fold(page.about);
    if (!stillShown()) return;
    if (!folded)
      return say(
        folded === false
          ? 'Nothing old enough to summarize yet (the most recent texts are always kept as they are).'
          : '',
      );
    redraw();
    say('Summarized.', 'good');
  } catch {
    // Words from `openGameTo` go first; the general failure text is used when it gives none.
    if (stillShown()) say(openGameTo('summarize') || 'Could not summarize. Try again.', 'bad');
  }
}

/**
 * The owner and the person are fixed when the question is asked. `stillShown` is then checked
 * twice: on "Forget", so that nothing is deleted after a swap or a load, and once the host is
 * done, before the page is reloaded.
 */
function askForgetAll(): void {
  const owner = pageOwner();
  const { about } = page;
  if (!owner || feelingsLocked()) return;
  const stillShown = samePage();
  function sayForgotten(): void {
    if (!stillShown()) return;
    // The reload clears the status line, so the message has to follow it.
    loadMemPerson();
    say('Forgotten. (Texts stay in the chat, but they will not be summarized again.)', 'good');
  }
  askConfirm({
    title: 'Forget everything?',
    msg: `This deletes the feelings, the summary and every key memory about ${memName(about)}, pinned ones too. It can't be undone.`,
    yes: 'Forget',
    onYes: () => stillShown() && whenHostDone(door.memory.forget(owner, about), sayForgotten),
  });
}

export function installMemoryPage(): void {
  defineScreen({ name: 'memperson', onShow: enter, redraw, onLeave: saveMemEdits });
  savesItself(feelingBox());
  savesItself(summaryBox());
  onTap($('mp-opinion-forget'), () => forgetFeeling(page.about, loadMemPerson));
  onTap($('mp-fold'), summarize);
  onTap($('mp-add'), addMemory);
  // An Enter that only confirms a word in an input method has `isComposing` set and adds nothing.
  $('mp-new').addEventListener(
    'keydown',
    (event) => isKey(event, 'Enter') && !event.isComposing && addMemory(),
  );
  onTap($('mp-forget'), askForgetAll);

  ownerChange.on('save the memory edits', saveMemEdits);
  // Registered ahead of the redraw below, because `enter` goes through `saveMemEdits`, and edits
  // typed in the earlier save must not reach the loaded one.
  saveLoaded.on('reset the memory page', ({ real }) => real && leaveMemPage());
  saveLoaded.on('redraw the memory page', ({ real }) => real && route.screen === 'memperson' && enter());
}
