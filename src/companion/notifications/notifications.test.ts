/*
 * Tests how new texts are found and told: the first tables hand `scan` and `targetOf` made-up
 * data, and the later tests run the phone app with a mocked notification plugin. There `arrives`
 * pushes a snapshot, and the checks read the banner, the open screen and the plugin's calls.
 * Starting the app already gives the watcher its first look, so texts pushed after `start` can
 * count as news. A `restart` keeps the same mocks, so their calls add up unless cleared.
 */
import { expect, it, vi } from 'vitest';
import {
  chatOf,
  JUN,
  MINA,
  pass,
  read,
  SORA,
  screen,
  startCompanion,
  tap,
} from '../../../tests/support/node';
import type { Message } from '../../core/records/conversation';
import { emptyReplica } from '../replica/record';
import { scan, targetOf } from './scan';

const text = (id: string, from: string, t = id): Message => ({ id, from, k: 'text', t });

/**
 * Marks the chats as unread for Mina, who owns the session in these tests; `scan` finds nothing in
 * a chat without that mark.
 */
function unreadChat(other: string, ...msgs: Message[]) {
  const chats = chatOf(other, ...msgs);
  for (const chat of Object.values(chats))
    Object.assign(chat, { unread: { [MINA]: true }, names: { [SORA]: 'Sora Kim', [JUN]: 'Jun Park' } });
  return chats;
}

async function start() {
  // Each method is mocked because a lookup gives null for a plugin that lacks the method asked
  // for, and the call would then be skipped.
  const plugin = {
    notify: vi.fn(),
    clear: vi.fn(),
    permission: vi.fn(),
    addListener: vi.fn(),
    launch: vi.fn(),
    clearAll: vi.fn(),
  };
  const app = await startCompanion({ plugins: { NimblaNotify: plugin } });
  const arrives = (...push: Parameters<typeof app.game.push>) => {
    app.game.push(...push);
    return pass(300);
  };
  return { ...app, plugin, arrives };
}

// The only known id is 'old'. In the last row 'older' is not known either, but it stands before
// 'old' in the chat and so is no news.
it.each([
  ['the newest of several', unreadChat(SORA, text('a', SORA), text('b', SORA)), ['b']],
  [
    'one for each chat',
    { ...unreadChat(SORA, text('a', SORA)), ...unreadChat(JUN, text('b', JUN)) },
    ['a', 'b'],
  ],
  ['none that was read in the game', chatOf(SORA, text('a', SORA)), []],
  ['no own text and no thought', unreadChat(SORA, text('a', MINA), { ...text('b', SORA), k: 'thought' }), []],
  [
    'none that is known, and none above it, which the kept copy may lack',
    unreadChat(SORA, text('older', SORA), text('old', SORA)),
    [],
  ],
])('finds %s', (_, threads, ids) => {
  const { found } = scan({ ...emptyReplica(), session: { ownerId: MINA }, threads }, new Set(['old']));
  expect(found.map(({ msg }) => msg)).toEqual(ids);
});

it.each([
  [{ contacts: [{ entity_id: Number(SORA), first_name: 'Sora', last_name: 'Kim' }] }, 'Sora'],
  [{}, 'Your Zoi'],
])('names the sender in a chat that was never opened in the game: %j', (people, name) => {
  const threads = unreadChat(SORA, text('a', SORA));
  // Without names in the chat, the sender's first name must come from the contacts, whose id is a
  // number while the chat's is a string. With no contact either, a general name stands in.
  for (const chat of Object.values(threads)) chat.names = {};
  const { found } = scan({ ...emptyReplica(), session: { ownerId: MINA, ...people }, threads }, new Set());
  expect(found).toMatchObject([{ name }]);
});

// A malformed id, Zoi or message is dropped and the app alone remains, while an unknown app or a
// tap without a key gives null.
it.each([
  [
    { key: 'k', app: 'dms', other: '12', zoi: '7', msg: 'm-1' },
    { app: 'dms', id: '12', zoi: '7', msg: 'm-1' },
  ],
  [{ key: 'k', app: 'dms', other: '1x', zoi: '', msg: '"] *' }, { app: 'dms' }],
  [{ key: 'k', app: 'backup' }, null],
  [{ app: 'talk' }, null],
])('trusts of the tap %j only %j', (tapped, target) => {
  expect(targetOf(tapped)).toEqual(target);
});

it('shows a banner that opens the chat, and none for the chat on screen', async () => {
  const { arrives, plugin } = await start();
  await arrives({ threads: unreadChat(SORA, text('a', SORA, 'Hello?')) });
  expect(read('#bn-title, #bn-text')).toEqual(['Sora', 'Hello?']);
  await tap('#banner');
  expect(screen()).toBe('thread');
  // Sora's thread is now on screen, so her next text gets no banner, while Jun's still does.
  await arrives({ threads: unreadChat(SORA, text('b', SORA)) });
  expect(read('#bn-title')).toEqual([]);
  await arrives({ threads: unreadChat(JUN, text('c', JUN)) });
  expect([read('#bn-title'), plugin.notify.mock.calls]).toEqual([['Jun'], []]);
});

