/*
 * Runs the companion against a simulated game and follows texts, tapbacks and memory edits through
 * closed games, cut lines, refusals, time-outs and changes of Zoi or save. The tests cause the
 * trouble through `game`, act through `door` or the page, let time go by with `pass`, and then
 * compare what the phone shows with what the game was sent. What waits must outlive the running
 * app, so several tests go through `phone.restart()`; it hands back a new phone, whose `door` has
 * to be used from then on, while the game stays the same.
 */
import { expect, it } from 'vitest';
import {
  failWith,
  farGame,
  fill,
  JUN,
  MINA,
  pass,
  read,
  SORA,
  settled,
  silence,
  slowly,
  startCompanion,
  tap,
  until,
} from '../../../tests/support/node';
import type { RunningCompanion } from '../../../tests/support/node/companion';
import { seededRnd } from '../../chatkit/style/random';
import { setRx } from '../../conversations/texts';

/**
 * Mina's own texts in chat order, each with its state, such as "one queued". Comparing the whole
 * list therefore checks order, loss and doubling at once. A chat that is gone gives an empty list.
 */
const mine = ({ door }: RunningCompanion, other = SORA): string[] =>
  (door.threads.get(other)?.msgs ?? []).filter(({ from }) => from === MINA).map(({ t, rc }) => `${t} ${rc}`);

/**
 * An empty string means that the player is told of nothing that waits.
 */
const banner = (): string => read('#status-text').join();

it('keeps texts through a closed game and a restart, and sends them in order', async () => {
  let phone = await startCompanion();
  const { game } = phone;
  game.setOpen(false);
  for (const words of ['one', 'two']) phone.door.threads.send(SORA, words);
  await pass(1000);
  // The first two texts now have to come from storage, while "three" is made in the new run and
  // has to line up behind them.
  phone = await phone.restart({ runMs: 1000 });
  phone.door.threads.send(SORA, 'three');
  await pass(100);
  expect([mine(phone), banner()]).toEqual([
    ['one queued', 'two queued', 'three queued'],
    'Game closed · 3 texts waiting',
  ]);

  game.setOpen(true);
  await pass(200);
  expect(mine(phone)).toEqual(['one delivered', 'two delivered', 'three delivered']);
  // The context is that of the entry's origin, noted when the text was made, and not whatever is
  // played at the time of sending.
  expect(game.sent('threads.send')[0]).toMatchObject({ context: { saveId: 'S1', ownerId: MINA } });
  // A delivered text has to leave the stored queue as well, or the next start would find it there
  // and take it up again.
  expect([banner(), localStorage.getItem('hc_outbox')]).toEqual(['', '[]']);
});

// A direct delivery that fails turns into a waiting entry by `stay`, which leaves it where it is
// in the queue. As `flush` looks from the front, "one" still goes before the texts that began to
// wait earlier than it did.
it('keeps the order of a text that was still on its way when a later one began to wait', async () => {
  const phone = await startCompanion();
  phone.game.setOpen(false);
  for (const words of ['one', 'two', 'three']) {
    phone.door.threads.send(SORA, words);
    await pass(12);
  }
  await pass(100);
  phone.game.setOpen(true);
  await pass(200);
  expect(mine(phone)).toEqual(['one delivered', 'two delivered', 'three delivered']);
});

it('holds a text for its own Zoi, also over a new pairing, and lets the others pass', async () => {
  let phone = await startCompanion();
  const { game } = phone;
  game.setOpen(false);
  phone.door.threads.send(SORA, 'from Mina');
  // A memory edit needs only the right save, unless it has turned strict. So this one goes while
  // Jun is played, still naming Mina in its context, and the text does not.
  phone.door.memory.setNotes(MINA, SORA, 'owes me lunch');
  await pass(100);
  game.session({ ownerId: JUN }, { threads: {} });
  game.setOpen(true);
  // A new link id stands for the new pairing. `sameZoi` compares save and owner alone, so entries
  // made under the old link still find their Zoi.
  phone = await phone.restart({ stored: { hc_link_id: 'L2' }, runMs: 1000 });
  phone.door.threads.send(SORA, 'from Jun');
  await pass(100);
  expect(game.sent('threads.send').map(({ text }) => text)).toEqual(['from Jun']);
  expect(game.sent('memory.setNotes')).toMatchObject([{ context: { ownerId: MINA } }]);
  // One and not two: the edit has gone, and Jun's text was not held up by one that waits for Mina.
  expect(banner()).toBe('1 text waiting · waiting for their original Zoi and save');

  game.session({ ownerId: MINA });
  await pass(1000);
  expect(mine(phone)).toEqual(['from Mina delivered']);
});

