/*
 * Plays whole calls against a mocked phone plugin and game, and checks directly the rules of
 * speech that need no call. `setCall` builds each scene; a test then answers for the plugin, moves
 * time on with `pass`, and reads what the plugin was asked, the note shown and the call's state.
 * Stored settings and keys decide which route a line takes. Order matters within a test, because a
 * route that failed can stay closed for later lines of the same call.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { OWN_VOICE, setCall } from '../../../tests/support/call-scene';
import { JUN, MINA, pass, SORA, tap, until } from '../../../tests/support/node';
import { route } from './prefs';
import { limitText } from './speaking/limit';
import { clipsOf, planOf, sentences } from './speaking/plan';
import { respell, scriptOk } from './speaking/wording';

const RECOGNIZER_NOW = " This phone's own recognizer is used for the rest of this call.";
const PHONE_VOICE_NOW = " This phone's voice is used for the rest of this call.";
const OWN_LISTENER = { hc_call_listen: 'own', hc_byok: '{"stt":{"url":"https://stt.example"}}' };

/**
 * "odd" is no known mood and must be planned as neutral. Each text has over 70 characters, far
 * above the 40 below which a clip takes the next one in.
 */
const PARTS = ['happy', 'odd', 'sad'].map((mood) => ({
  mood,
  t: `This is the ${mood} part of the reply, long enough to be a clip of its own.`,
}));

describe('listening', () => {
  it('keeps the words through the pauses and errors of the recognizer, and sends by itself in the end', async () => {
    const { dial, press, emit, now, plugin, game } = await setCall();
    await dial();
    press();
    await pass(100);
    emit('partial', { text: 'Good' });
    emit('final', { text: 'Good morning' });
    await pass(100);
    emit('error', { code: 2 });
    now.words = 'to you';
    // No second press comes: silence alone has to end the turn and send it. The final words from
    // before the error are kept, and the later ones are added to them.
    await pass(26_000);
    expect(plugin.start.mock.calls).toMatchObject([[{ quiet: false }], [{ quiet: true }], [{ quiet: true }]]);
    expect(game.sent('call.say')).toEqual([{ id: 'c1', text: 'Good morning to you' }]);
  });

  it('says what kept the recognizer from hearing, and leaves no microphone on', async () => {
    const { dial, press, say, emit, note, plugin, now } = await setCall();
    await dial();
    await say('');
    expect(note()).toBe('I did not catch that. Wait for "Listening...", then speak. (0 events, rf)');
    // Its result would come later still.
    plugin.stop = async () => {};
    await say();
    expect([note(), now.micOpen]).toEqual([expect.stringContaining('(0 events, r)'), false]);
    press();
    for (let errors = 0; errors < 7; errors++) await pass(500).then(() => emit('error', { code: 5 }));
    expect([note(), now.micOpen]).toEqual([
      "The phone's speech recognizer had a problem (code 5). Try again.",
      false,
    ]);
    plugin.start.mockRejectedValue(new Error('permission'));
    press();
    await pass(100);
    expect(note()).toBe('Allow the microphone for Nimbla to talk.');
  });

  it.each([
    [{}, { status: 429 }, 'Too many voice requests for now.'],
    [
      {},
      new Error('nokey'),
      "This phone sends your Nimbla key only to nimbla.example, and the game's Nimbla AI address is another one.",
    ],
    [{}, new Promise<object>(() => {}), 'The recording failed.'],
    [OWN_LISTENER, { status: 403 }, 'Your speech service did not accept the key.'],
    [OWN_LISTENER, new Error('nokey'), "Your speech service's key is not saved on this phone."],
  ])('hands the rest of the call to the recognizer: %o %o', async (stored, answer, why) => {
    const { dial, say, note, plugin, globals } = await setCall({ keys: ['', 'stt'], stored });
    // The rejection is made when the plugin is asked. A rejected promise in the table would lie
    // unhandled until its row ran.
    plugin.recStop.mockImplementation(async () =>
      answer instanceof Error ? Promise.reject(answer) : answer,
    );
    await dial();
    await say();
    expect(note()).toBe(why + RECOGNIZER_NOW);
    await say();
    // Two lines were said but only one recording was asked for, as the second went to the
    // recognizer. The slot is "stt" for an own service and empty for the maker's.
    expect(plugin.recStop.mock.calls).toMatchObject([[{ slot: stored === OWN_LISTENER ? 'stt' : '' }]]);
    // The switch lasts for one call, so a new one records again.
    globals.HalcyraCall.leave();
    await dial();
    await say();
    expect(plugin.recStop).toHaveBeenCalledTimes(2);
  });
});

