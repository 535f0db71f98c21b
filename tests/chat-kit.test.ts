/*
 * Drives the message list of an open chat in the running game and measures it in pixels: where it
 * stands as texts arrive, where a quote leads, how a bubble's menu fits, what is redrawn and how
 * odd text is shown. `chatOf` opens a chat with given messages, and `addTexts` changes it while it
 * is open. Positions are read through `fromBottom` and `topOf`, either polled or after `atRest`,
 * since the list may still be moving.
 */
import { expect, it } from 'vitest';
import type { Message } from '../src/core/records/conversation';
import type { RunningGame } from './support/game';
import { addTexts, atRest, ME, manyTexts, OTHER, openChatOf } from './support/long-chat';
import { gameForTest } from './support/vitest';

const text = (id: string, t: string, from = OTHER): Message => ({ id, from, k: 'text', t });
const row = (id: string) => `#msgs [data-id="${id}"]`;
const soon = <T>(read: () => Promise<T>) => expect.poll(read, { interval: 30 });

async function chatOf(msgs: Message[]): Promise<RunningGame> {
  const game = await gameForTest({ state: {} });
  await openChatOf(game, msgs);
  return game;
}

/**
 * 0 means the newest text is fully in view. Rounded because scroll positions can be fractions of a
 * pixel.
 */
const fromBottom = (game: RunningGame) =>
  game.app
    .locator('#msgs')
    .evaluate((box) => Math.round(box.scrollHeight - box.scrollTop - box.clientHeight));

/** How far under the chat's top edge an element stands. */
const topOf = (game: RunningGame, selector: string) =>
  game.app.locator(selector).evaluate((element) => {
    const chatTop = element.closest('#msgs')?.getBoundingClientRect().top ?? 0;
    return Math.round(element.getBoundingClientRect().top - chatTop);
  });

/** Scrolls as the player does, until that row stands `top` px under the chat's top edge. */
async function scrollTo(game: RunningGame, id: string, top: number): Promise<void> {
  await game.app.locator(row(id)).evaluate((element: HTMLElement, gap) => {
    // scrollTo alone fires a scroll event like any move the chat makes itself. The wheel event
    // marks this one as the player's.
    element.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
    // A row at an offset of 5000 with a gap of 100 gives a scroll position of 4900. The browser
    // clamps the position, so rows near either end may not reach the asked spot.
    element.parentElement?.scrollTo(0, element.offsetTop - gap);
  }, top);
  await atRest(game);
}

it('stays with the newest text, and keeps its place once the player has scrolled up', async () => {
  const game = await chatOf(manyTexts(300));
  await addTexts(game, [text('a', 'one more')]);
  await soon(() => fromBottom(game)).toBe(0);

  await game.app.click(`${row('a')} .bubble`);
  await game.app.click('.menu-item >> text=Reply');
  await atRest(game);
  // Three lines make the input taller and leave the list less room, and the newest text must stay
  // in view even so.
  await game.app.fill('#msg-input', 'three\nlines\ntall');
  await soon(() => fromBottom(game)).toBe(0);

  await scrollTo(game, 't150', 100);
  // Fifty rows come in above the one being read, so the scroll position has to grow by their
  // height for t150 to stay at 100 px.
  await addTexts(game, manyTexts(50, 'older'), 'unshift');
  await atRest(game);
  expect(await topOf(game, row('t150'))).toBe(100);
  expect(await game.app.isVisible('#scr-thread .jump-btn')).toBe(true);

  // Of these 22 texts only the first two are from the other side, and the button counts just
  // those. A tap on it leads to the first of them, b, and not to the end.
  await addTexts(game, [
    text('b', 'hello?'),
    text('c', 'you there?'),
    ...manyTexts(20, 'mine').map((m) => ({ ...m, from: ME })),
  ]);
  await atRest(game);
  expect(await topOf(game, row('t150'))).toBe(100);
  await game.app.getByText('2 new messages').click();
  await soon(() => topOf(game, row('b'))).toBe(16);
});

it('glides to a quoted text and flashes it', async () => {
  const game = await chatOf([...manyTexts(300), { ...text('reply', 'about that'), replyTo: 't40' }]);
  // The flash is short, so the watch for it begins before the tap.
  await Promise.all([
    game.app.waitForFunction((flashing) => document.querySelector(flashing), `${row('t40')}.flash`),
    game.app.click(`${row('reply')} .quote`),
  ]);
  expect(await topOf(game, row('t40'))).toBe(40);
  // The quote lies inside a bubble, and a tap on it must not open the bubble's menu as well.
  expect(await game.app.locator('.msg-menu').count()).toBe(0);
});

