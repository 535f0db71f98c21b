/*
 * Each test starts its own host with a paired phone, sends requests over the link as the phone
 * would, and then checks both ends: the game's records under `host`, and what the phone was sent.
 * The answer to a chat text isn't the result of `talk.send`. It turns up later in the game's state
 * and in a pushed snapshot, so tests wait with `until` or let time go by with `pass` before they
 * look.
 */
import { expect, it } from 'vitest';
import type { BondStart } from '../../../src/core/brain/bond';
import { CAST, MINA, pass, startHost, until } from '../../../tests/support/node';

const MOTHER = String(CAST.mother);
/** Without typos and the like. */
const PLAIN_TYPING = { HalcyraVoice: undefined };

/**
 * The save id comes from a first `hello`, so `context` fits the running game. `hello` stays a
 * function because each call has to ask for a fresh snapshot.
 */
async function paired(options?: Parameters<typeof startHost>[0]) {
  const host = await startHost(options);
  const phone = await host.pairPhone();
  const hello = async () => (await phone.request('hello')).snapshot;
  const context = { saveId: (await hello())?.session?.saveId ?? '', ownerId: MINA };
  return { host, phone, hello, context };
}

it('keeps keys and addresses in the game, and takes only plain settings and reads from the phone', async () => {
  const own = { provider: 'own', url: 'https://own.test/private', key: 'sk-own', model: 'm' } as const;
  const { host, phone, hello } = await paired({ settings: { ...own, cloud: { key: 'sk-cloud' } } });
  // Only `theme` and `planGo` may get through. The casts silence the type check, so the bridge
  // itself has to drop the rest: the url must stay the player's own, and `phoneLink: null` must
  // not end the link.
  const patch = { theme: 'dark', planGo: false, url: 'https://evil.test', phoneLink: null, memLen: {} };
  await phone.request('cfg.update', { patch: patch as never });
  const cfg = host.globals.HalcyraHost.cfg.get();
  expect(cfg).toMatchObject({ ...own, theme: 'dark', planGo: false, phoneLink: { on: true } });
  // `toEqual` is exact here, so one setting too many in the snapshot, such as `url` or `key`,
  // fails the test.
  expect((await hello())?.cfg).toEqual({ playerName: 'Robin', theme: 'dark', planGo: false });
  await phone.request('provider.info');

  const cli = (cmd: string) => phone.request('cli', { cmd, params: {} });
  expect(await cli('household.get_members')).toMatchObject({ success: true });
  for (const cmd of ['entity.reflect', 'uimod.cfg_load'])
    expect(await cli(cmd)).toMatchObject({ success: false });
  expect(JSON.stringify(phone.heard)).not.toMatch(/sk-own|sk-cloud|private/);
});

it('stores a text once, for its own save and Zoi only, but edits the memory of another Zoi', async () => {
  const { host, phone, context } = await paired({ state: {} });
  const { threads, memory } = host.globals.HalcyraHost;
  const text = { other: MOTHER, text: 'Lunch?', id: 'mphone1' };
  // Each round spoils one half of a valid context, so a wrong save and a wrong owner must each be
  // enough for a refusal.
  for (const wrong of [{ saveId: 'S0' }, { ownerId: MOTHER }]) {
    const sent = phone.request('threads.send', { ...text, context: { ...context, ...wrong } });
    await expect(sent).rejects.toThrow('conversation_changed');
  }
  // Both sends carry the id `mphone1`. The second has to succeed without storing anything, which
  // leaves one message and not two.
  for (const _ of ['once', 'again']) await phone.request('threads.send', { ...text, context });
  expect(threads.get(MOTHER)?.msgs.map(({ id }) => id)).toEqual(['mphone1']);

  const asMother = { about: MINA, context: { ...context, ownerId: MOTHER } };
  await phone.request('memory.addItem', { ...asMother, text: 'Likes tea' });
  // The op sets the given state in spite of its name: sending `pinned: true` twice must not unpin
  // the item.
  for (const _ of ['once', 'again'])
    await phone.request('memory.togglePin', { ...asMother, value: 'Likes tea', pinned: true });
  expect(memory.mem(MOTHER, MINA)?.items).toMatchObject([{ t: 'Likes tea', pinned: true }]);

  memory.setNotes(MOTHER, MINA, 'Works\ntoo much');
  // `was` holds the texts that the edit may replace. The stored notes match neither '' nor 'old',
  // so the first edit changes nothing. They match 'Works too much' apart from the line break, so
  // the second goes through. Had 'old' been written, it would match nothing in the second list and
  // would still stand at the end.
  for (const [value, was] of [
    ['old', ['', 'old']],
    ['new', ['Works too much', 'new']],
  ] as const)
    await phone.request('memory.setNotes', { ...asMother, value, was: [...was] });
  expect(memory.notes(MOTHER, MINA)).toBe('new');
});

