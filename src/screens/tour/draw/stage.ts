/** The tour's layer of the page: it measures the target, lights it, and places and fills the card. */
import type { tween } from '../../../chrome/tween';
import { setText } from '../../../core/basics/dom';
import { createDemo } from '../demo';
import type { Step } from '../steps';
import { cardPlace, hasSize, holeAround, litRect, type Panel, scrollNeeded, signatureOf } from './geometry';
import { createHole } from './hole';

/**
 * A result of 0 or NaN is fine for the caller: holeAround then takes its usual radius.
 */
function radiusOf(target: Element): number {
  try {
    return Number.parseFloat(getComputedStyle(target).borderTopLeftRadius);
  } catch {
    return 0;
  }
}

/**
 * cardPlace names one edge only. Writing 'auto' to the other releases the card from where an
 * earlier step had tied it.
 */
const edge = (pixels: number | undefined): string =>
  pixels === undefined ? 'auto' : `${Math.round(pixels)}px`;

export type Stage = ReturnType<typeof createStage>;

export function createStage(root: HTMLElement, animate: typeof tween) {
  const doc = root.ownerDocument;
  const part = (id: string) => doc.getElementById(id) as HTMLElement;
  const card = part('tour-card');
  const hole = createHole(part('tour-ring'), part('tour-d1'), animate);
  let laidOut = '';

  // The rect includes the scale at which the page is drawn and offsetWidth does not, so 704 on the
  // screen over 352 of its own gives a scale of 2. Without a width the scale falls back to 1,
  // which avoids a division by zero.
  function measure(): Panel {
    const onScreen = root.getBoundingClientRect();
    return {
      onScreen,
      width: root.offsetWidth || onScreen.width,
      height: root.offsetHeight || onScreen.height,
      scale: onScreen.width && root.offsetWidth ? onScreen.width / root.offsetWidth : 1,
    };
  }

  // A selector may match hidden elements too; the first match with a size wins.
  const findTarget = ({ target }: Step) => Array.from(doc.querySelectorAll(target)).find(hasSize);

  function bringIntoView(step: Step): void {
    const target = findTarget(step);
    // The search starts at the parent, so a target that scrolls itself is not taken for its own
    // area.
    const area = target?.parentElement?.closest('.scroll');
    if (!target || !area || area.scrollHeight <= area.clientHeight + 1) return;
    const by = scrollNeeded(target.getBoundingClientRect(), area.getBoundingClientRect(), measure().scale);
    area.scrollTop = Math.max(0, area.scrollTop + by);
  }

  /** Costs one measuring while nothing has moved. */
  function layout(step: Step, at: number): void {
    const panel = measure();
    const target = panel.onScreen.width > 0 ? findTarget(step) : undefined;
    // litRect compares the target with the panel's height on the screen, as both are in screen
    // pixels; holeAround then converts to the tour's own.
    const lit = target
      ? holeAround(litRect(target, step.whole ?? false, panel.onScreen.height), radiusOf(target), panel)
      : null;
    const signature = signatureOf(lit, panel, at);
    if (signature === laidOut) return;
    laidOut = signature;
    if (lit) hole.moveHole(lit);
    else hole.clearHole();
    // The card's height is not in the signature, so text filled in after this point does not move
    // the card until something else changes or forgetLayout is called.
    const { top, bottom } = cardPlace(lit, card.offsetHeight, panel.height);
    Object.assign(card.style, { top: edge(top), bottom: edge(bottom) });
  }

  function forgetLayout(): void {
    // A signature is never empty, so the next layout is sure to draw.
    laidOut = '';
  }

  // `at` counts from 0: the first of five steps reads "1 of 5" and has its Back button switched
  // off.
  function fill({ title, text, demo }: Step, at: number, count: number): void {
    setText(part('tour-count'), `${at + 1} of ${count}${demo ? ' · Example' : ''}`);
    setText(part('tour-title'), title);
    setText(part('tour-text'), text);
    setText(part('tour-next'), at === count - 1 ? 'Done' : 'Next');
    part('tour-back').classList.toggle('off', at === 0);
  }

  // closeHole and clearHole are handed out as they are and leave laidOut alone. To light the same
  // target again after them, call forgetLayout first, or layout returns early.
  return {
    root,
    card,
    ...hole,
    ...createDemo(doc.getElementById('tour-demo')),
    bringIntoView,
    layout,
    forgetLayout,
    fill,
  };
}