it.each([
  ['', 'en-US'],
  ['English', 'en-US'],
  ['Korean', 'ko-KR'],
  ['swedish', 'sv-SE'],
  ['Norwegian', 'nb-NO'],
  ['Pirate', 'en-US'],
])('listens and speaks in the language that Ruza reply in: "%s"', async (replyLang, language) => {
  const { game, dial, say, plugin } = await setCall();
  game.push({ cfg: { replyLang } });
  await dial();
  await say();
  for (const used of [plugin.start, plugin.speak]) expect(used.mock.lastCall).toMatchObject([{ language }]);
});

it.each([
  ['nb-NO', 'no'],
  ['fil-PH', ''],
])('asks a transcription service on a phone in %s for "%s"', async (phone, language) => {
  const { dial, say, plugin } = await setCall({ keys: ['', 'stt'], stored: OWN_LISTENER });
  vi.spyOn(navigator, 'language', 'get').mockReturnValue(phone);
  await dial();
  await say();
  expect(plugin.recStop.mock.calls).toMatchObject([[{ language }]]);
});

describe('speaking', () => {
  async function answeredInParts(stored?: Record<string, string>) {
    const scene = await setCall({ keys: ['', 'tts'], stored });
    // The whole text differs from the parts, so a test can tell a line said in full from clips
    // that were left over.
    scene.game.answer({ 'call.say': { ok: true, text: 'All of it.', parts: PARTS } });
    await scene.dial();
    return scene;
  }

  it("falls from the stream to whole clips to the phone's voice, and repeats no clip", async () => {
    const { say, note, plugin } = await answeredInParts();
    // One of three clips is streamed, so the whole clips start at the second; one of those plays,
    // and the phone gets the third. The next line finds `ttsDown` set and goes to the phone in
    // full.
    plugin.speakStream.mockResolvedValue({ failed: true, played: 1, status: 429, retry: 5 });
    plugin.speakRemote.mockResolvedValue({ failed: true, played: 1, status: 404 });
    await say();
    expect(plugin.speakRemote.mock.calls).toMatchObject([
      [{ moods: ['neutral', 'sad'], callId: expect.stringMatching(/^[\da-f]{32}$/) }],
    ]);
    expect(note()).toBe(`That voice is not available on the server any more.${PHONE_VOICE_NOW}`);
    await say();
    expect(plugin.speak.mock.calls).toMatchObject([[{ text: PARTS[2]?.t }], [{ text: 'All of it.' }]]);
  });

  it('goes on by the same route after the player has cut in', async () => {
    const { send, say, press, state, plugin } = await answeredInParts();
    await send();
    await until(() => state().act === 'speaking');
    press();
    await until(() => state().act === 'listening');
    press();
    await until(() => state().act === 'ready');
    await say();
    // Three streamed lines and no whole clips: a line that was cut short must not count as a
    // failed stream.
    expect([plugin.speakStream.mock.calls.length, plugin.speakRemote.mock.calls]).toEqual([3, []]);
  });

  it("tries the maker's stream again once the phone's clock was set back", async () => {
    const { say, plugin } = await answeredInParts();
    plugin.speakStream.mockResolvedValue({ failed: true, played: 0, status: 422 });
    // The first line fails and closes the stream for 300 seconds, so the second goes out in whole
    // clips. With the clock an hour back, `at` lies in the future, and the third line must still
    // try the stream: two streams, three requests for whole clips.
    for (const setBackMs of [0, 3_600_000]) {
      await say();
      vi.setSystemTime(Date.now() - setBackMs);
    }
    await say();
    expect([plugin.speakStream.mock.calls.length, plugin.speakRemote.mock.calls.length]).toEqual([2, 3]);
  });

  it("never sends an own service's voice to the maker, even while the maker's stream is off", async () => {
    const { say, note, plugin } = await answeredInParts();
    plugin.speakStream.mockResolvedValue({ failed: true, played: 0, status: 422 });
    await say();
    // Changed in the middle of the call, while `streamOff` still holds. That pause concerns the
    // maker's stream, so the own service is streamed all the same.
    for (const [name, value] of Object.entries(OWN_VOICE)) localStorage.setItem(name, value);
    await say();
    expect(plugin.speakRemote).toHaveBeenCalledOnce();
    expect(plugin.speakStream.mock.lastCall).toMatchObject([
      { url: 'https://tts.example/v1/audio/speech', voice: 'ash' },
    ]);
    expect(plugin.speakStream.mock.lastCall?.[0]).not.toHaveProperty('callId');
    expect(note()).toBe(`Your voice service refused that voice or model.${PHONE_VOICE_NOW}`);
  });

  it.each([
    ['tts.example S1', 'https://tts.example/v1/audio/speech rae'],
    ['tts.example S2', 'https://ai.nimbla.example/v1/nimbla/speak a-voice'],
    ['eleven S1', 'https://ai.nimbla.example/v1/nimbla/speak a-voice'],
  ])(
    'knows a voice that was chosen for %s and this Zoi, and else falls back to the maker',
    async (of, asked) => {
      // A voice is kept under its service, save and Zoi. There is no general `voice` to fall back
      // on, so a key that differs in one of them leaves the own service incomplete and `ttsOwn`
      // false.
      const tts = { url: 'https://tts.example', byZoi: { [`${of} ${SORA}`]: 'rae' } };
      const own = { hc_call_listen: 'phone', hc_call_speak: 'own', hc_byok: JSON.stringify({ tts }) };
      const { say, plugin } = await answeredInParts(own);
      await say();
      const [{ url, voice }] = plugin.speakStream.mock.lastCall as [{ url: string; voice: string }];
      expect(`${url} ${voice}`).toBe(asked);
    },
  );

  it('goes on in the same voice when another Zoi is played', async () => {
    const { game, globals, say, state, plugin } = await setCall({ keys: [''] });
    const playing = (ownerId: string, pick: string) =>
      game.push({
        session: { ownerId, saveId: 'S1' },
        voice: { engine: 'kokoro', speechUrl: 'https://voice.example/v1/audio/speech', pick },
      });
    game.answer({ 'call.start': { ok: true, id: 'c1' } });
    playing(MINA, 'af_bella');
    globals.HalcyraPhone.open('call');
    await tap('#cl-start');
    await until(() => state().phase === 'live');
    // `callVoice` comes before the played Zoi's pick, so Jun's voice must not take over. The maker
    // does not stream Kokoro voices, hence the look at `speakRemote`.
    playing(JUN, 'am_adam');
    await pass(3000);
    await say();
    expect(plugin.speakRemote.mock.calls).toMatchObject([[{ voice: 'af_bella' }]]);
  });

  it.each([
    ['the maker', {}, ''],
    ['an own service', OWN_VOICE, `Your voice service did not accept the key.${PHONE_VOICE_NOW}`],
  ])("says the whole line in the phone's voice when the plugin will not ask %s", async (_, stored, why) => {
    const { say, note, plugin } = await answeredInParts(stored);
    // For the maker, the stream and then the whole clips are refused, and no note is left, as the
    // second refusal carries no status. An own service stops at the stream, where "nokey" counts
    // as 401.
    for (const route of [plugin.speakStream, plugin.speakRemote]) route.mockRejectedValue(new Error('nokey'));
    await say();
    expect(plugin.speak.mock.calls).toMatchObject([[{ text: 'All of it.' }]]);
    expect(note()).toBe(why);
  });

  it('goes on as text once the minutes are used up, and says so once in each call', async () => {
    const { say, note, plugin, globals, dial, state } = await answeredInParts();
    const used = "You have used this month's voice minutes (90). Voice is back soon.";
    plugin.speakStream.mockResolvedValue({
      failed: true,
      status: 429,
      limit: 'voice_minutes',
      limit_minutes: 90,
    });
    await say();
    expect(note()).toBe(used);
    await say();
    // The second line is neither spoken nor noted again, yet both exchanges are there as text.
    expect([note(), state().lines.length]).toEqual(['', 4]);
    expect(
      [plugin.speakStream, plugin.speakRemote, plugin.speak].map(({ mock }) => mock.calls.length),
    ).toEqual([1, 0, 0]);
    globals.HalcyraCall.leave();
    await dial();
    // The stored limit outlasts the call, and the new one notes it before anything is said.
    await until(() => note() === used);
  });
});

