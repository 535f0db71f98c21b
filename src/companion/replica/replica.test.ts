/*
 * Runs the phone app against a simulated game and checks what the phone holds of it: the copy in
 * storage, the texts and settings that wait, and the banners. The usual course is to start the
 * app, let the game push a snapshot or open and close, let time go by with pass, and compare the
 * screen, the door or the storage. What a restarted phone knows with the game closed comes from
 * storage, so a test must go on with the door of the new phone. The lengths of the waits matter,
 * since writes and banners come with delays.
 */
import { expect, it, vi } from 'vitest';
import {
  chatOf,
  FELIX,
  failWith,
  JUN,
  LIO,
  MINA,
  pass,
  read,
  SORA,
  shown,
  startCompanion,
  tap,
} from '../../../tests/support/node';
import { STATUS_BASE } from '../../ai/providers/hosts';
import type { Message } from '../../core/records/conversation';
import { linkLine } from '../banners/link-words';

const banner = (): string => read('#status-text').join();
/**
 * Parsed anew at every call, so it shows what has been written by then and not what the app merely
 * holds in memory.
 */
const cached = () => JSON.parse(localStorage.getItem('hc_snapshot') ?? '{}');

it('rebuilds and writes nothing for a snapshot in which only the time moved', async () => {
  const { game, door } = await startCompanion();
  await tap('.hub2-tile[data-app="list"]');
  const told = vi.spyOn(door.session, 'apply');
  const clock = { ...game.state.session.clock, hour: 14 };
  game.session({ clock });
  await pass(50);
  // Only the hour moved, so the screens are told the clock alone, marked quiet, and the stored
  // copy still says 13.
  expect([told.mock.calls, cached().session.clock.hour]).toEqual([[[{ clock, quiet: true }]], 13]);
  // Weather sits in the same clock object but counts as more than time: now the whole session is
  // told, and hour 14 reaches the storage with it.
  game.session({ clock: { ...clock, weather: 'Rain' } });
  await pass(50);
  expect([told.mock.lastCall?.[0]?.ownerId, cached().session.clock.hour]).toEqual([MINA, 14]);
});

it('writes a long copy once for a run of snapshots, and before the app goes', async () => {
  const { game } = await startCompanion();
  const placeAfter = async (place: string, ms: number) => {
    game.session({ place }, { looks: { [MINA]: { lasting: 'x'.repeat(300_000) } } });
    return pass(ms).then(() => cached().session.place);
  };
  // The calls run one after the other. 'a' is written at once, 'b' is still held back a second
  // later, and 'c' is stored about 2.1 seconds after 'a', so 'b' is skipped.
  expect([await placeAfter('a', 50), await placeAfter('b', 1000), await placeAfter('c', 1100)]).toEqual([
    'a',
    'a',
    'c',
  ]);
  await placeAfter('d', 50);
  // 'd' comes too soon after the last write to be stored by itself. The next line reads without
  // waiting, so the handler has to write synchronously.
  dispatchEvent(new Event('pagehide'));
  expect(cached().session.place).toBe('d');
});

/** Until the next start the app may store so many characters in all, as on a phone. */
function limitStorage(most: number): void {
  // These go on the prototype, so that Object.values below sees the stored entries and not the
  // functions.
  const methods = {
    getItem(this: Record<string, string>, key: string) {
      return this[key] ?? null;
    },
    setItem(this: Record<string, string>, key: string, value: string) {
      // Counts the values without their keys, with the new value in place of the old one. It
      // throws before assigning, so a refused write leaves the earlier value standing.
      if (Object.values({ ...this, [key]: value }).join('').length > most) throw new Error('full');
      this[key] = value;
    },
  };
  // What is stored already comes along, even if it exceeds the limit; only a later write is
  // refused.
  vi.stubGlobal('localStorage', Object.assign(Object.create(methods), localStorage));
}

