/*
 * Tests the live route of a turn, in which the reply is spoken while it is still being written.
 * The scene's stream brings the reply in pieces, and the mocks of the speech plugin show which
 * sentences went to the live voice, to whole clips or to the phone's voice. The requests to the
 * game show how each turn was closed: `call.done` with what was said, or `call.abort` and a whole
 * answer.
 */
import { expect, it } from 'vitest';
import { setCall } from '../../../../tests/support/call-scene';
import { failWith, pass, until } from '../../../../tests/support/node';

const FIRST = 'I was just thinking about you, how funny.';
const SECOND = 'Come round for dinner some time this week.';

async function onStreamingCall() {
  const scene = await setCall({ keys: [''], streams: true });
  // The blank pieces leave time between the sentences, so that a test can look or press while only
  // the first is being spoken. The times expected below, 100 ms for the first text and 400 for all
  // of it, fit four pieces of 100 ms each.
  scene.now.reply = [`[happy] ${FIRST} `, ' ', ' ', `[sad] ${SECOND}`];
  await scene.dial();
  return scene;
}

it('speaks while the reply is written, and tells the game what was said and how long it took', async () => {
  const { send, state, plugin, game } = await onStreamingCall();
  await send();
  await until(() => state().act === 'speaking');
  expect(plugin.speakLiveAdd.mock.calls).toEqual([
    [{ text: FIRST, speed: 1.05, pitch: 1.05, volume: 1, mood: 'happy' }],
  ]);
  expect(game.sent('call.done')).toEqual([]);
  await until(() => state().act === 'ready');
  await pass(50);
  expect(game.sent('call.done')).toMatchObject([
    {
      id: 'c1',
      cut: false,
      said: [
        { t: FIRST, mood: 'happy' },
        { t: SECOND, mood: 'sad' },
      ],
    },
  ]);
  expect(game.sent('call.timing')[0].t).toMatchObject({
    route: 'live',
    text_first_ms: 100,
    text_all_ms: 400,
  });
});

it('stops at a press, and leaves the recording that it began alone', async () => {
  const { send, press, state, plugin, game } = await onStreamingCall();
  await send();
  await until(() => state().act === 'speaking');
  press();
  await pass(3000);
  // `cutIn` adds no line for the Zoi, so only the player's is left, while the game is still told
  // of the first sentence.
  expect(state()).toMatchObject({ act: 'listening', lines: [{ r: 'me' }] });
  expect(plugin.speakLiveAdd).toHaveBeenCalledOnce();
  expect(game.sent('call.done')).toMatchObject([{ cut: true, said: [{ t: FIRST }] }]);
});

it('answers whole for the rest of the call after a stream that brought nothing', async () => {
  const { say, now, game, state } = await onStreamingCall();
  Object.assign(now, { reply: [], chat: { status: 503 } });
  await say();
  await say();
  // The failed stream sets `chatOff`, which is why the second turn goes straight to `call.say`
  // without a `call.prep`.
  expect(game.ops(/prep|abort|say/)).toEqual(['call.prep', 'call.abort', 'call.say', 'call.say']);
  expect(state().lines).toHaveLength(4);
});

it.each([
  [[], ['How are you?', 'Fine, says c1.']],
  [[`${FIRST} `], ['How are you?', `${FIRST} `]],
])('waits a minute for a stream that has gone silent after %j', async (reply, lines) => {
  const { say, plugin, emit, state } = await onStreamingCall();
  plugin.chatStream.mockImplementation(() => {
    for (const text of reply) emit('chatDelta', { text });
    return new Promise(() => {});
  });
  // The wait runs beside `say`, which cannot finish before the silent stream is given up. With
  // nothing received the game answers whole; with one sentence received that sentence stands as
  // the line.
  await Promise.all([say(), pass(70_000)]);
  expect(state().lines.map(({ t }) => t)).toEqual(lines);
});

it('goes on in whole clips from the first one that the live voice did not play', async () => {
  const { say, plugin } = await onStreamingCall();
  // One clip was played before the failure, so the rest starts at the second sentence and keeps
  // its own speed and mood.
  plugin.speakLive.mockResolvedValue({ failed: true, played: 1, status: 500 });
  await say();
  expect(plugin.speakRemote.mock.calls).toMatchObject([
    [{ sentences: [SECOND], speeds: [0.9], moods: ['sad'] }],
  ]);
});

it('keeps what was heard, and takes back a line that got nothing, when the guard or the game fails it', async () => {
  const { say, now, game, state, note, plugin } = await onStreamingCall();
  const after = async (change: Partial<typeof now>) => {
    Object.assign(now, change);
    await say();
    return [state().lines.length, note()];
  };
  // The steps build on each other. A blocked reply that was partly heard adds two lines; one with
  // nothing heard is taken back, so it stays at 2. A reply with no sentence to speak live is
  // answered whole by the game, which makes 4. Once `call.done` fails, that same reply has nothing
  // to fall back on, but a spoken sentence does, which makes 6.
  expect(await after({ chat: { blocked: true } })).toEqual([2, 'They stopped themselves there.']);
  expect(await after({ reply: [] })).toEqual([2, expect.stringContaining('decided not to send')]);
  expect(await after({ chat: {}, reply: ['{"texts":["Hi"]}'] })).toEqual([4, '']);
  expect(plugin.speakStream).toHaveBeenCalledOnce();
  game.answer({ 'call.done': failWith('timeout') });
  expect(await after({})).toEqual([4, 'They could not answer. Try again.']);
  expect(await after({ reply: [FIRST] })).toEqual([6, '']);
});

it("says in the phone's voice what comes from the first sentence on that the voice cannot read", async () => {
  const { say, now, plugin } = await onStreamingCall();
  now.reply = [`${FIRST} `, '정말 보고 싶었어요, 우리 언제 다시 만날 수 있을까요? ', SECOND];
  await say();
  expect(plugin.speakLiveAdd.mock.calls).toMatchObject([[{ text: FIRST }]]);
  expect(plugin.speak.mock.calls).toMatchObject([
    [{ text: `정말 보고 싶었어요, 우리 언제 다시 만날 수 있을까요? ${SECOND}` }],
  ]);
});

it.each([
  ['', 'Can you say if it is as hell?'],
  ['Dutch', 'Can u say if it is af?'],
])('puts English words for abbreviations only where Ruza reply in English: "%s"', async (replyLang, said) => {
  const { say, now, plugin, game } = await onStreamingCall();
  game.push({ cfg: { replyLang } });
  now.reply = ['Can u say if it is af?'];
  await say();
  expect(plugin.speakLiveAdd.mock.calls).toMatchObject([[{ text: said }]]);
});