it("holds a call without the plugin, through the web view's recognizer and voice", async () => {
  const { dial, press, state, note, plugin, game } = await setCall();
  const spoken: string[] = [];
  for (const member of Object.keys(plugin)) Reflect.deleteProperty(plugin, member);
  onTestFinished(() => void vi.unstubAllGlobals());
  await dial();
  press();
  await pass(100);
  expect(note()).toBe('Speech recognition is not available on this phone.');

  class Recognizer {
    onresult = (_event: object): void => {};
    start() {}
    stop = () => this.onresult({ results: [[{ transcript: 'Good' }], [{ transcript: ' morning' }]] });
  }
  class Utterance {
    constructor(text: string) {
      spoken.push(text);
    }
  }
  vi.stubGlobal('SpeechRecognition', Recognizer);
  vi.stubGlobal('SpeechSynthesisUtterance', Utterance);
  // This voice never reports its end.
  vi.stubGlobal('speechSynthesis', { cancel() {}, speak() {} });
  press();
  await pass(600);
  press();
  // The voice is given up after 30,000 ms plus 80 for each of the 14 characters, 31,120 in all, so
  // 35 seconds are enough for the call to be ready again.
  await pass(35_000);
  expect(game.sent('call.say')).toEqual([{ id: 'c1', text: 'Good morning' }]);
  expect([spoken, state().act]).toEqual([['Fine, says c1.'], 'ready']);
});