it.each([false, true])(
  'a text that gets no answer goes again by itself (waited before: %s)',
  async (waited) => {
    // The two runs take the two ways out of `send`: with the game open the text is delivered
    // directly, with the game closed it is queued first and goes with a pass of `flush`. Both must
    // treat the silence alike.
    const phone = await startCompanion();
    const { game } = phone;
    const usual = game.answer({ 'threads.send': silence });
    game.setOpen(!waited);
    phone.door.threads.send(SORA, 'hello?');
    await pass(100);
    game.setOpen(true);
    await pass(21_000);
    // A time-out counts as "game away" for a text, so it is queued again and not failed.
    // `failureOfText` also closes the outbox and resumes the link, since the next snapshot has to
    // show first whether the text had arrived.
    expect([mine(phone), banner()]).toEqual([['hello? queued'], '']);
    game.answer(usual);
    // Long enough for a try that still hangs in the silence to run out before the one that gets an
    // answer.
    await pass(21_000);
    game.push();
    await pass(100);
    expect(mine(phone)).toEqual(['hello? delivered']);
  },
);

it.each([false, true])(
  'a text that is refused stays, as failed, until a retry has brought it (waited before: %s)',
  async (waited) => {
    let phone = await startCompanion();
    const { game } = phone;
    const usual = game.answer({ 'threads.send': failWith('no') });
    game.setOpen(!waited);
    phone.door.threads.send(SORA, 'hello?');
    await pass(100);
    game.setOpen(true);
    await pass(100);
    // This snapshot does not hold the refused text. It must neither remove it from the chat nor
    // change its state.
    game.push();
    await pass(100);
    expect(mine(phone)).toEqual(['hello? failed']);

    game.answer(usual);
    // `leave` marks a refused text as failed but does not dequeue it, which is how it can be there
    // again after a restart.
    phone = await phone.restart();
    await tap('.hub2-tile[data-app="list"]');
    await tap('#thread-list .row', 'Sora');
    await tap('.undelivered');
    expect(mine(phone)).toEqual(['hello? delivered']);
    // The first send is the refused one. The tap brings the second, and the retry follows it.
    expect(game.ops(/send|retry/)).toEqual(['threads.send', 'threads.send', 'threads.retry']);
    expect(localStorage.getItem('hc_unsent')).toBeNull();
  },
);

it('shows a text that the game has taken, and sends it again in its place if it was closed before storing it', async () => {
  let phone = await startCompanion();
  const { game } = phone;
  // Answered with null, the game accepts the text but does not store it, so the text stays "sent"
  // and never becomes "delivered" by a snapshot.
  const usual = game.answer({ 'threads.send': null });
  phone.door.threads.send(SORA, 'one');
  await pass(100);
  game.push();
  await pass(100);
  expect(mine(phone)).toEqual(['one sent']);
  // The text is still in the outbox and not failed, so `isOnUnsent` holds the tapback back until
  // the game has stored what it belongs to.
  phone.door.threads.react(SORA, phone.door.threads.get(SORA)?.msgs.at(-1)?.id ?? '', 'love');

  game.setOpen(false);
  phone = await phone.restart();
  phone.door.threads.send(SORA, 'two');
  await pass(100);
  game.answer(usual);
  game.setOpen(true);
  await pass(200);
  expect(mine(phone)).toEqual(['one delivered', 'two delivered']);
  // The first message is left out, as it was in the chat from the start.
  expect(
    game.state.threads[Object.keys(game.state.threads)[0] ?? '']?.msgs.slice(1).map(({ t }) => t),
  ).toEqual(['one', 'two']);
  // "one" goes twice, as the game had lost it. Its tapback is older than "two" and can go once
  // "one" is stored, so it comes before the last send.
  expect(game.ops(/send|react/)).toEqual(['threads.send', 'threads.send', 'threads.react', 'threads.send']);
  expect(localStorage.getItem('hc_unsent')).toBeNull();
});

