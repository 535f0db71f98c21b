/*
 * Runs the app on a test host and plays through Talk as a player would, by taps and keys. Each
 * test enters by inTalk, which opens the app and then the chat's tile.
 */
import { expect, it, vi } from 'vitest';
import { fill, key, pass, read, shown, startHost, tap, until } from '../../../tests/support/node';

async function inTalk(options: Parameters<typeof startHost>[0] = {}) {
  const host = await startHost({ settings: { tourSeen: true }, ...options });
  await host.openApp();
  await tap('.hub2-tile[data-app="halcyra"]');
  return host;
}

it('leaves the chat to a brain that draws it by itself', async () => {
  const redraw = vi.fn();
  const { globals } = await inTalk({ brain: { HalcyraChat: { onShow: undefined, redraw } } });
  // Drawings made while the chat opened do not count.
  redraw.mockClear();
  globals.HalcyraPhone.redraw();
  // This brain does not take up talkView, so isDrawnHere stays false and the app's redraw passes
  // it by.
  expect([shown('#chat-input').length, redraw.mock.calls]).toEqual([1, []]);
});

it('offers to change a text, and to try the newest reply again', async () => {
  const { ai } = await inTalk();
  // Two answers are queued: the first for 'Lunch?', the second for the new try.
  ai.next({ texts: ['Soup'] }, { texts: ['Noodles'] });
  const choose = async (text: string, action: string, words: string) => {
    await tap('#messages-area .bubble', text);
    await tap('.menu-item', action);
    await fill('#cf-input', words);
    await tap('#cf-yes');
  };
  key(await fill('#chat-input', 'Lunch?'), 'Enter');
  await until(() => read('#messages-area .bubble').length === 2);
  await pass(5000);
  await choose('Soup', 'Try again', 'Dinner?');
  await until(() => read('#messages-area .bubble').includes('Noodles'));
  await choose('Dinner?', 'Edit', 'Supper?');
  // The edit changes the player's words in place and keeps the reply below them.
  expect(read('#messages-area .bubble')).toEqual(['Supper?', 'Noodles']);
});
