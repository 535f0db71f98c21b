/** The phone app with a scripted speech plugin, and a game that takes calls. */
import { vi } from 'vitest';
import type { ChatResult, SpeakResult } from '../../src/companion/native/speech';
import { mouse, pass, read, SORA, slowly, startCompanion, until } from './node';

/** How long every line takes to say, unless it is hushed. */
export const LINE_MS = 1000;

const MAKER = 'https://ai.nimbla.example/v1/audio';
const STREAM = { url: 'https://ai.nimbla.example/chat', model: 'm', messages: [], maxTokens: 120 };

/**
 * For `stored` in `setCall`: the app finds these in its storage when it starts.
 */
export const OWN_VOICE = {
  hc_call_speak: 'own',
  hc_byok: JSON.stringify({ tts: { url: 'https://tts.example', voice: 'ash' } }),
};

/**
 * Stands in for the native speech plugin. A test sets `now` to decide what is heard and answered,
 * sends events with `emit`, and reads from the mocks what the app asked for.
 */
function scriptedPlugin(slots: string[]) {
  const listeners = new Map<string, (detail?: unknown) => void>();
  const emit = (event: string, detail?: unknown) => listeners.get(event)?.(detail);
  // `words` is what the microphone hears, `reply` the pieces of a streamed answer, and `chat` is
  // laid over its result. `hushes` counts calls of `chatAbort`, not of `hush`.
  const now = { words: '', reply: [] as string[], chat: {} as ChatResult, micOpen: false, hushes: 0 };
  const waiting = new Set<() => void>();
  // Does nothing until `speakLive` puts in the function that ends its line, so an early
  // `speakLiveEnd` is harmless.
  const live = { end() {} };
  const untilHushed = (work: Promise<unknown>) =>
    new Promise<SpeakResult>((done) => {
      // Settled by the end of the work or by a hush, whichever is first. The entry stays in the
      // set, which does no harm, as settling a promise again has no effect.
      waiting.add(() => done({}));
      void work.then(() => done({}));
    });
  const line = () => vi.fn((_request: object) => untilHushed(slowly(LINE_MS, null)));
  // Gives back undefined on purpose: `recStop` relies on it to close the microphone and then fall
  // through `??` to its result.
  const mic = (micOpen: boolean) => void Object.assign(now, { micOpen });

  const plugin = {
    addListener: (event: string, listener: () => void) => listeners.set(event, listener),
    keyStatus: async ({ slot }: { slot: string }) => ({ set: slots.includes(slot) }),
    available: () => slowly(20, { available: true }),
    start: vi.fn(async (_how: object) => {
      mic(true);
      emit('ready');
    }),
    // The words are read at this moment, so a test may still change them while the microphone is
    // open.
    async stop() {
      mic(false);
      emit('final', { text: now.words });
    },
    cancel: async () => mic(false),
    recStart: vi.fn(() => slowly(20, true).then(mic)),
    recStop: vi.fn(async (_to: object): Promise<object> => mic(false) ?? { status: 200, text: now.words }),
    recCancel: async () => mic(false),
    speak: line(),
    speakRemote: line(),
    speakStream: line(),
    speakLive: vi.fn(() => untilHushed(new Promise<void>((end) => Object.assign(live, { end })))),
    speakLiveAdd: vi.fn(async (_clip: { text: string }) => {}),
    speakLiveEnd: () => slowly(LINE_MS, null).then(live.end),
    hush: async () => waiting.forEach((settle) => void settle()),
    chatAbort: async () => void now.hushes++,
    chatStream: vi.fn(async (): Promise<ChatResult> => {
      // An abort is noticed by a changed count, after the wait for the next piece. With the pieces
      // 'a' and 'b' and an abort at 150 ms, 'a' is sent at 100 ms and the result at 200 ms is 'a',
      // marked as aborted.
      const { hushes } = now;
      let text = '';
      for (const piece of now.reply) {
        await slowly(100, null);
        if (hushes !== now.hushes) return { status: 200, text, aborted: true };
        text += piece;
        emit('chatDelta', { text: piece });
      }
      // `now.chat` comes last, so a test can replace the status or the text to play a failure.
      return { status: 200, text, ...now.chat };
    }),
    toneStart: vi.fn(async (_tone: { kind: string }) => {}),
  };
  return { plugin, emit, now };
}

interface CallOptions {
  /** The vault's slots that hold a key. With none, the phone listens and speaks by itself. */
  keys?: string[];
  stored?: Record<string, string>;
  /** The game offers a stream for each turn. */
  streams?: boolean;
}

/**
 * Starts the app with the scripted plugin, then gives the game its answers before any call is
 * made. The scene it returns drives a call in steps: `dial` first, then `send` or `say`.
 */
export async function setCall({ keys = [], stored, streams }: CallOptions = {}) {
  const speech = scriptedPlugin(keys);
  const { game, globals } = await startCompanion({ stored, plugins: { NimblaSpeech: speech.plugin } });
  const only = {
    id: 'a-voice',
    name: '',
    blurb: '',
    gender: 'f',
    language: 'English',
    moods: [],
    teen: false,
  };
  globals.HalcyraVoiceCatalog.voices = [only];
  let calls = 0;
  // Calls made and calls answered share one counter, so the ids run c1, c2 and so on. `call.say`
  // puts the id into its text, which shows the call an answer belongs to.
  const started = () => ({ ok: true, id: `c${++calls}`, other: SORA, name: 'Sora Kim' });
  game.push({ voice: { url: `${MAKER}/transcriptions`, speechUrl: `${MAKER}/speech` } });
  game.answer({
    'call.start': started,
    'call.answer': () => ({ ...started(), dir: 'in' }),
    'call.open': { ok: true, text: 'It is me.' },
    'call.say': ({ id }) => slowly(300, { ok: true, text: `Fine, says ${id}.` }),
    'call.prep': streams ? { ok: true, stream: STREAM } : { ok: false, fallback: true },
    'call.done': ({ text }) => ({ ok: true, text }),
  });
  await pass(50);

  const state = () => globals.HalcyraCall._state();
  // The same button starts and ends a recording, which is why `send` presses it twice and waits
  // for 'listening' in between.
  const press = () => mouse(document.getElementById('cl-ptt'), 'pointerdown');
  const scene = {
    ...speech,
    game,
    globals,
    state,
    press,
    note: () => read('#cl-alert').join(),
    async dial() {
      globals.HalcyraCall.callContact(SORA, 'Sora');
      await until(() => state().phase === 'live');
    },
    /** Records and sends, and stops there. */
    async send(words = 'How are you?') {
      speech.now.words = words;
      press();
      await until(() => state().act === 'listening');
      press();
    },
    /** A whole turn. */
    async say(words?: string) {
      // Without words, undefined is passed on and `send` falls back to its own default.
      await scene.send(words);
      await until(() => state().act === 'ready');
    },
  };
  return scene;
}