it('plans a clip for each mood, and leaves no scrap of a sentence alone', () => {
  expect(planOf(clipsOf(PARTS), 1, true)).toMatchObject({
    speeds: [1.05, 1, 0.9],
    moods: ['happy', 'neutral', 'sad'],
  });
  // "Oh." is under 40 characters and takes the next sentence in. "Yes!" comes last and is under
  // 16, so it joins the clip before it.
  expect(sentences(`Oh. ${PARTS[0]?.t} ${PARTS[2]?.t}\nYes!`)).toEqual([
    `Oh. ${PARTS[0]?.t}`,
    `${PARTS[2]?.t} Yes!`,
  ]);
  // The point after 24 marks a German ordinal and not the end of a sentence, so the text must stay
  // one clip.
  const t = 'Kommst du mit deiner ganzen Familie am Abend des 24. Dezember zu uns, oder feiert ihr bei euch?';
  expect(clipsOf([{ t }], { english: false })).toEqual([{ t, mood: 'neutral' }]);
});

// A name counts only where it stands as a name, with its dots taken literally and `$&` in the
// sound put in as written. "Can" at the start of a sentence stays a word unless a mark or the end
// follows. A Korean name of one syllable needs free edges, so "수업" is left, while a longer one may
// take an ending such as "야".
it.each([
  ['Siobhan', 'Shivawn', "Oh Siobhan's here, Siobhans, éSiobhan", "Oh Shivawn's here, Siobhans, éSiobhan"],
  ['siobhan', 'Shivawn', 'Hi Siobhan!', 'Hi Shivawn!'],
  ['A.J.', '$& Jay', 'Hi A.J. or AxJx', 'Hi $& Jay or AxJx'],
  [
    'Can',
    'Jahn',
    'Can you come? I can wait. Can, please! Bye Can',
    'Can you come? I can wait. Jahn, please! Bye Jahn',
  ],
  ['수', 'Su', '수업 끝나고 봐, 수!', '수업 끝나고 봐, Su!'],
  ['지우', 'Jiwoo', '지우야, 지우개 있어? 지우!', 'Jiwoo야, 지우개 있어? Jiwoo!'],
  ['美咲', 'みさき', '美咲ちゃん、今どこ？昨日美咲が', 'みさきちゃん、今どこ？昨日みさきが'],
  ['أمل', 'Amal', 'أمل، وينك؟', 'Amal، وينك؟'],
])('says %s as %s, and nothing that only looks like it', (name, sound, text, said) => {
  expect(respell(text, name, sound)).toBe(said);
});

it('gives a voice of a Latin-letter language no other script', () => {
  // Only the first text has no letters but Latin ones. Its signs, quotes and emoji are not
  // letters, so they do not count against it.
  const texts = ['Così, 7 × 2 – “ok” 😀', 'Привет', 'مرحبا', 'γεια', 'שלום', 'สวัสดี', '안녕', 'नमस्ते', 'はい'];
  expect(texts.filter((text) => scriptOk(text, 'en'))).toEqual(texts.slice(0, 1));
  expect(scriptOk('Привет', 'ru')).toBe(true);
});

// 12 and 22 share their last figure but not their ending, so the teens need a rule of their own.
it.each([
  [22, 'nd'],
  [12, 'th'],
  [31, 'st'],
  [10, 'th'],
])('writes the day the minutes return: %i%s', (day, ending) => {
  expect(limitText({ at: new Date(2030, 0, day).toISOString() })).toContain(`on Jan. ${day}${ending}, 2030.`);
});

// Spaces, a closing slash, the version or another route's full path may be typed; each comes down
// to the same base before the wanted route is added.
it.each([' https://a.example/ ', 'https://a.example/v1', 'https://a.example/v1/audio/speech'])(
  'finds the route from %s',
  (typed) => {
    expect(route(typed, 'transcriptions')).toBe('https://a.example/v1/audio/transcriptions');
  },
);