it('lets a text go that the game had taken when its chat was cleared there', async () => {
  const phone = await startCompanion({ before: (game) => game.answer({ 'threads.send': null }) });
  const { game, door } = phone;
  for (const words of ['one', 'two']) door.threads.send(SORA, words);
  await pass(100);
  game.setOpen(false);
  await pass(100);
  // The last but one message is "one". The chat was cleared up to there, so "one" is let go, while
  // "two" came later and is sent a second time.
  game.state.session.cleared = [door.threads.get(SORA)?.msgs.at(-2)?.id ?? ''];
  game.setOpen(true);
  await pass(200);
  expect([mine(phone), game.sent('threads.send').map(({ text }) => text)]).toEqual([
    ['two sent'],
    ['one', 'two', 'two'],
  ]);
});

it('drops the texts that wait for a Talk that is cleared meanwhile', async () => {
  const { game, door } = await startCompanion();
  await tap('.hub2-tile[data-app="halcyra"]');
  // The game closes before Jun takes over, so the phone still shows Mina and the text gets her as
  // its origin.
  game.setOpen(false);
  game.session({ ownerId: JUN });
  await fill('#chat-input', 'Still there?');
  await tap('#send-btn');
  await pass(100);
  game.setOpen(true);
  await pass(100);
  expect(banner()).toContain('1 text waiting');
  // Mina's Talk is cleared while Jun is played. Her waiting text has to go with it, or her return
  // would send it into the emptied Talk.
  expect(await settled(door.chat.clearTalk(MINA))).toEqual({ ok: true });
  game.session({ ownerId: MINA });
  await pass(200);
  expect([banner(), game.state.talk.history]).toEqual(['', []]);
});

it('keeps a Try again for texts that the game has, while it is closed', async () => {
  const failed = { id: 'f1', from: MINA, k: 'text', t: 'hello?', rc: 'failed' } as const;
  // The failed text is in the game's own state before the phone starts. What waits here is
  // therefore a retry request and not a text of the outbox.
  const phone = await startCompanion({
    before: ({ state }) => Object.values(state.threads)[0]?.msgs.push({ ...failed }),
  });
  phone.game.setOpen(false);
  await pass(100);
  phone.door.threads.open(JUN);
  await pass(100);
  phone.door.threads.retry(SORA);
  await pass(100);
  const { game, door } = await phone.restart();
  // `mine` needs only the door, so the one of the restarted phone is put in. The text shows as
  // sent although the retry is still waiting.
  expect(mine({ ...phone, door })).toEqual(['hello? sent']);
  game.setOpen(true);
  await pass(200);
  expect(game.sent('threads.retry')).toMatchObject([{ other: SORA, context: { ownerId: MINA } }]);
});

it('keeps a text, with its tapback, for the newest copy of the save while an older one is open', async () => {
  const phone = await startCompanion();
  const { game, door } = phone;
  game.setOpen(false);
  door.threads.send(SORA, 'See you at seven');
  await pass(100);
  door.threads.react(SORA, door.threads.get(SORA)?.msgs.at(-1)?.id ?? '', 'love');
  await pass(100);
  const { clock } = game.state.session;
  // Without a day the phone cannot tell yet whether this is the newest copy, so nothing that waits
  // may go.
  game.state.session.clock = { ...clock, dayNum: null };
  game.setOpen(true);
  await pass(200);
  // Day 1 lies more than a day before the minute at which the text was made, so `isAhead` holds
  // for it. A gap of a few hours would not count.
  game.session({ clock: { ...clock, dayNum: 1 } });
  await pass(200);
  door.threads.send(SORA, 'Hi');
  await pass(200);
  // "Hi" was made in the older copy itself. It goes there at once and is not held up by the text
  // that belongs to a later day.
  expect(game.sent('threads.send').map(({ text }) => text)).toEqual(['Hi']);
  game.session({ clock });
  await pass(200);
  expect(game.ops(/send|react/)).toEqual(['threads.send', 'threads.send', 'threads.react']);
});

it('keeps the order of texts while the game does not know its day yet', async () => {
  const { game, door } = await startCompanion();
  const { clock } = game.state.session;
  game.setOpen(false);
  door.threads.send(SORA, 'first');
  await pass(100);
  game.state.session.clock = { ...clock, dayNum: null };
  game.setOpen(true);
  await pass(200);
  // The game is open, but "first" is still held for want of a day. "second" has to queue for the
  // same Zoi, or it would overtake it.
  door.threads.send(SORA, 'second');
  await pass(200);
  game.session({ clock });
  await pass(200);
  expect(game.sent('threads.send').map(({ text }) => text)).toEqual(['first', 'second']);
});