it('pushes typing and each change, nothing while all stands still, and outlives bad requests', async () => {
  const { host, phone, hello, context } = await paired({ state: {}, brain: PLAIN_TYPING });
  // In turn: a name that every plain object inherits, a text of the wrong type, a key that could
  // reach a prototype, and arguments that are no object. The rest of the test then runs over the
  // same link.
  const bad = [
    ['constructor', {}],
    ['threads.send', { other: MOTHER, text: 7 }],
    ['memory.setNotes', { about: '__proto__', value: 'x' }],
    ['hello', 'text'],
  ];
  for (const [op, args] of bad)
    await expect(phone.request(op as never, args as never)).rejects.toThrow(/unknown_op|bad_request/);

  const said = (words: string) => JSON.stringify(phone.pushes().slice(-3)).includes(`"content":"${words}"`);
  // Queued in order: 'ramyeon' answers the text, 'tteok' answers the reroll. The reroll also
  // replaces the player's line, so the history ends as 'Dinner?', 'tteok', with two rerolls left.
  host.ai.next({ texts: ['ramyeon'] }, { texts: ['tteok'] });
  await phone.request('talk.send', { id: 'mphone1', text: 'Lunch?', context });
  await until(() => said('ramyeon'));
  expect(phone.pushes()).toContainEqual({ type: 'typing', scope: 'talk', on: true });
  expect(await phone.request('talk.reroll', { text: 'Dinner?' })).toEqual({ ok: true });
  await until(() => said('tteok'));
  const talk = (await hello())?.talk;
  expect([talk?.history?.map(({ content }) => content), talk?.reroll?.left]).toEqual([
    ['Dinner?', 'tteok'],
    2,
  ]);

  // The first wait lets the pushes of the last turn run out; only the second one is measured.
  await pass(6000);
  const pushed = phone.pushes().length;
  await pass(6000);
  expect(phone.pushes().length).toBe(pushed);

  // Lists which parts each pushed snapshot carried, since a snapshot may hold only what has
  // changed.
  const snapshots = () =>
    phone.pushes().flatMap((push) => (push.type === 'snapshot' ? [Object.keys(push.data)] : []));
  const withChats = () => snapshots().filter((parts) => parts.includes('threads')).length;
  const before = withChats();
  host.sandbox.jumpClock(1);
  await phone.request('call.alert', { id: 'c1' });
  // These come every two seconds while somebody types.
  await phone.request('threads.hold', { other: MOTHER });
  await phone.request('talk.hold');
  await pass(6000);
  // All three requests are in `ONLY_ASK`, so none of them makes the bridge send the chats again.
  expect([withChats(), snapshots().at(-1)]).toEqual([before, ['session', 'status']]);
  // The phone shows its own change until it hears better.
  await expect(
    phone.request('threads.react', { other: MOTHER, id: 'm0', kind: 7 as never }),
  ).rejects.toThrow();
  // `threads.react` isn't in `ONLY_ASK`, and `serve` starts the pushes over after a failure too.
  // One second covers several looks of 250 ms, yet the chats may be sent just once more.
  await pass(1000);
  expect(withChats()).toBe(before + 1);
});

it('tells within seconds of a contact whose number was saved on the phone', async () => {
  const { host, phone, hello, context } = await paired({ state: {} });
  const isThere = async () =>
    JSON.stringify((await hello())?.session?.contacts).includes(`${CAST.knownWithoutNumber}`);
  const before = await isThere();
  await phone.request('memory.saveContact', { id: String(CAST.knownWithoutNumber), by: 'player', context });
  await pass(8000);
  expect([before, await isThere(), host.globals.HalcyraHost.memory.savedContacts(MINA)]).toEqual([
    false,
    true,
    [String(CAST.knownWithoutNumber)],
  ]);
});

/**
 * Joins the histories of all pushed snapshots, so a message comes up once for each snapshot that
 * holds it. The last entry is the newest message of the latest history.
 */
const textsFrom = (phone: Awaited<ReturnType<typeof paired>>['phone']) =>
  phone.pushes().flatMap((push) => (push.type === 'snapshot' && push.data.talk?.history) || []);

