/** Where the player stands with the played Zoi, on the player's own card. */
import { takeBox } from '../../../chrome/keyboard';
import { textArea } from '../../../chrome/kit/fields';
import { box, fill } from '../../../chrome/kit/page';
import { route } from '../../../chrome/screens';
import { fresh, sameLoad } from '../../../core/async';
import { $, el, setHidden, setNote } from '../../../core/basics/dom';
import type { Bond, BondEdit } from '../../../core/brain/bond';
import { door } from '../../../core/door';
import { firstNameIn, knownOwnerName, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { REL_ROWS } from '../../../world/relation-tiers';
import { feelingsLocked } from '../rows/feelings';
import { profileReveal, profileUpdate } from '../rows/motion';
import { changedFor, forgetShown, profileRead, profileScope } from '../rows/scope';
import { bondBar, coupleAllowed, onScale } from './bar';

const STORY_MAX = 400;

/**
 * The scope and the story that the bars and box were last built from. The count of reads lets a
 * later reading outdate one that is still pending.
 */
const drawn = { scope: '', reads: 0, story: '' };

export const playedFirst = (): string => firstNameIn(knownOwnerName()) || 'your Zoi';

type Edit = (change: BondEdit) => void;

/**
 * Hint and box trade places: an empty box without the focus is one row under the hint, and a
 * focused or filled one has three rows and no hint.
 */
function storyEditor(story: string, edit: Edit): HTMLElement[] {
  const input = textArea({ value: story, max: STORY_MAX });
  const hint = el('div', 'set-sub', 'Optional: tap to write how you two know each other.');
  function size(writing: boolean): void {
    input.rows = writing ? 3 : 1;
    setHidden(hint, writing);
  }
  size(story !== '');
  input.setAttribute('aria-label', 'Your story');
  hint.addEventListener('click', () => takeBox(input, 'hint'));
  input.addEventListener('focus', () => size(true));
  input.addEventListener('blur', () => {
    size(input.value.trim() !== '');
    // Compared with the story that this box was built with, so leaving it unchanged sends nothing.
    // Emptying the box is a change and is sent.
    if (input.value.trim() !== story) edit({ scenario: input.value });
  });
  return [hint, box('span', 'field area', [input])];
}

function storyBox(story: string, edit: Edit | null): HTMLElement | null {
  // With no story and no right to edit there is nothing to show. A story that may not be edited
  // becomes plain text.
  if (!story && !edit) return null;
  const words = edit ? storyEditor(story, edit) : [el('div', 'pf-value', story)];
  return box('div', 'rel-story', [el('div', 'pf-label', `Your story with ${playedFirst()}`), ...words]);
}

/** The player is writing in the box, or it holds words that the game has not taken: no answer replaces those. */
function isPlayers(written: Element, story: string): boolean {
  const words = written.querySelector('textarea')?.value.trim();
  // With 'A' drawn and 'B' in the box, an answer of 'B' means the game took it and the box may be
  // rebuilt, while an answer of 'A' keeps the box. A read-only story has no textarea, and its
  // undefined counts as unchanged.
  return written.contains(document.activeElement) || ![drawn.story, story, undefined].includes(words);
}

/** Words that the game has refused stay only while the card does: later they would look kept. */
export function dropRefusedStory(): void {
  const written = $('pf-bond-bars').querySelector('.rel-story');
  const input = written?.querySelector('textarea');
  // A box still being written in stays, and so does one that holds just what was drawn.
  if (!input || input === document.activeElement || input.value.trim() === drawn.story) return;
  written?.remove();
  // The page no longer matches the last answer, so the same answer must be able to draw again.
  forgetShown($('pf-bond-bars'));
}

function drawBond(bond: Bond, edit: Edit | null): void {
  const stale = bond.stale ? 'Last seen while the game was open.' : '';
  setNote('pf-bond-note', bond.offline ? 'Open the game to see where you stand.' : stale);
  if (bond.offline) return fill($('pf-bond-bars'), []);
  const bars = REL_ROWS.map((kind) => {
    // A missing or unreadable stat becomes 0, and others are held between -100 and 100.
    const value = onScale(bond.stats?.[kind.k]);
    // Romance alone can be locked; its step buttons are still drawn but disabled.
    const locked = kind.k === 'Romance' && !coupleAllowed(bond.adult, sharedCfg().playerAge);
    const steps = edit ? { locked, onStep: (to: number) => edit({ [kind.k]: to }) } : undefined;
    return bondBar(kind, value, steps);
  });
  const story = bond.scenario?.trim() ?? '';
  const written = $('pf-bond-bars').querySelector('.rel-story');
  if (edit && written && isPlayers(written, story)) {
    // The player's box stays in the page, with its focus and words, and just the bars after it are
    // replaced. drawn.story is left alone, so the box is still measured against the story it was
    // built with.
    while (written.nextSibling) written.nextSibling.remove();
    return written.after(...bars);
  }
  drawn.story = story;
  const newBox = storyBox(story, edit);
  fill($('pf-bond-bars'), [newBox, ...bars]);
  if (newBox) profileReveal(newBox, 'bond-story');
}

function drawEmpty(): void {
  // Set before the answer arrives, so a second call for the same scope does not blank the bars
  // again. Until then they are empty and show nobody else's numbers.
  drawn.scope = profileScope();
  forgetShown($('pf-bond-bars'));
  fill(
    $('pf-bond-bars'),
    REL_ROWS.map((kind) => bondBar(kind, null)),
  );
  setNote('pf-bond-note', '');
}

export async function renderBondRow(): Promise<void> {
  // The card needs the player's own profile, a chat that offers bondGet and a played Zoi;
  // otherwise it is hidden.
  const me = route.profileId === 'player' && door.has('chat', 'bondGet') ? session.ownerId : null;
  setHidden($('pf-bond-card'), !me);
  if (!me) {
    dropRefusedStory();
    return setNote('pf-bond-note', '');
  }
  drawn.reads++;
  // The answer is dropped if another reading has begun or the scope has changed by the time it
  // arrives.
  const newest = fresh(() => [drawn.reads, profileScope()]);
  if (drawn.scope !== profileScope()) drawEmpty();
  const bond = await profileRead('bond', () => door.chat.bondGet(me)).catch(() => null);
  // The lock and the player's age are compared along with the bond, because both change which
  // steps can be used even when the bond is the same.
  if (!bond || !newest() || !changedFor($('pf-bond-bars'), bond, feelingsLocked(), sharedCfg().playerAge))
    return;
  // A box that loses the focus at a load must not write to whoever has that id by then.
  const sameSave = sameLoad();
  const edit: Edit = (change) => {
    // The card is read again whether the edit was taken or refused, so the bars show what the game
    // holds and not what was tapped.
    if (sameSave()) void Promise.resolve(door.chat.bondEdit(me, change)).then(renderBondRow, renderBondRow);
  };
  profileUpdate(() => drawBond(bond, feelingsLocked() ? null : edit));
}