it('waits no longer than a minute for a day that the game never names', async () => {
  const { game, door } = await startCompanion();
  game.setOpen(false);
  door.threads.send(SORA, 'See you at seven');
  await pass(100);
  game.state.session.clock = { ...game.state.session.clock, dayNum: null };
  game.setOpen(true);
  // At a little over 50 seconds the text is still held. The further 10 seconds below bring the
  // wait past 60, and the next snapshot lets it go.
  await pass(50_000);
  game.push();
  await pass(100);
  expect(game.ops(/send/)).toEqual([]);
  await pass(10_000);
  game.push();
  await pass(100);
  expect(game.ops(/send/)).toEqual(['threads.send']);
});

it('counts that minute only while the game is there', async () => {
  const phone = await startCompanion();
  const { game, door } = phone;
  const { clock } = game.state.session;
  game.setOpen(false);
  door.threads.send(SORA, 'See you at seven');
  await pass(100);
  game.session({ clock: { ...clock, dayNum: null }, place: 'Pier' });
  game.setOpen(true);
  await pass(200);
  game.setOpen(false);
  // The clock moves on by more than 70 seconds, but the game is there for only about 1.2 of them:
  // 200 ms before the closing and one second after it. The minute is not used up.
  await phone.restart({ runMs: 70_000 });
  game.setOpen(true);
  await pass(1000);
  expect(game.ops(/send/)).toEqual([]);
});

it('sends no text into an older copy whose own clock waits for the lock screen', async () => {
  const { game, door } = await startCompanion();
  game.setOpen(false);
  door.threads.send(SORA, 'See you at seven');
  await pass(100);
  const { clock } = game.state.session;
  // First the wrong Zoi, then the right one on day 1. The text may go in neither: the first fails
  // on the owner, the second on the day.
  for (const session of [{ ownerId: JUN }, { ownerId: MINA, clock: { ...clock, dayNum: 1 } }]) {
    game.setOpen(false);
    game.session(session);
    game.setOpen(true);
    await pass(3000);
  }
  expect(game.sent('threads.send')).toEqual([]);
});

it('tells texts of the same words apart by their number, since the game may give them ids of its own', async () => {
  const phone = await startCompanion();
  const { game, door } = phone;
  const usual = game.answer({ 'threads.send': failWith('no') });
  door.threads.send(SORA, 'ok');
  await pass(100);
  game.answer({ 'threads.send': null });
  door.threads.send(SORA, 'ok');
  await pass(100);
  game.push();
  await pass(100);
  // The snapshot holds neither text. The refused one stays failed, and the accepted one must not
  // take over its state for having the same words.
  expect(mine(phone)).toEqual(['ok failed', 'ok sent']);
  game.setOpen(false);
  game.answer(usual);
  door.threads.send(SORA, 'ok');
  door.threads.react(SORA, door.threads.get(SORA)?.msgs.at(-1)?.id ?? '', 'love');
  await pass(100);
  game.setOpen(true);
  await pass(300);
  expect(mine(phone)).toEqual(['ok failed', 'ok delivered', 'ok delivered']);
  // In the game's chat, place 0 is the message from the start, 1 the second "ok" and 2 the third.
  // The tapback was made on the third and must name the id it has there.
  expect(game.sent('threads.react')).toMatchObject([
    { id: Object.values(game.state.threads)[0]?.msgs[2]?.id },
  ]);
  game.setOpen(false);
  await pass(100);
  game.setOpen(true);
  await pass(300);
  // One refused, one accepted but not stored, the same one again, and the last. Reopening adds
  // none, for a failed text does not go by itself.
  expect(game.sent('threads.send')).toHaveLength(4);
});