it('shows the whole menu of a bubble at any edge, and slides back afterwards', async () => {
  const tall = text('tall', 'line\n'.repeat(26));
  const game = await chatOf([
    text('first', 'hi'),
    ...manyTexts(40),
    tall,
    ...manyTexts(40, 'u'),
    text('last', 'k', ME),
  ]);
  // Gives the class names of the menu's parts that reach over the edge of its layer, so a failure
  // says which. Positions count only after the animations have finished.
  const cutOff = () =>
    game.app.locator('.msg-menu').evaluate(async (layer) => {
      await Promise.all(layer.getAnimations({ subtree: true }).map(({ finished }) => finished));
      const panel = layer.getBoundingClientRect();
      const outside = [...layer.children].filter((part) => {
        const { left, top, right, bottom } = part.getBoundingClientRect();
        return left < panel.left || top < panel.top || right > panel.right || bottom > panel.bottom;
      });
      return outside.map((part) => part.className);
    });

  // Pixels under the chat's top edge: -10 starts a row above the edge, and 560 and 600 put one low
  // in the chat.
  const spots = { first: 0, t20: -10, t22: 560, tall: 10, last: 600 };
  for (const [id, top] of Object.entries(spots)) {
    await scrollTo(game, id, top);
    // An ordinary click would first scroll the bubble into view and so spoil the spot that was
    // just set up.
    await game.app.dispatchEvent(`${row(id)} .bubble`, 'click');
    expect(await cutOff(), id).toEqual([]);
    await game.app.click('.msg-menu', { position: { x: 176, y: 4 } });
    await game.app.waitForSelector('.msg-menu', { state: 'detached' });
  }
  const spacers = () => game.app.locator('.menu-spacer').count();
  // A spacer is room added for a menu. Once the menus are gone it must go too, or the chat would
  // keep an empty stretch.
  await soon(spacers).toBe(0);
  expect(await fromBottom(game)).toBe(0);

  // A turn of the wheel calls a menu off that is still on its way.
  await game.app.locator(`${row('last')} .bubble`).evaluate((bubble: HTMLElement) => {
    // Both events fire in one go, so the wheel turns before the menu has had a frame to open in.
    bubble.click();
    bubble.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
  });
  await atRest(game);
  expect(await spacers()).toBe(0);
});

it('redraws only what changed, and ends up like a drawing from scratch', async () => {
  const game = await chatOf(manyTexts(8));
  // Holds the very node. A redraw of the row would put another in its place, and isConnected would
  // then be false.
  const untouched = await game.app.locator(row('t0')).elementHandle();
  await game.app.click(`${row('t6')} .bubble`);
  await game.app.click('.tb[title="Love"]');
  await game.app.waitForSelector(`${row('t6')}.has-rx .rx-badge.me`);
  await addTexts(game, [{ ...text('new', 'hi'), time: '12:31' }]);

  expect(await untouched?.evaluate((element) => element.isConnected)).toBe(true);
  const ids = (selector: string) =>
    game.app.$$eval(selector, (all) =>
      all.map((element) => element.closest('.msg')?.getAttribute('data-id')),
    );
  expect(await ids('#msgs .msg')).toEqual([...manyTexts(8).map(({ id }) => id), 'new']);
  expect(await ids('#msgs .meta')).toEqual(['t5', 'new']);
});

it('shows any text as it was typed', async () => {
  const typed = [
    '<img src=x onerror="throw 1"><b>bold</b> &amp;',
    '\u202Eright to left\u200F and on',
    '👩‍👩‍👧‍👦🏳️‍🌈',
    'w'.repeat(5000),
    '[see](https://example.com/a_b_c?d=e)',
  ];
  const game = await chatOf([
    ...typed.map((t, i) => text(`h${i}`, t)),
    { ...text('quoting', 'what', ME), replyTo: 'h3' },
  ]);
  // Only the other side's bubbles are compared. The player's own text is there for its quote of
  // h3, the 5000 letters without a break.
  expect(await game.app.locator('#msgs .them .bubble').allTextContents()).toEqual(typed);
  // No element inside a bubble means that tags and the link stayed plain characters.
  expect(await game.app.locator('#msgs .them .bubble *').count()).toBe(0);
  // Neither the long word nor its quote may make the list wider than its box.
  expect(await game.app.locator('#msgs').evaluate((box) => box.scrollWidth - box.clientWidth)).toBe(0);
});
