/*
 * Plays whole calls through the companion's screens against a game whose answers each test sets.
 * `setCall` builds the scene, `game.answer` and `game.session` decide what the game says, and taps
 * and presses stand for the player. The checks look at the page, at the state of the call and at
 * the requests that reached the game. `pass` and `until` let time go by, so waits in the code,
 * such as the ring before a pickup, must be over before what follows them can be expected. Many
 * tests end or swap something while an answer is still on its way, because that is where one call
 * could leak into the next.
 */
import { expect, it, vi } from 'vitest';
import { LINE_MS, setCall } from '../../../tests/support/call-scene';
import {
  failWith,
  JUN,
  MINA,
  pass,
  read,
  SORA,
  screen,
  shown,
  slowly,
  startCompanion,
  tap,
  until,
} from '../../../tests/support/node';

const RING = { id: 'r1', from: SORA, name: 'Sora Kim', at: 0, ms: 45_000 };

it('rings, is picked up, goes on through a swap, and ends when the Zoi hangs up', async () => {
  const { game, dial, say, send, state, note, plugin } = await setCall();
  await dial();
  await say('Hello?');
  expect(read('#cl-lines .cl-line')).toEqual(['Hello?', 'Fine, says c1.']);
  expect(game.sent('call.start')).toEqual([
    { other: SORA, dir: 'out', context: { saveId: 'S1', ownerId: MINA } },
  ]);

  // The swap to Jun comes in the middle of the call with Sora. The call has to keep its own
  // people: no lock covers it, and the closing note still names Sora.
  game.session({ ownerId: JUN, ownerName: 'Jun Park' });
  game.answer({ 'call.say': { ok: true, text: 'Bye!', end: true } });
  await pass(3000);
  expect(shown('#lock')).toEqual([]);
  await send();
  await until(() => state().phase === 'idle');
  await pass(50);
  expect([screen(), note(), ...read('#cl-again-btn')]).toEqual([
    'call',
    'Sora ended the call.',
    'Start a new call',
  ]);
  expect(game.ops(/pickup|end$/)).toEqual(['call.pickup', 'call.end']);
  // The last tone is there because the call was live when it ended; `hangUp` plays it only for a
  // call that is live or ringing.
  expect(plugin.toneStart.mock.calls.map(([{ kind }]) => kind)).toEqual(['ring', 'pickup', 'hangup']);
});

it('says why a call did not start, and ends one that starts after the player has hung up', async () => {
  const { game, globals, note, state } = await setCall();
  globals.HalcyraPhone.open('call');
  // Each case takes another way through `askToStart`. An error in the answer is shown as it is, an
  // empty answer becomes `ok: false` without an error and gets the general words, and of the
  // failures only `conversation_changed` has a text of its own.
  for (const [answer, words] of [
    [{ ok: false, error: 'Sora is asleep right now.' }, 'Sora is asleep right now.'],
    [null, 'The call could not start.'],
    [failWith('conversation_changed'), 'The game is on another Zoi now. Try again.'],
    [failWith('timeout'), 'Could not reach the game. Open it on your PC to call.'],
  ] as const) {
    game.answer({ 'call.start': answer });
    await tap('#cl-start');
    await until(() => state().phase === 'idle');
    expect(note()).toBe(words);
  }
  // The player hangs up before the game has given the call an id, so `hangUp` has none to tell.
  // When the answer comes after 2 seconds, `start` finds its call gone and sends the end for
  // `late` itself.
  game.answer({ 'call.start': () => slowly(2000, { ok: true, id: 'late' }) });
  await tap('#cl-start');
  await tap('#cl-end');
  await pass(8000);
  expect([state().phase, game.sent('call.end')]).toEqual(['idle', [{ id: 'late' }]]);
});

it('calls the same Zoi again after a call that did not start, but never the played one as somebody else', async () => {
  const { game, globals } = await setCall();
  game.answer({ 'call.start': failWith('timeout') });
  globals.HalcyraCall.callContact(SORA, 'Sora');
  await until(() => shown('#cl-again-btn').length);
  await tap('#cl-again-btn');
  // Sora is now the played Zoi, so `start` turns the peer into null and the third request carries
  // no `other`. That is the `undefined` in the expected list.
  game.session({ ownerId: SORA, ownerName: 'Sora Kim' });
  await pass(3000);
  globals.HalcyraCall.callContact(SORA, 'Sora');
  await pass(100);
  expect(game.sent('call.start').map(({ other }) => other)).toEqual([SORA, SORA, undefined]);
});

