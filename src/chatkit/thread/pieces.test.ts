// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { el, isHidden } from '../../core/basics/dom';
import { chatKit } from '../index';
import { messageMotion } from './bubbles/motion';
import { richText } from './bubbles/rich';
import { badges, kindOf, pop } from './bubbles/tapbacks';
import { typingSlot } from './bubbles/typing';
import { type HintedField, placeholders } from './composer/hints';
import { typingWatch } from './composer/typing-watch';
import { closeMenu, openHeadMenu, openMenu } from './menu/menu';

const { body } = document;
const shown = <E extends Element>(element: E) => body.appendChild(element);
const press = (selector: string) => body.querySelector<HTMLElement>(selector)?.click();

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  closeMenu(true);
  body.textContent = '';
  // Timers left pending by a test get a second to run out while the clock is still fake; after
  // useRealTimers they would not fire any more.
  vi.advanceTimersByTime(1000);
  vi.useRealTimers();
});

const KIT = `
  REACTIONS KINDS label kindOf snippet newId ensureIds find badges pop quote openMenu openHeadMenu closeMenu
  replyBar scroller settleAll dayLabel dayDividers dayDivider stampOf movedOn undelivered aiStage aiShown
  aiChip AI_FAILED receiptSrc rcText waitLine waitIcon bondLine messageMotion typingBubble typingSlot
  draftShown partialText noWords dropWordless placeholders syncPlaceholders replyContext aiTags stripNums
  stripStamps tameEmoji stripEmojiText emojiUnits tameFaces tameLaughs applyHabits seededRnd recase
  CODE_HABITS HABIT_RATE unstock sharedNote sharedLately plainType stripSignature jsonExtras TONES withLive
  emptyReply skippedReply dropClock richText historyText stripPet fieldsFor sectionsFor firstTextFix
  replySchema CODE_FIELDS CODE_SECTIONS learnClock defaultClock clockText typingWatch similar similarRule
  nearCopies wornWords wornFaces faceTokens repeatNote copyScore freshTexts oldAsk OLD_ASK_MIN keepStress
  callWords callStyle callTurn stageDirection callTrim callClips callPacker callSentences callTokens
  CALL_WORDS`;

it('publishes the whole kit', () => {
  // A member that is present but undefined counts as not published. flatMap flattens arrays alone,
  // so a name comes through as one string.
  const published = Object.entries(chatKit).flatMap(([name, member]) => (member === undefined ? [] : name));
  expect(published.sort()).toEqual(KIT.trim().split(/\s+/).sort());
});

// Case and outer spaces do not count. Plain objects inherit 'constructor', so a bare property
// lookup would answer with a function where null is due.
it.each([
  [' THUMBS UP ', 'like'],
  ['!!', 'emph'],
  ['laughed at', null],
  ['constructor', null],
])('reads %j as the tapback %s', (word, kind) => {
  expect(kindOf(word)).toBe(kind);
});

it('pops a new tapback in on its own side, for a moment', () => {
  const popping = () =>
    [true, false].map((mine) => badges([{ kind: 'haha', mine }], 'm1').querySelector('.pop') !== null);
  pop('m1', true);
  expect(popping()).toEqual([true, false]);
  vi.advanceTimersByTime(1600);
  expect(popping()).toEqual([false, false]);
});

// In the second row the star just before "bold" pairs with the one before "and", so the span holds
// "bold " and the other stars stay as text.
it.each([
  [
    'a **b** *c* ¿_d_?',
    'a <span class="em-b">b</span> <span class="em-i">c</span> ¿<span class="em-i">d</span>?',
  ],
  ['**bold *and* italic**', '*<span class="em-i">bold </span>and* italic**'],
  ['*<img src=x>*', '<span class="em-i">&lt;img src=x&gt;</span>'],
  ['(*^_^*) sh*t and f**k ^_^ hey ^_^', undefined],
  ['민준_프로_게이머, 2 * 3 in snake_case_words, 2*3*4 ¯\\_(ツ)_/¯', undefined],
])('sets off the emphasis in %j', (text, html) => {
  // Undefined comes from the optional chain when there is no p.rich, so those rows demand that no
  // such paragraph was made.
  expect(richText(text).querySelector('p.rich')?.innerHTML).toBe(html);
});