it('notifies in the background, but not of what another Zoi or another save already had', async () => {
  const { game, globals, arrives, plugin } = await start();
  globals.HalcyraNotifyRemote.setForeground(false);
  // The start in front has already cleared the notifications once, which must not count among the
  // three calls expected below.
  plugin.clearAll.mockClear();
  // The preview trims the text and folds its blanks, then cuts it at 60 characters: "so " takes 3,
  // which leaves 57 of the 200 letters before the ellipsis.
  const history = [{ id: 't1', role: 'assistant' as const, content: ` so\n\n${'o'.repeat(200)}` }];
  await arrives({
    talk: { ...game.state.talk, unread: true, history },
    threads: unreadChat(JUN, text('m1', JUN)),
  });
  expect(plugin.notify.mock.calls.flat()).toEqual([
    {
      key: `talk:${MINA}`,
      title: 'Nimbla',
      text: `Mina: so ${'o'.repeat(57)}…`,
      app: 'talk',
      other: '',
      zoi: MINA,
      msg: 't1',
      unread: 2,
    },
  ]);
  game.state.talk.history = [{ id: 't2', role: 'assistant', content: 'Hi' }];
  // To Jun, back to Mina, then to save S2: each change makes `seen` clear all notifications and
  // take the ids at hand as known, without announcing them.
  for (const ownerId of [JUN, MINA]) await arrives({ session: { ...game.state.session, ownerId } });
  await arrives({
    session: { ...game.state.session, saveId: 'S2' },
    threads: unreadChat(SORA, text('weeks old', SORA)),
  });
  expect(plugin.notify).toHaveBeenCalledOnce();
  expect(plugin.clearAll).toHaveBeenCalledTimes(3);
});

it('takes a notification down once its text was read in the game, and announces none twice after a look into an older copy', async () => {
  const { globals, arrives, plugin } = await start();
  globals.HalcyraNotifyRemote.setForeground(false);
  const newest = { ...unreadChat(SORA, text('a', SORA)), ...unreadChat(JUN, text('b', JUN)) };
  // The empty copy has no unread keys, so both notifications are taken down. The ids stay known,
  // so the third snapshot announces nothing.
  for (const threads of [newest, {}, newest]) await arrives({ threads });
  expect(plugin.notify).toHaveBeenCalledTimes(2);
  expect(plugin.clear.mock.calls.map(([{ key }]) => key)).toEqual(
    Object.keys(newest).map((key) => `dm:${key}`),
  );
});

it.each(['dms', 'talk'] as const)('leaves an open chat of "%s" unread in the background', async (app) => {
  const { game, globals, arrives, plugin } = await start();
  const hidden = vi.spyOn(document, 'hidden', 'get');
  // `watch.foreground` stays true here, so this also shows that a hidden page is enough to choose
  // a notification over the banner.
  const show = (on: boolean) => {
    hidden.mockReturnValue(!on);
    document.dispatchEvent(new Event('visibilitychange'));
    return pass(300);
  };
  globals.HalcyraPhone.openFrom({ app, id: SORA });
  await show(false);
  const history = [{ id: 't1', role: 'assistant' as const, content: 'Hi' }];
  const talk = { ...game.state.talk, unread: true, history };
  await arrives({ talk, threads: unreadChat(SORA, text('a', SORA)) });
  await arrives();
  // One is for the talk and one for Sora's chat: the chat left open is announced too, because a
  // hidden page is checked before what is on screen.
  expect(plugin.notify).toHaveBeenCalledTimes(2);
  expect([plugin.clear.mock.calls, game.ops(/markRead|seen/)]).toEqual([[], []]);
  await show(true);
  expect(game.ops(/markRead|seen/)).toContain(app === 'dms' ? 'threads.markRead' : 'talk.seen');
});

it('opens nobody’s chat from a notification of the last save, which started the app', async () => {
  const { plugin, restart } = await start();
  plugin.launch.mockResolvedValue({ key: 'dm', app: 'dms', other: SORA, zoi: MINA, msg: 'm1' });
  // The app starts with what it kept of the old save and hears of S2 before it asks for the launch
  // tap at 1.5 seconds, so `current()` is false by then.
  await restart({ before: ({ state }) => Object.assign(state.session, { saveId: 'S2' }) });
  await pass(2500);
  expect(screen()).toBe('hub');
});

it('opens a tapped chat once, also when the phone tells twice of the tap that started the app', async () => {
  const { plugin, restart } = await start();
  const tapped = { key: 'dm', app: 'dms', other: SORA, zoi: MINA, msg: 'm1' };
  plugin.launch.mockResolvedValue(tapped);
  const { globals } = await restart();
  // The last call holds the restarted app's listener; the mock also recorded the one from the
  // first start.
  plugin.addListener.mock.lastCall?.[1](tapped);
  await pass(500);
  expect(screen()).toBe('thread');
  globals.HalcyraPhone.open('hub');
  // This passes the 1.5 seconds after which `launch` gives the same tap again. As `followed` is
  // set, the player stays on the hub.
  await pass(2500);
  expect(screen()).toBe('hub');
});

it('opens the chat whose notification started the app, takes the others down, and asks for leave only once', async () => {
  const { arrives, plugin, restart } = await start();
  await arrives();
  plugin.launch.mockResolvedValue({ key: 'dm', app: 'dms', other: SORA, zoi: MINA, msg: 'm1' });
  plugin.clearAll.mockClear();
  const { game } = await restart();
  // Leave is asked for only after a look that follows the first, so this push gives the restarted
  // app its chance to ask again.
  game.push();
  await pass(2500);
  expect([screen(), plugin.permission.mock.calls.length]).toEqual(['thread', 1]);
  expect(plugin.clearAll).toHaveBeenCalled();
});