it('takes back a line that got no answer, and does not hang up on a line that was interrupted', async () => {
  const { game, dial, say, send, press, state, note } = await setCall();
  await dial();
  game.answer({ 'call.say': failWith('timeout') });
  await say();
  expect([state().lines, note()]).toEqual([[], 'Could not reach the game. Say it again.']);
  game.answer({ 'call.say': { ok: true, text: 'Bye!', end: true } });
  await send();
  await until(() => state().act === 'speaking');
  // The press falls while "Bye!" is being spoken. After twice the length of a line the act must
  // still be `listening`: `sayLine` has finished by then, but its turn was interrupted, so the
  // `end` of the answer is not acted on.
  press();
  await pass(2 * LINE_MS);
  expect(state().act).toBe('listening');
});

it('leaves no advice for the next line on the page once the call is over', async () => {
  const { game, dial, say, note } = await setCall();
  await dial();
  game.answer({ 'call.say': failWith('timeout') });
  await say();
  await tap('#cl-end');
  // `hangUp` without a reason writes an empty note, which clears the advice to say it again.
  expect(note()).toBe('');
});

it('speaks an alert in a pause, and ends at the limit only in a pause', async () => {
  const { game, dial, press, state, note } = await setCall();
  await dial();
  game.answer({ 'call.alert': { ok: true, text: 'Fire!' } });
  await until(() => state().lines.length === 1 && state().act === 'ready');
  press();
  // The clock jumps past the limit while the player is talking. The ticks of the next 3 seconds
  // must leave the call alone, because `startTicking` looks at the limit only while the act is
  // `ready`; the second press ends the recording and lets the call get there.
  vi.setSystemTime(Date.now() + 15 * 60_000);
  await pass(3000);
  expect(state().act).toBe('listening');
  press();
  await until(() => state().phase === 'idle');
  expect(note()).toBe("That's the 15-minute call limit. You can start a new call.");
});

it('ends in the next pause when the game has been restarted and knows no such call', async () => {
  const { game, dial, state, note } = await setCall();
  await dial();
  // `alertCheck` does nothing with an answer that is not ok, so the `end` in it is acted on
  // outside that function.
  game.answer({ 'call.alert': { ok: false, end: true, error: 'That call is over.' } });
  await pass(7000);
  expect([state().phase, note()]).toEqual(['idle', 'That call is over.']);
});

it('starts no call behind another screen, and forgets it after a while', async () => {
  const { game, globals } = await setCall();
  game.push({ aiReady: false });
  await pass(50);
  // The call is asked for while the game reports `aiReady: false`, and must not be dialled when
  // the call screen opens more than 46 seconds later.
  globals.HalcyraCall.callContact(SORA, 'Sora');
  await pass(46_000);
  game.push({ aiReady: true });
  await pass(50);
  globals.HalcyraPhone.open('call');
  await pass(500);
  expect([screen(), game.sent('call.start')]).toEqual(['call', []]);
});

it('does not dial a ring later that was answered during a call', async () => {
  const { game, globals, dial } = await setCall();
  await dial();
  globals.HalcyraCall.answerRing('r2', JUN, 'Jun');
  await pass(100);
  // Leaving the call screen and coming back is the moment at which a ring kept for later would be
  // dialled. Ring `r2` was answered during a call, so no `call.answer` may follow.
  globals.HalcyraPhone.open('hub');
  globals.HalcyraPhone.open('call');
  await pass(500);
  expect([screen(), game.sent('call.answer')]).toEqual(['call', []]);
});

