/*
 * Draws the live side of a Zoi's card: what they are doing, their mood, recent changes and quirks.
 * `drawProfileNow` hides these parts for anyone who is not a Zoi, and otherwise draws what is
 * known at once and lets slower answers follow. Each drawing gets its own `current` check, so an
 * answer that arrives after a newer drawing is dropped. The mood is read only when wanted and is
 * shared for a short while through `nowCache`.
 */
import { tag } from '../../../../chrome/kit/marks';
import { fill } from '../../../../chrome/kit/page';
import { fresh } from '../../../../core/async';
import { $, setHidden } from '../../../../core/basics/dom';
import { msSince } from '../../../../core/basics/numbers';
import { isZoi } from '../../../../core/basics/text';
import type { Feelings } from '../../../../core/brain/chat';
import type { Traits } from '../../../../core/brain/voice';
import { devOn } from '../../../../core/build';
import { door } from '../../../../core/door';
import { services } from '../../../../core/services';
import { openGameTo } from '../../../ports';
import { profileUpdate } from '../../rows/motion';
import { changedFor, forgetShown, profileScope } from '../../rows/scope';
import { DASH, dimLine, kvRow } from '../../rows/values';
import { type Card, landed } from '../open-card';
import { causeWords, growthRow, moodBoxes, type NowBox, type NowRow, quirkRows } from './now-words';

/** For this long a mood that was read is used again. */
const NOW_FRESH_MS = 8000;
const PARTS = ['pf-doing-card', 'pf-now-card', 'pf-lately-card', 'pf-quirks-card'];

/**
 * Holds one person's read at a time. The promise is kept, not its answer, so draws that come while
 * the game is still being asked wait on the same read.
 */
let nowCache: { id: string; at: number; answer: Promise<Feelings | null | undefined> } | null = null;
let profileNowRead = 0;

function stackedRow({ label, value, pill }: NowRow): HTMLElement {
  const row = kvRow(label, value || DASH, true);
  if (pill) row.append(tag(pill));
  return row;
}

/** Writes a box only when it would show something else. */
function show(rowsBox: HTMLElement, { rows = [], nothing, tail }: NowBox): void {
  // The `nothing` line counts as a change only while there are no rows, since it is not on the
  // page otherwise.
  if (!changedFor(rowsBox, rows, rows.length === 0 && nothing, tail)) return;
  fill(rowsBox, [...rows.map(stackedRow), rows.length === 0 && dimLine(nothing), tail && dimLine(tail)]);
}

async function askMood(id: number): Promise<Feelings | null | undefined> {
  const chat = services.HalcyraChat;
  // Prefers `moodNow` and falls back to `feelingsData`; with neither, the answer is undefined and
  // is drawn as no mood.
  return chat?.moodNow ? chat.moodNow(id) : chat?.feelingsData?.(id);
}

function readMood(id: string): Promise<Feelings | null | undefined> {
  if (nowCache?.id !== id || msSince(nowCache.at) >= NOW_FRESH_MS) {
    // A failed read becomes null, so callers need no error path; it is reused like any other
    // answer until the time is up. The age counts from the start of the read.
    nowCache = { id, at: Date.now(), answer: askMood(Number(id)).catch(() => null) };
  }
  return nowCache.answer;
}

function drawMood({ id, kind, current }: Card, wanted: boolean): void {
  const boxes = [$('pf-doing-rows'), $('pf-now-rows')] as const;
  if (!wanted) {
    for (const rowsBox of boxes) {
      // Emptying alone is not enough: the record of what was shown must go too, or the same mood
      // would later count as unchanged and the box would stay blank.
      rowsBox.textContent = '';
      forgetShown(rowsBox);
    }
    return;
  }
  // Only an empty box gets the waiting line, so a redraw keeps the old mood in view until the new
  // one is there.
  if (!boxes[1].firstChild) for (const rowsBox of boxes) show(rowsBox, { nothing: 'Reading the game...' });
  void readMood(id).then((feelings) => {
    if (!current()) return;
    const unread = openGameTo('see how they are');
    const [doing, feeling] = moodBoxes(feelings, { own: kind === 'own', developer: devOn(), unread });
    profileUpdate(() => {
      show(boxes[0], doing);
      show(boxes[1], feeling);
    });
  });
}

function drawLately(id: string): void {
  const voice = services.HalcyraVoice;
  const lines = voice?.growthLines?.(id) ?? [];
  // Lines and growths are matched by position, so neither list may be filtered or sorted before
  // this; a growth without a line shows its cause instead.
  const rows = (voice?.growthOf?.(id) ?? []).map((growth, place) => {
    const cause = causeWords(growth.m, services.HalcyraReactions?.MS?.[growth.m ?? '']?.[1]);
    return growthRow(growth, lines[place] ?? '', cause, devOn());
  });
  show($('pf-lately-rows'), { rows, nothing: 'Nothing out of the ordinary.' });
}

/**
 * Without traits the habits are left out, but the flavors are still drawn.
 */
function drawQuirks(id: string, traits: Traits | null | undefined, nothing: string): void {
  const voice = services.HalcyraVoice;
  const habits = (traits && voice?.habitsFor?.(id, traits)) || [];
  show($('pf-quirks-rows'), { rows: quirkRows(voice?.flavorsOf?.(id) ?? [], habits), nothing });
}

/** The mood is live, so it is read only while it is `wanted`: while the Now tab is open or opening. */
export function drawProfileNow(card: Card, wanted: boolean): void {
  const { id } = card;
  for (const part of PARTS) setHidden($(part), !isZoi(id));
  if (!isZoi(id)) return;
  // Must go up before `current` is made below: the new count outdates earlier drawings, while this
  // one has to start from it.
  profileNowRead++;
  const drawing = { ...card, current: fresh(() => [profileNowRead, profileScope()]) };
  drawMood(drawing, wanted);
  // First draws the quirks from the traits already at hand, which the read below then replaces.
  profileUpdate(() => {
    drawLately(id);
    drawQuirks(id, services.HalcyraVoice?.devTraitsOf?.(id), 'Reading their traits...');
  });
  if (!door.has('voice', 'traits')) return;
  const drawRead = (traits: Traits | null) =>
    drawQuirks(id, traits, traits ? 'None of their traits has a flavor.' : 'The game did not say.');
  const read = () => door.voice.traits(id);
  // A failed read is drawn like an answer without traits, so the box does not go on saying that it
  // is reading.
  landed(drawing, 'traits', read, drawRead, () => drawRead(null));
}
