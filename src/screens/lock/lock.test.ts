/*
 * Drives the lock through a simulated host: raising it, dragging or tapping it open, loading late,
 * swapping twice and listing what is new. Everything shares one host and one lock module, so each
 * test begins by hiding the lock and forgetting the owner's name. Time advances through pass,
 * whose milliseconds must add up to the lock's own delays.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { GRACE, JUN, MINA, mouse, pass, SORA, startHost } from '../../../tests/support/node';
import type { Conversation } from '../../core/records/conversation';

/**
 * The host has to be running before the app modules are evaluated. That is why they are loaded
 * below with await import, since static imports would run ahead of this line.
 */
const host = await startHost({ state: {}, settings: { tourSeen: true } });
await host.openApp();
const { $, isHidden } = await import('../../core/basics/dom');
const { session, UNNAMED } = await import('../../core/session');
const { route } = await import('../../chrome/screens');
const { hideLock, lockFill, lockPreview, lockStart } = await import('.');

const chat = (other: string, senders: string[], unread = true): Conversation => ({
  ids: [other, MINA],
  names: {},
  portraits: {},
  msgs: senders.map((from) => ({ from, k: 'text', t: 'hi' })),
  unread: { [MINA]: unread },
  last: other === SORA ? 2 : 1,
});

async function raise(): Promise<number> {
  const covered = lockStart();
  // Long enough for the fade or its fallback timer to resolve the promise, and well short of the
  // wait after which the lock fills itself.
  await pass(300);
  return covered;
}

async function drag(upPx: number, heldMs: number, from: Element | null = $('lock')): Promise<void> {
  mouse(from, 'mousedown', 700);
  mouse(document, 'mousemove', 700 - upPx);
  await pass(heldMs);
  mouse(document, 'mouseup');
  // Leaves time for the slide to finish, because the lock is hidden at its end.
  await pass(500);
}

beforeAll(() => {
  // Gives the lock a height of 760, so a drag of 152 is exactly a fifth of it and one of 250 about
  // a third.
  vi.spyOn($('lock'), 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 352, 760));
});

beforeEach(() => {
  hideLock();
  host.sandbox.silence('entity.get_character_info', { times: 'always' });
  Object.assign(session, { ownerName: UNNAMED });
});

// Distance and speed both count: 152 px in 400 ms is 0.38 px per ms and falls back, while the same
// way in 200 ms is 0.76 and opens.
it.each([
  ['a slow fifth of the way', 152, 400, false],
  ['the same as a flick', 152, 200, true],
  ['a slow third', 250, 400, true],
  ['a quick twitch', 20, 50, false],
  ['a press that ends lower', -40, 400, true],
])('after %s (%i px in %i ms) it is open: %s', async (_, upPx, heldMs, opens) => {
  lockFill(await raise());
  await drag(upPx, heldMs);
  expect(isHidden($('lock'))).toBe(opens);
  expect($('lock').style.transform).toBe(opens ? '' : 'translateY(0.00%)');
});

it('stays shut while the phone loads, but not for ever', async () => {
  lockPreview(await raise());
  await drag(0, 0);
  expect([isHidden($('lock')), $('lock-name').textContent]).toEqual([false, 'Your Zoi']);
  session.ownerName = 'Mina Park';
  // 300 ms in raise, 500 in drag and these 1700 make 2500, the moment the wait timer fills the
  // lock and writes the name again.
  await pass(1700);
  expect([$('lock-name').textContent, $('lock-notes').textContent]).toEqual(['Mina Park', 'No new messages']);
});

it('names the event of a day that the game tells of only once it is up', async () => {
  lockFill(await raise());
  expect($('lock-notes').textContent).toBe('No new messages');
  host.answer({ 'environment.get_state': { hour: 0, day_of_week: 'Friday', calendar_event: 'Halloween' } });
  await pass(2500);
  expect($('lock-notes').textContent).toBe('FRIHalloweenToday');
});

it('starts over for a second swap, on another wallpaper, and ignores the first', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0.99);
  const first = await raise();
  const wallpaper = $('lock').style.backgroundImage;
  lockFill(first);
  await lockStart();
  // The first token is stale by now, so this must leave the notes empty and the face transparent.
  lockFill(first);
  expect([$('lock-notes').textContent, $('lock-info').style.opacity]).toEqual(['', '0']);
  await pass(500);
  expect($('lock').style.backgroundImage).not.toBe(wallpaper);
});

it('lets a swap go on when the panel closes during the fade', async () => {
  const covered = lockStart();
  hideLock();
  await pass(3000);
  // Hiding halted the fade, so the fallback timer resolves the promise. Hiding also moved the
  // token on, so this fill does nothing.
  lockFill(await covered);
  expect(isHidden($('lock'))).toBe(true);
});

it('counts the unread texts and opens the newest unread chat', async () => {
  // Two texts from SORA follow MINA's last one. JUN's chat has none after hers but is unread, so
  // it counts as one, which makes 3.
  const chats = [chat(GRACE, [GRACE], false), chat(SORA, [SORA, MINA, SORA, SORA]), chat(JUN, [JUN, MINA])];
  host.sandbox.restore({
    convos: Object.fromEntries(chats.map((one) => [[...one.ids].sort().join('_'), one])),
  });
  lockFill(await raise());
  const badge = $('lock-notes').querySelector('.badge');
  expect(badge?.textContent).toBe('3');
  await drag(0, 0, badge);
  expect(route).toMatchObject({ screen: 'thread', openId: SORA });
});