it('lets a Zoi who rang speak first, and does not ring again for a snapshot that was under way', async () => {
  const { game, press, state, plugin } = await setCall();
  game.session({ incoming: RING });
  await until(() => shown('#ring').length);
  expect(read('#ring .cl-hero > *')).toEqual(['Incoming call', 'Sora Kim', 'is calling Mina']);
  // This promise does not settle, and the Zoi must speak all the same: `voiceReady` starts
  // `refreshKey` without awaiting it and gives up after its last wait.
  plugin.keyStatus = () => new Promise(() => {});
  await tap('#ring .cl-green');
  // This snapshot still carries the ring that has just been taken, and must not bring it back on
  // the screen.
  game.push();
  await until(() => state().phase === 'live');
  // The opening is still due, so the press must not start a recording: the act stays `ready` and
  // the button shows that it waits.
  press();
  expect([state().act, shown('#cl-ptt.wait').length]).toEqual(['ready', 1]);
  await until(() => state().act === 'speaking');
  expect([state().lines, shown('#ring')]).toEqual([[{ r: 'zoi', t: 'It is me.' }], []]);
});

it('rings over the lock of a swap, which leaves when the call is taken', async () => {
  const { game, state } = await setCall();
  game.session({ ownerId: JUN, ownerName: 'Jun Park' });
  await pass(1000);
  expect(shown('#lock')).toHaveLength(1);
  game.session({ incoming: RING });
  await tap('#ring .cl-green');
  await until(() => state().phase === 'live');
  expect([screen(), shown('#lock')]).toEqual(['call', []]);
});

it('hears nothing more once the phone is put away, and stays on the call', async () => {
  const { game, dial, press, state, now } = await setCall();
  await dial();
  now.words = 'Not for you';
  press();
  await until(() => now.micOpen);
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  document.dispatchEvent(new Event('visibilitychange'));
  // `document.hidden` is put back right after the event, so the recording has to be dropped in
  // answer to the event itself. The words already set must not reach the game as a line, although
  // the call stays live.
  hidden.mockRestore();
  await pass(30_000);
  expect([now.micOpen, state(), game.sent('call.say')]).toEqual([
    false,
    { phase: 'live', act: 'ready', lines: [] },
    [],
  ]);
});

// In the second case the ring has been on for 52 seconds, longer than its own 45, and is still
// expected on the screen while the game is there. Once the game is gone, it has to end within the
// next 50 seconds in both cases.
it.each([1000, RING.ms + 7000])(
  'ends a ring by itself when the game is gone after %i ms of it',
  async (ms) => {
    const { game } = await setCall();
    game.session({ incoming: RING });
    await pass(ms);
    expect(shown('#ring')).toHaveLength(1);
    game.setOpen(false);
    await pass(RING.ms + 5000);
    expect(shown('#ring')).toEqual([]);
  },
);

it('rings again after a decline that did not reach the game, and not after one that did', async () => {
  const { game } = await setCall();
  // The order of the cases matters, since both use the ring `r1`. The failed decline leaves it
  // ringing for the second round, where the decline arrives and the next snapshot, which still
  // holds the ring, must not show it again.
  for (const [answer, rings] of [
    [failWith('timeout'), 1],
    [{ ok: true }, 0],
  ] as const) {
    game.answer({ 'call.decline': answer });
    game.session({ incoming: RING });
    await pass(50);
    await tap('#ring .cl-red');
    await pass(400);
    game.push();
    await pass(50);
    expect(shown('#ring')).toHaveLength(rings);
  }
});

it('lists the calls, shows one, and deletes it before the game has answered', async () => {
  const { game, globals } = await setCall();
  const lines = [{ r: 'me' as const, t: 'Hi' }];
  globals.HalcyraPhone.open('call');
  game.push({
    calls: [
      { id: 'a', day: 6, time: '16:45', secs: 244.6, other: SORA, name: 'Sora Kim', lines },
      { id: 'b', time: '0:05', secs: 4500 },
      { id: 'c', time: 'noon' },
    ],
  });
  await pass(50);
  expect(read('#cl-recent .set-title')).toEqual(['Sunday · 4:45 PM', '12:05 AM', 'Call']);
  expect(read('#cl-recent .set-value')).toEqual(['04:05', '75:00', '00:00']);
  await tap('#cl-recent .set-row', 'Sunday');
  expect(read('#cg-sub, #cg-lines .me')).toEqual(['With Sora · 04:05', 'Hi']);
  await tap('#cg-delete');
  await tap('#cf-yes');
  await pass(1500);
  expect([screen(), shown('#cl-recent .set-row').length, game.sent('call.delete')]).toEqual([
    'call',
    2,
    [{ id: 'a', context: { saveId: 'S1', ownerId: MINA } }],
  ]);
});