it('sends nothing that waits before the game has said what it holds', async () => {
  const { game, door } = await startCompanion();
  // Changes the game's state without telling the phone, which learns of it by the next push or
  // hello.
  const looks = (words: string) =>
    Object.assign(game.state.memory, { profiles: { [SORA]: { looks: words } } });
  looks('Short hair');
  game.push();
  await pass(100);
  door.threads.send(SORA, 'one');
  await pass(15);
  game.cut();
  game.setOpen(false);
  await pass(100);
  door.memory.saveProfile(SORA, { looks: 'Red hair' });
  await pass(100);
  looks('Long hair');
  // The answer to the hello takes three seconds, and "two" is written after half of that. If the
  // queue opened with the link and not with the snapshot, "one" could go twice.
  game.answer({ hello: () => slowly(3000, { snapshot: game.state }) });
  game.setOpen(true);
  await pass(1500);
  door.threads.send(SORA, 'two');
  await pass(5000);
  // The profile edit was made over "Short hair", and the game says "Long hair" by now. Sending it
  // would overwrite the newer words, so it is dropped.
  expect([game.sent('threads.send').map(({ text }) => text), game.sent('memory.saveProfile')]).toEqual([
    ['one', 'two'],
    [],
  ]);
});

it.each([
  ['the kept copy lacks', 'kept'],
  ['the game has lost', 'game'],
])('sends a text once when %s an older one of the same words', async (_, where) => {
  let phone = await startCompanion();
  const { game } = phone;
  const [chat] = Object.values(game.state.threads);
  const [lunch] = chat?.msgs ?? [];
  phone.door.threads.send(SORA, 'ok');
  await pass(100);
  chat?.msgs.push({ id: 'm2', from: SORA, k: 'text', t: 'Good', ai: true, rc: 'read' });
  game.push();
  await pass(100);
  game.setOpen(false);
  const kept = JSON.parse(localStorage.getItem('hc_snapshot') ?? '');
  // Takes the opening message and the first "ok" out of the kept copy. When the game shows that
  // "ok" again, it must not pass for the one that waits.
  for (const { msgs } of Object.values<{ msgs: object[] }>(kept.threads))
    if (where === 'kept') msgs.splice(0, 2);
  phone = await phone.restart({ stored: { hc_snapshot: JSON.stringify(kept) } });
  phone.door.threads.send(SORA, 'ok');
  await pass(100);
  // Here the game falls back to its first message, so the earlier "ok" and the reply after it are
  // gone.
  if (chat && lunch && where === 'game') chat.msgs = [lunch];
  game.setOpen(true);
  await pass(300);
  game.cut();
  await pass(3000);
  // One send before the closing and one after it. A single one would mean that the old "ok" was
  // taken for the new, a third that the cut made the text go again.
  expect(game.sent('threads.send')).toHaveLength(2);
});

it.each([false, true])('keeps failed texts above what is newer (tried again in vain: %s)', async (again) => {
  const { game, door } = await startCompanion({
    before: (game) => game.answer({ 'threads.send': failWith('no') }),
  });
  for (const words of ['one', 'two']) door.threads.send(SORA, words);
  await pass(100);
  if (again) door.threads.retry(SORA);
  await pass(100);
  const [thread] = Object.values(game.state.threads);
  thread?.msgs.push({ id: 'm2', from: SORA, k: 'text', t: 'Well?', ai: true });
  game.push();
  await pass(100);
  // The game knows nothing of the failed texts, so the phone itself has to keep their place above
  // a message that came later.
  expect(door.threads.get(SORA)?.msgs.map(({ t }) => t)).toEqual(['Lunch?', 'one', 'two', 'Well?']);
});

it('does not bring a failed text back into a chat that was cleared, but only in that save', async () => {
  const phone = await startCompanion({ before: (game) => game.answer({ 'threads.send': failWith('no') }) });
  phone.door.threads.send(SORA, 'oops');
  await pass(100);
  // The other save comes first: neither a retry nor a clearing there may touch the text of S1.
  // Back in S1 it is still failed, and only the clearing there removes it.
  for (const saveId of ['S2', 'S1']) {
    phone.game.session({ saveId });
    await pass(1000);
    if (saveId === 'S2') phone.door.threads.retry(SORA);
    await pass(100);
    expect(phone.game.sent('threads.send')).toHaveLength(1);
    if (saveId === 'S1') expect(mine(phone)).toEqual(['oops failed']);
    phone.door.threads.clear(Object.keys(phone.game.state.threads));
    await pass(100);
  }
  phone.game.push({ threads: {} });
  await pass(100);
  expect(phone.door.threads.get(SORA)).toBeNull();
});