// The first two rows differ only in age: at 17 the same words must be turned away. `/./` takes any
// answer, so in the last row it is the number that counts.
it.each<[start: BondStart, playerAge: string, says: string, answer: RegExp, friendship: number]>([
  ['together', '', 'kiss me', /grin at my phone|got you to myself|lose my place/, 60],
  ['together', '17', 'kiss me', /not okay|weird|something else/, 60],
  ['friends', '', 'kiss me', /but no|not like that|Friends/, 40],
  ['fresh', '', 'I love you', /sweet of you|off guard|Steady on/, 1],
  ['badterms', '', 'I miss you', /absence|Do you, now/, -39],
  ['close', '', 'You are an idiot', /./, 68],
])('answers as "%s", the player aged "%s", to "%s", and moves the bars', async (...row) => {
  const [key, playerAge, text, answer, friendship] = row;
  const { phone, context } = await paired({ state: {}, settings: { playerAge }, brain: PLAIN_TYPING });
  await phone.request('bond.set', { id: MINA, key });
  await phone.request('talk.send', { id: 'mphone1', text, context });
  await until(() => textsFrom(phone).some(({ role }) => role === 'assistant'));
  await pass(5000);
  expect(textsFrom(phone).at(-1)?.content).toMatch(answer);
  expect((await phone.request('bond.get', { id: MINA }))?.stats?.Friendship).toBe(friendship);
});

it('tells the AI of every try that was thrown away, and takes back what they moved', async () => {
  const { host, phone, context } = await paired({ state: {}, brain: PLAIN_TYPING });
  await phone.request('talk.send', { id: 'mphone1', text: 'I love you', context });
  const tries: string[] = [];
  for (const nth of [1, 2, 3]) {
    // `bondFx` shows that the answer has had its effect on the bond, so there is something to take
    // back when the reroll throws it away.
    await until(() => host.wf.state.hcTalk?.[MINA]?.msgs.at(-1)?.bondFx !== undefined);
    tries.push(host.wf.state.hcTalk?.[MINA]?.msgs.at(-1)?.t ?? '');
    expect(await phone.request('talk.reroll', { text: '' })).toEqual({ ok: true });
    // The first text made one request, so after reroll `nth` there must be more than `nth`. Going
    // on sooner could read a try before its successor was asked for.
    await until(() => host.ai.requests('reply').length > nth);
  }
  expect(new Set(tries).size).toBe(3);
  expect(host.ai.requests('reply').at(-1)?.messages.at(-1)?.content).toContain(
    tries.map((words) => `“${words}”`).join(' ; '),
  );
  await pass(30_000);
  // Four answers were given, but three were thrown away. The bar stands at 1, as after the single
  // answer in the 'fresh' row above, and not at the sum of all four.
  expect((await phone.request('bond.get', { id: MINA }))?.stats?.Friendship).toBe(1);
});

it('counts a call no longer than its phone was there, though the next call has to end it', async () => {
  const { host, phone, context } = await paired({ state: {} });
  const { id = '' } = await phone.request('call.start', { other: MOTHER, dir: 'out', context });
  await phone.request('call.pickup', { id });
  await pass(10_000);
  phone.socket.close();
  await pass(60_000);
  await host.globals.HalcyraChat?.callStart?.(MOTHER, 'in');
  // The call is closed 70 seconds after the pickup, but the phone was there for 10 of them. A
  // precision of 0 allows less than half a second either way.
  expect(host.wf.state.hcCalls?.[MINA]).toMatchObject([{ id, secs: expect.closeTo(10, 0) }]);
});

it.each([
  ['{"status":"reply","texts":["[Happy] Oh hi!","All good."]}', [{ t: 'Oh hi! All good.', mood: 'happy' }]],
  ['[sad] Not today.', [{ t: 'Not today.', mood: 'sad' }]],
  ['[sad] ÇOK SIKILDIM!', [{ t: 'ÇOK SIKILDIM!', mood: 'sad' }]],
  ['{"status":"reply","te', undefined],
  ['<think>Hm', undefined],
])('says of %s on a call only the words', async (raw, parts) => {
  const { host, phone, context } = await paired({ state: {} });
  const { id = '' } = await phone.request('call.start', { other: MOTHER, dir: 'out', context });
  host.ai.usually({ raw });
  const answer = phone.request('call.open', { id });
  await until(() => host.ai.requests().length > 0);
  // For broken JSON or an unclosed think block no words are left, so `answered` returns `ok:
  // false` without any `parts`.
  expect((await answer).parts).toEqual(parts);
});
