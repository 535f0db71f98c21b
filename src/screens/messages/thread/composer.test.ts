/*
 * Types into the composer of an open thread and checks what reaches `door.threads.send`, which is
 * a spy here, so nothing is really sent. One host serves the whole file; `beforeEach` therefore
 * resets the settings, the spy, the claimed chat and the open thread. Tests of an exchange under
 * way claim the chat first, and who is named as responder decides whether the composer locks.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { brain, FELIX, JUN, key, MINA, pass, SORA, startHost } from '../../../../tests/support/node';
import { emptyChat } from '../../../conversations/records';

/**
 * Static imports run before this line. The modules loaded below with `await import` come in once
 * the host is up and the app is open.
 */
const host = await startHost({ state: {}, settings: { tourSeen: true } });
await host.openApp();
const { show } = await import('../../../chrome/nav');
const { route } = await import('../../../chrome/screens');
const { $ } = await import('../../../core/basics/dom');
const { door } = await import('../../../core/door');
const { draftLive } = await import('../../../game/exchange/asking/draft');
const { claimChat, dropChat, startWalk } = await import('../../../game/store/chat-state');
const { getConv } = await import('../../../game/store/records');
const { openThread } = await import('../open-thread');
const { startReply } = await import('./composer');

const PAIR = `${MINA}_${SORA}`;
/**
 * The tests change this object in place, so it has to be the one the app reads its settings from.
 */
const settings = brain.HalcyraChat.getCfg();
const send = vi.spyOn(door.threads, 'send').mockImplementation(() => {});
const box = () => $<HTMLTextAreaElement>('msg-input');

/**
 * The message is put into the record first, because the composer asks the thread whether it holds
 * the quoted id.
 */
function answerSora(): void {
  getConv(SORA, true)?.msgs.push({ id: 'm1', from: SORA, k: 'text', t: 'dinner?' });
  startReply('m1', 'Sora', 'dinner?');
}

const claim = (sender: string, responder: string) =>
  claimChat(PAIR, { conv: emptyChat(sender, responder), sender, responder });

/**
 * Setting `value` from code fires no event, so `input` is sent by hand.
 */
function type(words: string): void {
  box().value = words;
  box().dispatchEvent(new Event('input'));
}

beforeEach(() => {
  Object.assign(settings, { playerName: 'Robin', provider: 'own', url: 'http://localhost:1234' });
  send.mockClear();
  dropChat(PAIR);
  show('hub');
  openThread(SORA, true);
});

// The first words take the quote `m1` with them, the blank ones send nothing, and the last go out
// with null.
it('sends the trimmed words on Enter, and a quote only once', () => {
  answerSora();
  for (const words of [' yes ', '  ', 'at 8']) {
    type(words);
    key(box(), 'Enter');
  }
  expect(send.mock.calls).toEqual([
    [SORA, 'yes', 'm1'],
    [SORA, 'at 8', null],
  ]);
  expect(box().value).toBe('');
});

// The event has an empty `key`, so Enter can be told only by `keyCode` 13.
it("sends on an Enter that the game's view gives only by its code", () => {
  type('hi');
  box().dispatchEvent(new KeyboardEvent('keydown', { keyCode: 13 }));
  expect(send.mock.calls).toEqual([[SORA, 'hi', null]]);
});

// The thread screen is already showing when Felix's chat opens, and the name, the quote and the
// receiver must all change with it.
it('shows a chat that is opened over another, without the quote of that one', () => {
  answerSora();
  openThread(FELIX);
  expect($('th-name').textContent).toBe('Felix Brandt');
  type('hi');
  $('btn-send').click();
  expect(send.mock.calls).toEqual([[FELIX, 'hi', null]]);
});

it.each([
  ['on Escape', () => key(box(), 'Escape')],
  ['by its cross', () => document.querySelector<HTMLElement>('#scr-thread .reply-x')?.click()],
])('drops only the quote %s', (_, cancel) => {
  answerSora();
  type('yes');
  cancel();
  expect(document.activeElement).toBe(box());
  key(box(), 'Enter');
  expect(send.mock.calls).toEqual([[SORA, 'yes', null]]);
});

// A name of one space counts as none. Nothing is sent, and the words stay in the box to be sent
// later.
it('keeps the words of a player without a name', () => {
  Object.assign(settings, { playerName: ' ' });
  type('hi');
  key(box(), 'Enter');
  expect([send.mock.calls, box().value]).toEqual([[], 'hi']);
});

// The refusal has to come before a record is made: Jun gets none, and Sora's chat stays the open
// one.
it.each([{ playerName: '' }, { url: '' }])('makes no chat with the settings %j', (missing) => {
  Object.assign(settings, missing);
  openThread(JUN);
  expect([getConv(JUN, false), route.openId]).toEqual([null, SORA]);
});

// Mina is the sender here, so the composer stays open. A lone space does not hold the burst; real
// words do.
it('holds a gathering burst while the player types', () => {
  const hold = vi.fn();
  claim(MINA, SORA);
  startWalk(PAIR, { cancel() {}, hold });
  type(' ');
  expect(hold).not.toHaveBeenCalled();
  type('and');
  expect(hold).toHaveBeenCalled();
});

it("locks while the played Zoi answers, shows their words, and gives the player's back", async () => {
  type('half a thought');
  // Now the played Mina is the responder, which is what locks the box.
  claim(SORA, MINA);
  openThread(SORA, true);
  key(box(), 'Enter');
  expect([box().disabled, $('msg-writing').textContent]).toEqual([true, 'Mina is typing...']);
  draftLive(PAIR, 'well');
  expect($('msg-writing').textContent).toBe('well');
  dropChat(PAIR);
  // Nothing announces the end of the answer to the test; the composer's own timer notices it and
  // unlocks the box.
  await pass(60);
  expect([box().disabled, box().value, send.mock.calls]).toEqual([false, 'half a thought', []]);
});