it('brings each text once on a line that takes longer for a snapshot than the game for the next one', async () => {
  const phone = await startCompanion({ game: farGame({ snapshotMs: 3000 }), runMs: 7000 });
  // A push every two seconds on a line that needs three means that snapshots arrive out of date.
  // One from before a text was sent must not count as proof that the text is lost.
  const clock = setInterval(() => phone.game.push(), 2000);
  for (const words of ['one', 'two', 'three']) {
    await pass(30_000);
    phone.door.threads.send(SORA, words);
  }
  await pass(60_000);
  clearInterval(clock);
  expect(phone.game.sent('threads.send').map(({ text }) => text)).toEqual(['one', 'two', 'three']);
  expect(mine(phone)).toEqual(['one delivered', 'two delivered', 'three delivered']);
});

it('breaks off nothing else that is under way when a text gets no answer on a good line', async () => {
  const { game, door } = await startCompanion();
  game.answer({ 'threads.send': silence, 'memory.forget': () => slowly(10_000, { ok: true }) });
  door.threads.send(SORA, 'hello?');
  await pass(16_000);
  // The request starts at 16 seconds and is answered at about 26. A time-out of the text in
  // between resumes the link, which must not cost this request its answer.
  expect(await settled(door.memory.forget(MINA, SORA))).toEqual({ ok: true });
});

it('sends no text again that the game has, while the game comes back by way of its main menu', async () => {
  const { game, door } = await startCompanion({ game: farGame({ snapshotMs: 3000 }), runMs: 7000 });
  // Keeps the objects themselves, so that the same chats can be put back after the main menu.
  const { session, threads } = game.state;
  door.threads.send(SORA, 'hello?');
  await pass(100);
  game.cut();
  // Snapshots from the menu have no save, no owner and no chats. That the text is missing from
  // them says nothing about whether the game has it.
  Object.assign(game.state, { session: { ...session, saveId: '', ownerId: null }, threads: {} });
  const clock = setInterval(() => game.push(), 4000);
  await pass(30_000);
  Object.assign(game.state, { session, threads });
  await pass(30_000);
  clearInterval(clock);
  expect(game.sent('threads.send')).toHaveLength(1);
});

it('also sends a text that waits when the player writes the same words in the game', async () => {
  const phone = await startCompanion();
  phone.game.setOpen(false);
  await pass(100);
  phone.door.threads.send(SORA, 'ok');
  await pass(100);
  const [chat] = Object.values(phone.game.state.threads);
  chat?.msgs.push({ id: 'g1', from: MINA, k: 'text', t: 'ok', rc: 'read' });
  phone.game.setOpen(true);
  await pass(300);
  // The waiting text has never gone off, so the same words in the game cannot be its arrival. Both
  // stay, the game's own first.
  expect(mine(phone)).toEqual(['ok read', 'ok delivered']);
});

