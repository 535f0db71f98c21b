// @vitest-environment happy-dom

import { beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { key, pass, startPanel } from '../../../../tests/support/panel';
import { installChatKit } from '../../../chatkit';
import { show } from '../../../chrome/nav';
import { route } from '../../../chrome/screens';
import { $ } from '../../../core/dom';
import { door } from '../../../core/door';
import { session } from '../../../core/session';
import type { Settings } from '../../../core/settings-record';
import { threads } from '../../../game/door/threads';
import { draftLive } from '../../../game/exchange/draft';
import { claimChat, dropChat, startWalk } from '../../../game/store/chat-state';
import { getConv } from '../../../game/store/records';
import { openThread } from '../open-thread';
import { startReply } from './composer';
import { installThread } from './thread';

const settings: Settings = { tourSeen: true };
const send = vi.fn();
const box = () => $<HTMLTextAreaElement>('msg-input');

function type(words: string): void {
  box().value = words;
  box().dispatchEvent(new Event('input'));
}

beforeAll(() => {
  startPanel(settings);
  installChatKit();
  installThread();
  door.provide('threads', {
    ...threads,
    send,
  });
  Object.assign(session, { ownerId: '1', ownerName: 'Jules Han' });
});

beforeEach(() => {
  Object.assign(settings, { playerName: 'Robin', url: 'http://localhost:1234' });
  send.mockClear();
  dropChat('1_2');
  show('hub');
  openThread('2', true);
});

it('sends the trimmed words on Enter, and a quote only once', () => {
  startReply('m1', 'Mia', 'dinner?');
  for (const words of [' yes ', '  ', 'at 8']) {
    type(words);
    key(box(), 'Enter');
  }
  expect(send.mock.calls).toEqual([
    ['2', 'yes', 'm1'],
    ['2', 'at 8', null],
  ]);
  expect(box().value).toBe('');
});

it("sends on an Enter that the game's view gives only by its code", () => {
  type('hi');
  box().dispatchEvent(new KeyboardEvent('keydown', { keyCode: 13 }));
  expect(send.mock.calls).toEqual([['2', 'hi', null]]);
});

it('shows a chat that is opened over another, without the quote of that one', () => {
  startReply('m1', 'Mia', 'dinner?');
  session.nameCache['3'] = 'Noor Ali';
  openThread('3');
  expect($('th-name').textContent).toBe('Noor Ali');
  type('hi');
  $('btn-send').click();
  expect(send.mock.calls).toEqual([['3', 'hi', null]]);
});

it('keeps the words of a player without a name', () => {
  settings.playerName = ' ';
  type('hi');
  key(box(), 'Enter');
  expect([send.mock.calls, box().value]).toEqual([[], 'hi']);
});

it.each([{ playerName: '' }, { url: '' }])('makes no chat with the settings %j', (missing) => {
  Object.assign(settings, missing);
  openThread('4');
  expect([getConv('4', false), route.openId]).toEqual([null, '2']);
});

it('holds a gathering burst while the player types', () => {
  const hold = vi.fn();
  claimChat('1_2', '1', '2');
  startWalk('1_2', { cancel() {}, hold });
  type(' ');
  expect(hold).not.toHaveBeenCalled();
  type('and');
  expect(hold).toHaveBeenCalled();
});

it("locks while the played Zoi answers, shows their words, and gives the player's back", async () => {
  type('half a thought');
  claimChat('1_2', '2', '1');
  openThread('2', true);
  key(box(), 'Enter');
  expect([box().disabled, $('msg-writing').textContent]).toEqual([true, 'Jules is typing...']);
  draftLive('1_2', 'well');
  expect($('msg-writing').textContent).toBe('well');
  dropChat('1_2');
  await pass(60);
  expect([box().disabled, box().value, send.mock.calls]).toEqual([false, 'half a thought', []]);
});