it('stores what was written, and the newest texts, before any picture', async () => {
  const words = 'x'.repeat(1000);
  const pictures = Object.fromEntries([...Array(300).keys()].map((id) => [`z${id}`, words]));
  let phone = await startCompanion({ stored: { hc_portraits: JSON.stringify(pictures) } });
  const { game } = phone;
  const tellTalk = (length: number) => {
    const history = [...Array(length).keys()].map((n) => ({
      id: `${n}`,
      role: 'user' as const,
      content: words,
    }));
    game.push({ talk: { ...game.state.talk, history } });
    return pass(3000);
  };
  limitStorage(350_000);
  // 300 pictures of 1000 characters and 90 messages of 1000 make 390,000, more than the 350,000
  // allowed, so some pictures have to go.
  await tellTalk(90);
  game.setOpen(false);
  for (let n = 0; n < 20; n++) phone.door.threads.send(SORA, `${n} ${words}`);
  await pass(3000);
  // Dropping a picture from storage does not take it from the running app; z0 is missing only
  // after the restart below.
  expect(phone.door.pictures.sources('z0')).toEqual([words]);

  phone = await phone.restart();
  // The 20 texts sent with the game closed follow the one that was in the chat, which makes 21.
  expect([phone.door.threads.get(SORA)?.msgs.length, cached().talk.history.length]).toEqual([21, 90]);
  expect(['z0', 'z299'].map((id) => phone.door.pictures.sources(id))).toEqual([[], [words]]);

  game.setOpen(true);
  // Talk alone is now too long for the storage: of 400 messages the newest 50 stay, and with
  // 40,000 characters the newest 5. The last id, length - 1, proves that the old end was cut.
  for (const [most, length, kept] of [
    [350_000, 400, 50],
    [40_000, 401, 5],
  ] as const) {
    limitStorage(most);
    await tellTalk(length);
    expect([cached().talk.history.length, cached().talk.history.at(-1).id]).toEqual([kept, `${length - 1}`]);
  }
});

it('leaves room for what is written with the game closed when the newest texts are very long', async () => {
  let phone = await startCompanion();
  const { game, door } = phone;
  limitStorage(5_200_000);
  const long = (n: number): Message => ({ id: `${n}`, from: SORA, k: 'text', t: 'x'.repeat(103_000) });
  // 50 texts of 103,000 characters are 5,150,000, which would fit the limit but leave no room for
  // the 50,000 written below.
  game.push({ threads: chatOf(SORA, ...[...Array(50).keys()].map(long)) });
  await pass(3000);
  game.setOpen(false);
  await pass(100);
  door.threads.send(SORA, 'y'.repeat(50_000));
  await pass(100);
  phone = await phone.restart();
  // The first letter tells the texts apart: the newest 20 of the game's, then the phone's own.
  expect(phone.door.threads.get(SORA)?.msgs.map(({ t }) => t?.[0])).toEqual([...'x'.repeat(20), 'y']);
});

it('asks for the whole state until it is told, sends what waited, and keeps nothing that an older game leaves out', async () => {
  const { game, door, globals } = await startCompanion({
    before: ({ state }) =>
      Object.assign(state, { aiReady: false, calls: [{ id: 'c1', secs: 60, lines: [] }] }),
  });
  game.setOpen(false);
  await pass(100);
  door.cfg.update({ replyLang: 'Spanish' });
  await pass(100);
  // Stands for an older game, whose snapshots lack these parts. The phone still holds false and
  // one call from the first start.
  Object.assign(game.state, { aiReady: undefined, calls: undefined });
  // The answers in use before are handed back, so that hello can work again later.
  const usual = game.answer({ hello: failWith('busy') });
  game.setOpen(true);
  await pass(1000);
  game.push({ aiReady: undefined });
  await pass(100);
  // A pushed snapshot does not replace the answer to hello: until that comes, the old value stands
  // and the setting stays on the phone.
  expect([door.setUp.aiReady(), game.sent('cfg.update')]).toEqual([false, []]);

  game.answer(usual);
  await pass(5000);
  // After the hello the absent parts take their defaults, true and no calls, instead of the values
  // held from before.
  expect([door.setUp.aiReady(), globals.HalcyraRemoteHost.state().calls]).toEqual([true, []]);
  expect(game.sent('cfg.update')).toHaveLength(1);
});