it.each([
  ['keeps the ids of texts', { keepsIds: true }],
  ['has ids of its own, and tells of a note late', { toldAfter: 1500 }],
  ['has ids of its own, on a line that takes three seconds for a snapshot', { snapshotMs: 3000, rounds: 40 }],
])(
  'loses, doubles, mixes up and misdelivers nothing, whenever the link, the game or the app is cut: a game that %s',
  async (_, story: { keepsIds?: boolean; snapshotMs?: number; toldAfter?: number; rounds?: number }) => {
    const { snapshotMs = 0, toldAfter = 10, rounds = 120 } = story;
    // The random choices come from a seed, so a failing run can be repeated with the same SEED.
    const random = seededRnd(process.env.SEED ?? 'cuts');
    let phone = await startCompanion({ game: farGame(story), runMs: 100 + 2 * snapshotMs });
    const { game } = phone;
    const [chat] = Object.values(game.state.threads);
    const written: string[] = [];
    /** In the game, where nobody adds a tapback. */
    let writtenThere = 0;
    // The last note written on the phone and the one that the game holds. They must agree at the
    // end, which fails if an old edit is put over a newer one.
    const notes = { phone: '', game: '' };
    const messages = () => phone.door.threads.get(SORA)?.msgs ?? [];
    const stored = () => localStorage.getItem('hc_outbox') ?? '';
    const memory = () => {
      const sora = { nickname: '', opinion: null, notes: notes.game, savedBy: '', mem: null };
      return { ...game.state.memory, people: { [SORA]: sora } };
    };
    game.answer({
      hello: () => ({ snapshot: Object.assign(game.state, { memory: memory() }) }),
      'memory.setNotes'({ value }) {
        notes.game = value;
        // The game has the note at once but tells of it later, after 1.5 seconds in the second
        // story. Snapshots in between may still show the old one.
        setTimeout(() => game.push({ memory: memory() }), toldAfter);
      },
      'threads.react'({ id, kind }) {
        // A tapback with an id that the game does not know is lost without an error. The final
        // check on tapbacks thus also catches one sent too early or under a wrong id.
        const text = chat?.msgs.find((message) => message.id === id);
        if (text) setRx(text, MINA, kind);
        game.push();
      },
      'threads.reroll'() {
        // Takes a reply away from the end of the chat, so the newest message that a text was noted
        // to come after may no longer exist.
        if (chat?.msgs.at(-1)?.from === SORA) chat.msgs.pop();
      },
    });
    let place = 'Cafe';
    const elsewhere = (session: object) => {
      // Each trip elsewhere gives the place one more dot. The round's last loop can so tell the
      // session after the return from one before the trip.
      place += '.';
      game.session(session);
    };
    const cuts = [
      () => game.cut(),
      () => game.setRelay(false),
      () => game.setOpen(false),
      () => elsewhere({ saveId: 'S2' }),
      () => elsewhere({ ownerId: JUN }),
      // To the main menu and back, before the phone has heard of its last texts.
      () => {
        game.cut();
        elsewhere({ saveId: '', ownerId: null });
      },
    ];
    for (let round = 1; round <= rounds; round++) {
      // Written there while one of the phone's is on its way, nobody could tell the two apart.
      if (random() < 0.2 && !stored().includes('"others"')) {
        const id = `g${round}`;
        writtenThere++;
        chat?.msgs.push({ id, from: MINA, k: 'text', t: 'ok', rc: 'read' });
        game.push();
        await until(() => messages().some((message) => message.id === id));
      }
      if (random() < 0.5) {
        chat?.msgs.push({ id: `r${round}`, from: SORA, k: 'text', t: 'Well', ai: true, rc: 'read' });
        game.push();
        await pass(15 + snapshotMs);
        void phone.door.threads.reroll(SORA, '');
      }
      for (const part of 'ab') {
        // About a quarter of the texts say "ok", so that equal words meet often. The others are
        // unique, such as "7a" and "7b", and show any change of order.
        const words = random() < 0.25 ? 'ok' : `${round}${part}`;
        written.push(words);
        notes.phone = `${round}${part}`;
        phone.door.threads.send(SORA, words);
        phone.door.threads.react(SORA, messages().at(-1)?.id ?? '', 'love');
        phone.door.memory.setNotes(MINA, SORA, notes.phone);
        // Up to 15 ms between the steps, so that the cut finds requests at different stages of
        // their way.
        await pass(15 * random());
      }
      // Every twentieth round restarts the app in place of a cut: six times in 120 rounds, twice
      // in 40.
      if (round % 20 === 0) phone = await phone.restart();
      else cuts[Math.floor(cuts.length * random())]?.();
      await pass(30 + 60 * random());
      game.setRelay(true);
      game.setOpen(true);
      game.session({ saveId: 'S1', ownerId: MINA, place });
      // In about three of ten rounds the next trouble may come after only 30 ms, before the phone
      // has caught up with the last.
      await pass(random() < 0.3 ? 30 : 1500 + 8 * snapshotMs);
      while (phone.globals.HalcyraRemoteHost.state().session.place !== place) await pass(500);
    }
    // With three seconds for a snapshot this allows up to 960 seconds, as a long queue needs many
    // of them to empty.
    await until(() => stored() === '[]', 60_000 + 300 * snapshotMs);
    // An empty queue is not the end: a text that was sent twice needs time to show up.
    await pass(12_000 + 10 * snapshotMs);
    const arrived = messages().filter(({ from }) => from === MINA);
    // Texts written in the game have no tapback and fall out here. What is left must match in
    // number, words and order, which also proves that each tapback came to a text of its own
    // words.
    expect(arrived.filter(({ rx }) => rx?.[MINA]).map(({ t }) => t)).toEqual(written);
    // Counts those without a tapback too, so a doubled text cannot hide by lacking one.
    expect(arrived).toHaveLength(written.length + writtenThere);
    expect(notes.game).toBe(notes.phone);
    // The visits to S2 and the main menu must not have drawn a single text there.
    expect(new Set(game.sent('threads.send').map(({ context }) => context.saveId))).toEqual(new Set(['S1']));
  },
);
