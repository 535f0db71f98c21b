/*
 * Lets the player set three relationship bars and write a story, then sends both as the custom
 * start of one bond. Opening the screen makes one state object, and the bars write their steps
 * straight into it and redraw from it. The start button asks for confirmation before that same
 * object is sent. Since the object is new at each opening, its identity tells an answer for this
 * start from one for a later start.
 */
import { askConfirm } from '../../../chrome/dialogs/confirm';
import { onTap } from '../../../chrome/kit/buttons';
import { fill } from '../../../chrome/kit/page';
import { setStatus } from '../../../chrome/kit/states';
import { back, nav } from '../../../chrome/nav';
import { defineScreen, route } from '../../../chrome/screens';
import { sameLoad } from '../../../core/async';
import { $, setHidden, setText } from '../../../core/basics/dom';
import type { BondOutcome, BondValues } from '../../../core/brain/bond';
import { door } from '../../../core/door';
import { saveLoaded } from '../../../core/lifecycle';
import { REL_ROWS, relTier } from '../../../world/relation-tiers';
import { bondAskAgain, bondAsked } from './asked';
import { bondBar } from './bar';
import { renderBondRow } from './card';

interface CustomStart {
  me: string;
  first: string;
  /** Romance may be set. */
  adult: boolean;
  v: Required<BondValues>;
  /**
   * Made by sameLoad() when the screen opens and asked just before sending. Once it says no, the
   * brain is not called.
   */
  inSameLoad(): boolean;
}

/**
 * Null until the screen first opens and again after a start was accepted; askToStart does nothing
 * then.
 */
let bsState: CustomStart | null = null;

const storyBox = () => $<HTMLTextAreaElement>('bs-story');

export const startWarning = (first: string, anew: 'over' | 'again'): string =>
  `This is how ${first} sees you from now on. It only moves with how you text, or if you turn on editing in Settings > Memory, or clear your chat with ${first} and start ${anew}.`;

function drawBondCustom(start: CustomStart): void {
  const bars = REL_ROWS.map((kind) => {
    const value = start.v[kind.k];
    // Changes the object that will be sent, then redraws every bar, because tier and number are
    // worked out only while drawing.
    const onStep = (to: number) => {
      start.v[kind.k] = to;
      drawBondCustom(start);
    };
    const locked = kind.k === 'Romance' && !start.adult;
    // The number gets a plus sign only above zero: 10 reads "+10", 0 reads "0" and -10 reads
    // "-10".
    return bondBar(
      kind,
      value,
      { locked, onStep },
      `${relTier(kind, value)} · ${value > 0 ? '+' : ''}${value}`,
    );
  });
  fill($('bs-bars'), bars);
}

export function openBondCustom(me: string, first: string, adult: boolean): void {
  bsState = { me, first, adult, v: { Friendship: 0, Romance: 0, Business: 0 }, inSameLoad: sameLoad() };
  setText(
    $('bs-intro'),
    `Set how ${first} sees you from the start. It is for good, like the other choices, and only moves with how you text.`,
  );
  storyBox().value = '';
  setHidden($('bs-adults'), adult);
  setStatus($('bs-note'), '');
  drawBondCustom(bsState);
  nav('bondcustom');
}

async function sendStart(start: CustomStart, scenario: string): Promise<void> {
  const answer: BondOutcome = start.inSameLoad()
    ? await door.chat.bondSet(start.me, 'custom', { ...start.v, scenario })
    : { ok: false };
  if (!answer.ok) {
    const why = answer.offline ? 'The game is closed. Try again when it is open.' : answer.error;
    return setStatus($('bs-note'), why || 'That could not be set.', 'bad');
  }
  // The player may have opened the screen anew during the wait; that newer start must stay.
  if (bsState === start) bsState = null;
  bondAsked.delete(start.me);
  // Goes back only from this screen, or the wait could end by closing another one.
  if (route.screen === 'bondcustom') back();
  void renderBondRow();
}

function askToStart(): void {
  const start = bsState;
  if (!start) return;
  // Read before the dialog opens, so the story sent is the one that stood there at the tap.
  const story = storyBox().value.trim();
  askConfirm({
    title: 'Start like this?',
    msg: startWarning(start.first, 'again'),
    yes: 'Start',
    onYes: () => sendStart(start, story),
  });
}

export function installBond(): void {
  defineScreen({ name: 'bondcustom' });
  onTap($('bs-go'), askToStart);
  saveLoaded.on('forget who was asked about their bond', () => bondAskAgain());
}