it('goes on with the last save while the game is at its main menu, also at the next start', async () => {
  let phone = await startCompanion();
  const { game } = phone;
  const { session, threads } = game.state;
  game.session({ incoming: { id: 'c1', from: SORA, name: 'Sora', at: Date.now(), ms: 30_000 } });
  await pass(100);
  // No owner and an empty saveId are the main menu. The ring must end, but Mina's chats must not
  // be wiped by the empty threads.
  game.push({ session: { ownerId: null, saveId: '', contacts: [] }, threads: {} });
  await pass(100);
  expect(phone.globals.HalcyraRemoteHost.state().session.incoming).toBeNull();
  game.setOpen(false);
  phone = await phone.restart();
  phone.door.threads.send(SORA, 'Are you up?');
  await pass(100);
  expect([read('#hub-name'), phone.door.threads.get(SORA)?.msgs.map(({ t }) => t)]).toEqual([
    ['Mina Park'],
    ['Lunch?', 'Are you up?'],
  ]);
  // The same save comes back, so the text written meanwhile still belongs to it and is sent once.
  Object.assign(game.state, { session, threads });
  game.setOpen(true);
  await pass(300);
  expect(game.sent('threads.send').map(({ text }) => text)).toEqual(['Are you up?']);
});

it('keeps a new chat and the open thoughts over snapshots, but not for another Zoi', async () => {
  const { game, door } = await startCompanion();
  const thought = (id: string, open?: boolean) => ({ id, from: SORA, k: 'thought', t: 'hm', open }) as const;
  game.push({ threads: chatOf(SORA, thought('here'), thought('in the game', true)) });
  await pass(50);
  door.threads.showThought(SORA, 'here', true);
  door.threads.open(FELIX);
  // The second call finds the chat there already, so the game hears of it once. The push that
  // follows lacks this chat, and it must survive.
  door.threads.open(FELIX);
  game.push();
  await pass(50);
  // Which thoughts are open is the phone's own matter: the one opened here stays open, and the
  // game's open flag is not taken over.
  expect(door.threads.get(SORA)?.msgs.map(({ open }) => open)).toEqual([true, undefined]);
  expect([door.threads.get(FELIX)?.msgs, game.sent('threads.open').length]).toEqual([[], 1]);
  game.session({ ownerId: JUN }, { threads: {} });
  await pass(50);
  expect(cached().threads).toEqual({});
});

// 5 seconds into a ring of 30 it still rings, after 60 it is over, and a ring without a length
// does not run out.
it.each([
  [5000, 30_000, true],
  [60_000, 30_000, false],
  [60_000, undefined, true],
])('starts from the cached copy, %i ms into a ring of %s, without what has passed', async (ms, of, rings) => {
  const first = await startCompanion();
  const incoming = { id: 'c1', from: SORA, name: 'Sora', at: Date.now(), ms: of as number };
  first.game.session(
    { incoming },
    { talk: { ...first.game.state.talk, typing: true }, status: { limit: 900 } },
  );
  await pass(ms);
  first.game.setOpen(false);
  const { session, talk } = (await first.restart()).globals.HalcyraRemoteHost.state();
  // Typing and the message limit were true only at the time of the copy, so neither comes back
  // with it.
  expect([Boolean(session.incoming), talk.typing, banner()]).toEqual([rings, false, '']);
  expect(read('#hub-name')).toEqual(['Mina Park']);
});

it('works on through damaged frames, a damaged storage and a full one', async () => {
  const junk = [null, 7, 'x', [null, 1], { a: null, b: 1, c: { ids: [MINA, SORA], msgs: [null, { t: 1 }] } }];
  // Keys at even places get JSON that breaks off, those at odd places valid JSON of the wrong
  // shape, so both parsing and checking are tried.
  const keys = ['hc_snapshot', 'hc_outbox', 'hc_unsent', 'hc_cfg_pending', 'hc_game_routes'];
  const { game, door, globals } = await startCompanion({
    stored: Object.fromEntries(keys.map((key, n) => [key, n % 2 ? '[1,{"op":2},null]' : '{"session":'])),
  });
  const failures = vi.spyOn(globals.HalcyraLog, 'error');
  await tap('.hub2-tile[data-app="list"]');
  game.sendRaw('{not json');
  for (const value of junk) {
    const allOf = (record: object) => Object.fromEntries(Object.keys(record).map((key) => [key, value]));
    const inside = Object.entries(game.state).map(([part, record]) => [part, allOf(record)]);
    // Three depths of damage for each value: the whole snapshot, each part of it, and each field
    // inside the parts.
    for (const data of [value, { ...allOf(game.state), status: value }, Object.fromEntries(inside)])
      game.pushRaw({ type: 'snapshot', data });
    game.pushRaw({ type: 'typing', scope: 'dm', writing: value });
    game.pushRaw(value);
  }
  game.pushRaw({ type: 'typing', scope: 'dm', writing: {} });
  game.push();
  await pass(1000);
  expect(failures.mock.calls).toEqual([]);

  // JSON.parse throws on this word, so every write fails and the text has to wait in memory until
  // the game opens.
  vi.stubGlobal('localStorage', { getItem: () => null, setItem: () => JSON.parse('full') });
  game.setOpen(false);
  door.threads.send(SORA, 'still here');
  await pass(100);
  game.setOpen(true);
  await pass(200);
  expect(door.threads.get(SORA)?.msgs[1]).toMatchObject({ t: 'still here', rc: 'delivered' });
});