describe('menus', () => {
  it.each([
    ['Love', null],
    ['Haha', 'haha'],
  ])('a tap on %s while the text is loved gives %s', (title, kind) => {
    const onReact = vi.fn();
    openMenu(body, shown(el('div', 'bubble', 'hi')), { mine: false, reaction: 'love', onReact });
    press(`.tb[title="${title}"]`);
    vi.advanceTimersByTime(170 + 160);
    // The nested array means one call with one argument: null for the reaction that the text
    // already had, the new kind for another.
    expect(onReact.mock.calls).toEqual([[kind]]);
    expect(body.querySelector('.msg-menu')).toBeNull();
  });

  it.each([
    ['the bubble went', (bubble: HTMLElement) => bubble.remove()],
    ['the player left', () => closeMenu()],
  ])('asks for room first, and gives it back when %s meanwhile', (_, leave) => {
    const bubble = shown(el('div', 'bubble'));
    const [focus, unfocus, act] = [vi.fn(), vi.fn(), vi.fn()];
    // The focus mock does not call back by itself, so the menu is still waiting for room when the
    // bubble or the player leaves.
    openMenu(body, bubble, { mine: true, focus, unfocus, onResend: act, onReroll: act, onEdit: act });
    expect(focus).toHaveBeenCalledWith(bubble, 64, 266, expect.any(Function));
    leave(bubble);
    // The fourth argument of focus is its callback; called this late, it must not open a menu.
    focus.mock.lastCall?.[3]();
    expect(body.querySelector('.msg-menu')).toBeNull();
    expect(unfocus).toHaveBeenCalled();
  });

  it.each([
    ['header', () => openHeadMenu(body, shown(el('button')), [{ text: 'View profile' }])],
    ['message', () => openMenu(body, shown(el('div')), { mine: true })],
  ])('closes nothing but the %s menu on Escape', (_, open) => {
    // A closing menu may still be in the page, so its class decides, not its presence.
    const isOpen = () => body.querySelector('.msg-menu:not(.closing)') !== null;
    const below = vi.fn();
    // With once, the listener stays until it first runs. The menu must keep the first Escape from
    // it, so it is still there to hear the second.
    body.addEventListener('keydown', below, { once: true });
    const press = () => body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
    open();
    expect(isOpen()).toBe(true);
    press();
    expect([isOpen(), below.mock.calls.length]).toEqual([false, 0]);
    press();
    expect(below).toHaveBeenCalledOnce();
  });
});

describe('motion across redraws', () => {
  it('goes on with an entrance where it was, and then stands plain', () => {
    const [first, second] = [shown(el('div')), shown(el('div'))];
    messageMotion(first, 'dm', 'm1', true, true);
    expect(first.style.opacity).toBe('0.25');
    vi.advanceTimersByTime(192);
    // The redraw passes false as its last argument, yet the same 'dm' and 'm1' must pick up the
    // transform that the first element has at 192 ms.
    messageMotion(second, 'dm', 'm1', true, false);
    expect(second.style.transform).toBe(first.style.transform);
    vi.advanceTimersByTime(200);
    expect([second.style.opacity, vi.getTimerCount()]).toEqual(['', 0]);
  });

  it('shrinks the dots out from their full size, and stops its clock', () => {
    // replaceChildren would write a missing element out as text; an empty string adds no element,
    // which the count of body.children below relies on.
    const redraw = (on: boolean) => body.replaceChildren(typingSlot('dm', on, true) ?? '');
    redraw(true);
    vi.advanceTimersByTime(400);
    redraw(false);
    expect(body.querySelector<HTMLElement>('.typing')?.style.opacity).toBe('1');
    vi.advanceTimersByTime(300);
    expect([body.children.length, vi.getTimerCount()]).toEqual([0, 0]);
  });
});

it('hides a hint as soon as code writes into its field', () => {
  const field: HintedField = shown(Object.assign(el('input'), { placeholder: 'Search' }));
  placeholders();
  const hidden = ['', 'a', ''].map((value) => {
    // No input event is sent, so assigning the value must itself update the hint before the next
    // line reads it.
    field.value = value;
    return field._ph && isHidden(field._ph);
  });
  expect(hidden).toEqual([false, true, false]);
});

it('beats at most once a second while the player types, and through ten seconds of thought', () => {
  const box = Object.assign(el('textarea'), { value: 'hm' });
  const beat = vi.fn();
  const watch = typingWatch(box, beat);
  for (let key = 0; key < 10; key++) {
    box.dispatchEvent(new Event('input'));
    vi.advanceTimersByTime(200);
  }
  // Ten keys 200 ms apart fill 2000 ms, which at one beat a second has room for beats at 0, 1000
  // and 2000 ms.
  expect(beat).toHaveBeenCalledTimes(3);
  vi.advanceTimersByTime(60_000);
  // A minute of silence adds just four beats, so they end although the box still holds text.
  expect(beat).toHaveBeenCalledTimes(7);
  watch.stop();
});