it('tells the game of a hang-up without a link once it is back, whoever is played by then', async () => {
  const { game, globals, dial } = await setCall();
  await dial();
  game.setRelay(false);
  // With the link down the end cannot arrive, so its id stays in the device's storage. The
  // restarted app gets a copy of that storage and sends the end once, without naming a Zoi,
  // although Jun is played by then.
  globals.HalcyraCall.leave();
  game.session({ ownerId: JUN });
  game.setRelay(true);
  const phone = await startCompanion({ game, stored: { ...localStorage } });
  await phone.restart();
  expect(game.sent('call.end')).toEqual([{ id: 'c1' }]);
});

it('ends a call that was killed with the app, but none that only lost its link', async () => {
  const { game, globals, dial } = await setCall();
  await dial();
  game.cut();
  // The id of the call has been in storage since it started, but `resendEnds` passes over the call
  // that is on. The app started next has the same storage and no call, so there the same id is
  // sent.
  await pass(5000);
  expect([globals.HalcyraCall.live(), game.sent('call.end')]).toEqual([true, []]);
  await startCompanion({ game, stored: { ...localStorage } });
  expect(game.sent('call.end')).toEqual([{ id: 'c1' }]);
});

it.each([
  ['call.say', {}],
  ['call.prep', { keys: [''], streams: true }],
  ['call.done', { keys: [''], streams: true }],
] as [string, object][])('lets no late answer to %s into the next call', async (op, how) => {
  const { game, globals, dial, send, state, plugin, now } = await setCall(how);
  now.reply = ['{"texts":["Late."]}'];
  // The late answer takes 10 seconds and the test waits 12 after the second call is up, so it
  // arrives in the middle of that call. It would add a line, speak it and hang up if the check on
  // the call were left out after the request.
  game.answer({ [op]: () => slowly(10_000, { ok: true, text: 'Late.', end: true }) });
  await dial();
  await send();
  await until(() => game.ops(new RegExp(op)).length);
  globals.HalcyraCall.leave();
  await dial();
  await pass(12_000);
  expect(state()).toEqual({ phase: 'live', act: 'ready', lines: [] });
  for (const route of [plugin.speak, plugin.speakStream]) expect(route).not.toHaveBeenCalled();
});

it.each([{}, { keys: [''], streams: true }])(
  'neither speaks nor records after a hang-up at any moment: %o',
  async (how) => {
    const { game, globals, dial, press, state, plugin, now } = await setCall(how);
    // Counts the calls to all four ways of speaking together. The number is taken right after the
    // hang-up and compared 4 seconds later, so a clip that starts in between by any of them shows
    // up.
    const sounds = () =>
      [plugin.speak, plugin.speakStream, plugin.speakRemote, plugin.speakLiveAdd].flatMap(
        ({ mock }) => mock.calls,
      ).length;
    Object.assign(now, { words: 'Hello', reply: Array(4).fill('This is a sentence of a streamed reply. ') });
    for (let round = 0; round < 25; round++) {
      await dial();
      expect(state().lines).toEqual([]);
      // Gives one to five presses, depending on the round. Squaring the random number favours
      // short pauses: 0.5 gives 175 ms, and the longest stays under 700 ms.
      for (let presses = round % 5; presses >= 0; presses--) {
        press();
        await pass(Math.random() ** 2 * 700);
      }
      // Rounds 6, 13 and 20 lose the link before the hang-up, and each third round swaps the
      // played Zoi. Round 20 does both.
      if (round % 7 === 6) game.cut();
      if (round % 3 === 2) game.session({ ownerId: round % 2 ? JUN : MINA });
      await pass(20);
      expect(shown('#cl-end')).toHaveLength(1);
      globals.HalcyraCall.leave();
      const before = sounds();
      await pass(4000);
      expect([state().phase, sounds(), now.micOpen]).toEqual(['idle', before, false]);
    }
  },
);