// The order of causes: pairing hides even 3 waiting texts, maintenance is named only while the
// relay is down, and a closed game comes after both.
it.each([
  [{ pairing: true, relay: true, game: false }, 3, false, 'Not linked to a game yet · Settings > Game link'],
  [
    { pairing: false, relay: false, game: false },
    1,
    true,
    'Phone link down for maintenance · 1 text waiting',
  ],
  [{ pairing: false, relay: true, game: false }, 0, true, 'Game closed · texts will wait'],
  [{ pairing: false, relay: true, game: true }, 0, true, ''],
])('words the link: %o with %i waiting', (status, waiting, maintenance, words) => {
  expect(linkLine(status, waiting, maintenance)).toBe(words);
});

it('says nothing of a short outage, and names maintenance as the cause of a long one', async () => {
  // The service below turns this array into JSON at each request, so changing it in place changes
  // the next answer.
  const comps = [{ id: 'link', state: 'ok' }];
  const { game } = await startCompanion({
    services: { [STATUS_BASE]: (_, answer) => answer.writeHead(200).end(JSON.stringify({ comps })) },
  });
  game.push({ status: { cloud: 'slow' } });
  game.setRelay(false);
  await pass(800);
  // After 800 ms the outage is still kept quiet; 200 ms later it shows, ahead of the slow cloud.
  expect(banner()).toBe('');
  await pass(200);
  expect(banner()).toBe('No connection · texts will wait');
  comps.splice(0, 1, { id: 'link', state: 'maint' }, { id: 'voice', state: 'maint' });
  await pass(4000);
  expect(banner()).toBe('Phone link down for maintenance · texts will wait');
  // With the link back and the slow cloud gone, the voice maintenance is what remains to be told.
  game.setRelay(true);
  game.state.status = {};
  await pass(10_000);
  expect(banner()).toBe('Voice calls are down for maintenance');
});

it('shows the service’s lines by priority, and takes each down in its time', async () => {
  const { game } = await startCompanion();
  const keyBanner = [{ id: 'key', text: 'k'.repeat(250), ms: 95_000 }];
  game.push({ status: { limit: 61, keyBanner, cloud: 'slow' } });
  const seen: string[] = [];
  for (const ms of [50, 30_000, 60_000, 5100]) seen.push(await pass(ms).then(banner));
  const limit = 'Message limit reached · resets in';
  // 61 seconds round up to 2 minutes, and the 31 left after half a minute to 1. At 90 seconds the
  // limit is over and the key's text shows, cut from 250 to 200 characters; past its 95 seconds
  // the slow cloud is left.
  expect(seen).toEqual([`${limit} 2 min`, `${limit} 1 min`, 'k'.repeat(200), 'Nimbla AI is slow right now']);
});

it('covers the screens for a child only once the swap lock has come down', async () => {
  const { game } = await startCompanion();
  game.session({ ownerId: LIO, ownerName: 'Lio Park', tooYoung: true });
  // At 20 ms the swap is still under way, so the cover must not show yet.
  await pass(20);
  expect(shown('#young')).toEqual([]);
  await pass(1000);
  expect(read('#young-name')).toEqual(['Lio']);
});
