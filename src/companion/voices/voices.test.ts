import { expect, it, vi } from 'vitest';
import { fill, MINA, pass, read, shown, startCompanion, tap } from '../../../tests/support/node';
import { sleep } from '../../core/async';
import type { VoiceBlock } from '../link/protocol/calls';
import { dfail } from './made/words';

const ELEVEN_VOICES = {
  voices: [{ voice_id: 'v1', name: 'Rae', labels: { accent: 'Irish', age: 'young' } }],
};

async function start(screen: string, voice: VoiceBlock = {}) {
  const vault = new Map([['', 'maker']]);
  const slow = { ms: 0 };
  /** Each list that was asked for, with the key that went with it. */
  const asked: string[] = [];
  const plugin = {
    addListener() {},
    recStart: async () => {},
    hush: async () => {},
    keyStatus: async ({ slot = '' }) => ({ set: vault.has(slot) }),
    keySet: vi.fn(async ({ slot = '', value = '' }) => void vault.set(slot, value)),
    keyClear: vi.fn(async ({ slot = '' }) => {
      await sleep(slow.ms);
      if (slot) vault.delete(slot);
    }),
    async keyCopy({ from = '', to = '' }) {
      await sleep(slow.ms);
      if (!vault.has(from)) throw new Error('nokey');
      vault.set(to, vault.get(from) ?? '');
    },
    async voicesList({ kind = '', url = '' }) {
      if (kind !== 'public') asked.push(`${url || kind} ${vault.get('tts')}`);
      return kind === 'eleven' ? { status: 200, body: JSON.stringify(ELEVEN_VOICES) } : { status: 403 };
    },
    speakStream: (_request: object) => new Promise(() => {}),
    speakRemote: vi.fn(async (_request: object): Promise<object> => ({})),
    apiCall: vi.fn(async (_request: object) => ({ status: 404, body: '' })),
  };
  const { game, globals } = await startCompanion({ plugins: { NimblaSpeech: plugin } });
  game.answer({ 'voice.set': { ok: true }, 'voice.save': { ok: true } });
  game.push({ voice: { speechUrl: 'https://voice.example/v1/audio/speech', gender: 'f', ...voice } });
  await pass(50);
  const open = async (name: string) => {
    globals.HalcyraPhone.open(name as 'hub');
    await pass(500);
  };
  await open(screen);
  return { game, globals, plugin, vault, slow, asked, open, picks: () => game.sent('voice.set') };
}

async function choose(rowId: string, words: string): Promise<void> {
  await tap(rowId);
  await tap('#pk-list .set-row', words);
  await pass(300);
}

async function save(boxes: Record<string, string>): Promise<string | undefined> {
  for (const [name, words] of Object.entries(boxes)) await fill(`#vp-${name}`, words);
  await tap('#vp-save');
  return read('#vp-note')[0];
}

it('chooses a preset voice, plays it, and says on the same screen when the game refuses it', async () => {
  const { game, plugin, picks } = await start('call-pick', { pick: 'af_bella' });
  expect(read('#cp-list [aria-pressed="true"] .set-title')).toEqual(['Automatic']);
  await tap('#cp-list .segment', 'Any gender');
  expect(read('#cp-list .pf-section')).toEqual(['Any gender · 5']);

  shown('#cp-list .row-btn')[1]?.click();
  await pass(50);
  expect(picks()).toEqual([]);
  game.answer({ 'voice.set': { ok: false } });
  await tap('#cp-list .voice-row', 'Voice 129');
  await pass(100);
  const [[{ voice, sentences } = {}] = []] = plugin.speakRemote.mock.calls as {
    voice?: string;
    sentences?: [];
  }[][];
  expect(sentences).toEqual(["Hi, it's Mina. This is how I sound when we talk."]);
  expect(picks()).toMatchObject([{ voice, speed: 1, lang: 'English' }]);
  game.push();
  await pass(100);
  expect(read('#cp-list [aria-pressed="true"] .set-title, #cp-note')).toEqual([
    'Automatic',
    'That voice could not be saved.',
  ]);
});

it('asks the server for no sample once the minutes are used up, until the member has another tier', async () => {
  const { plugin, game, globals } = await start('call-voice');
  const member = async (tier: string) => {
    const service = { kind: 'cloud', keySet: true, keyTag: 'a', tier };
    game.answer({ 'provider.info': { options: [service] } });
    globals.HalcyraProviderScreen.show();
    await pass(100);
  };
  await member('Nimbla AI Cloud');
  plugin.speakRemote.mockResolvedValue({ failed: true, status: 429, limit: 'voice_minutes' });
  for (const _ of [1, 2]) await tap('#cv-list .row-btn');
  expect(plugin.speakRemote).toHaveBeenCalledTimes(1);
  expect(read('#cv-note')[0]).toContain("You have used this month's voice minutes");
  await member('Nimbla AI Cloud Plus');
  await tap('#cv-list .row-btn');
  expect(plugin.speakRemote).toHaveBeenCalledTimes(2);
});

it('sends each change of a mix, never an empty one, and saves it under a name', async () => {
  const { game, picks } = await start('call-mix', { engine: 'kokoro', pick: 'af_bella(5)+af_sky(2)+Sky' });
  expect(read('.mix-member .set-sub')).toEqual(['71%', '29%']);
  await tap('.mix-member [title$=" up"]:not([disabled], .disabled)');
  await tap('#cmx-list .set-row', '+ Add a voice');
  await tap('#cmx-list .voice-row', 'Siwis');
  expect(read('#cmx-list .card-note')[0]).toContain('different languages');

  await tap('#cmx-list .act-row', 'Save as a preset');
  await fill('#cmx-list .field input', ' Warm ');
  for (const _ of [1, 2]) shown('#cmx-list .act-row.strong')[0]?.click();
  await pass(100);
  expect(game.sent('voice.save')).toMatchObject([
    { name: 'Warm', voice: 'af_sky(2)+af_bella(5)+ff_siwis(5)' },
  ]);

  const takeOut = (detail: number) =>
    shown('.mix-member [title$=" out"]')[0]?.dispatchEvent(
      new MouseEvent('click', { bubbles: true, detail }),
    );
  for (const half of [1, 2]) takeOut(half);
  expect(shown('.mix-member')).toHaveLength(2);
  for (const _ of [1, 2]) takeOut(1);
  await pass(100);
  expect(picks().map(({ voice }) => voice)).toEqual([
    'af_sky(2)+af_bella(5)',
    'af_sky(2)+af_bella(5)+ff_siwis(5)',
    'af_bella(5)+ff_siwis(5)',
    'ff_siwis',
  ]);
  expect(read('#cmx-note')).toEqual(['Add a voice to use your mix.']);
});

it("sets up the player's own service, and never sends one service's key to another", async () => {
  const { vault, asked, open } = await start('voiceprov');
  await tap('#vp-own');
  expect(await save({ url: 'http://tts.example', key: '\u200B“sk-first”' })).toBe(
    'Addresses must start with https://.',
  );
  expect(vault.has('tts')).toBe(false);
  expect(await save({ url: 'https://tts.example', voice: 'ash', name: 'First' })).toBe(
    'Saved. Calls use your speaking service.',
  );
  expect(JSON.stringify({ ...localStorage })).not.toContain('sk-first');

  await choose('#vp-provider', 'ElevenLabs');
  await tap('#vp-voice-choose');
  expect(read('#vp-note')).toEqual(['Save your ElevenLabs key first, then choose.']);
  await save({ name: 'Keyless' });
  await choose('#vp-presets .set-row', 'First');
  expect(vault.get('tts')).toBe('sk-first');
  await choose('#vp-presets .set-row', 'Keyless');
  await tap('#vp-load');
  await fill('#vp-key', 'xi-second');
  await tap('#vp-load');
  expect(read('#vp-note')).toEqual(['Found 1 voice and 5 models. Tap Choose to pick.']);
  expect(asked.join()).not.toContain('sk-first');

  await open('call-voice');
  await tap('#cv-list .voice-row', 'Irish · young');
  expect(JSON.parse(localStorage.hc_byok).tts.byZoi).toEqual({ [`eleven S1 ${MINA}`]: 'v1' });
});

it.each(['First', ''])(
  'keeps a provider saved as "%s", and its key, when another address is saved over it',
  async (name) => {
    const { vault } = await start('voiceprov');
    await tap('#vp-own');
    await save({ url: 'https://tts.example', key: 'sk-first', voice: 'ash', name });
    await save({ url: 'https://two.example', key: 'sk-second' });
    await tap('#vp-presets .set-row', name || 'tts.example');
    expect(vault.get('tts')).toBe('sk-first');
    await choose('#vp-presets .set-row', 'two.example');
    expect(vault.get('tts')).toBe('sk-second');
  },
);

it.each(['First', ''])(
  'keeps a provider saved as "%s", and its key, when a second one is set up',
  async (name) => {
    const { vault } = await start('voiceprov');
    await tap('#vp-own');
    await save({ url: 'https://tts.example', key: 'sk-first', voice: 'ash', name });
    expect(shown('#vp-presets .set-row')).toHaveLength(name ? 1 : 0);
    await choose('#vp-provider', 'ElevenLabs');
    await save({ key: 'xi-second', voice: 'v1' });
    await tap('#vp-presets .set-row', name || 'tts.example');
    await pass(300);
    expect([vault.get('tts'), read('#vp-presets .set-sub')]).toEqual(['sk-first', ['tts.example · ash']]);
    await choose('#vp-presets .set-row', 'ElevenLabs');
    expect([vault.get('tts'), read('#vp-presets .set-sub')]).toEqual(['xi-second', ['ElevenLabs · v1']]);
  },
);

it('plays the next sample without a word about the one that it stops', async () => {
  await start('voiceprov');
  await tap('#vp-own');
  await save({ url: 'https://api.openai.com/v1', key: 'sk-first', voice: 'ash' });
  await tap('#vp-voice-choose');
  for (const place of [0, 1]) {
    shown('#pk-list .row-btn')[place]?.click();
    await pass(50);
  }
  expect(read('#pk-note')).toEqual([expect.stringContaining('The play button plays a sample.')]);
});

it('does not bring a deleted provider back when another is chosen', async () => {
  const { vault } = await start('voiceprov');
  await tap('#vp-own');
  await save({ url: 'https://tts.example', key: 'sk-first', voice: 'ash', name: 'First' });
  await tap('#vp-presets .set-row button');
  await tap('#cf-yes');
  await choose('#vp-provider', 'ElevenLabs');
  expect([shown('#vp-presets .set-row').length, ...vault.keys()]).toEqual([0, '']);
});

it('takes a key to no other host, and removes one for good', async () => {
  const { vault, asked } = await start('voiceprov');
  await tap('#vp-own');
  await save({ url: 'https://one.example', key: 'sk-one', voice: 'ash', name: 'One' });
  for (const [url, words] of [
    ['https://one.example:443@two.example', 'Addresses must start with https://.'],
    ['https://two.example', 'Add your API key first.'],
  ] as const) {
    await fill('#vp-url', url);
    await tap('#vp-test');
    expect([read('#vp-note'), asked]).toEqual([[words], []]);
  }
  await tap('#vp-presets .set-row');
  expect(vault.get('tts')).toBe('sk-one');
  await tap('#vp-key-remove');
  expect(vault.get('tts')).toBe('sk-one');
  await tap('#cf-yes');
  expect([...vault.keys(), ...shown('#vp-key-remove')]).toEqual(['']);
});

it('stays with a service whose key the vault does not let go', async () => {
  const { plugin, asked } = await start('voiceprov');
  await tap('#vp-own');
  await save({ url: 'https://one.example', key: 'sk-one', voice: 'ash', name: 'One' });
  plugin.keyClear.mockRejectedValue(new Error('locked'));
  await choose('#vp-provider', 'ElevenLabs');
  expect(read('#vp-note, #vp-provider-value')).toEqual([
    'OpenAI-compatible',
    'The key could not be saved on this phone.',
  ]);
  await fill('#vp-url', 'https://two.example');
  await tap('#vp-test');
  expect([JSON.parse(localStorage.hc_byok).tts.url, asked]).toEqual(['https://one.example', []]);
});

it('keeps what is typed until it is saved, whatever else is chosen, but takes no key to another provider', async () => {
  const { open } = await start('voiceprov');
  await tap('#vp-own');
  await choose('#vp-listen', 'OpenAI-compatible');
  await fill('#vp-stt-url', 'https://stt.example');
  await fill('#vp-key', 'sk-openai');
  await choose('#vp-provider', 'ElevenLabs');
  await open('hub');
  await open('voiceprov');
  expect(['#vp-stt-url', '#vp-key'].map((id) => shown<HTMLInputElement>(id)[0]?.value)).toEqual([
    'https://stt.example',
    '',
  ]);
});

it('sends no key to the address of another preset, however quickly one is chosen and asked', async () => {
  const { slow, asked } = await start('voiceprov');
  await tap('#vp-own');
  await save({ url: 'https://one.example', key: 'sk-one', voice: 'ash', name: 'One' });
  await save({ url: 'https://two.example', key: 'sk-two', voice: 'ash', name: 'Two' });
  slow.ms = 2000;
  for (const name of ['One', 'Two', 'One']) {
    await choose('#vp-presets .set-row', name);
    await tap('#vp-test');
  }
  await pass(20_000);
  await tap('#vp-test');
  expect(new Set(asked)).toEqual(
    new Set(['https://one.example/v1/models sk-one', 'https://two.example/v1/models sk-two']),
  );
});

it('says so at every button when the vault refuses a key', async () => {
  const { plugin } = await start('voiceprov');
  plugin.keySet.mockRejectedValue(new Error('locked'));
  await tap('#vp-own');
  await fill('#vp-key', 'sk-first');
  for (const button of ['voice-choose', 'model-choose', 'load', 'test', 'save']) {
    await tap(`#vp-${button}`);
    expect(read('#vp-note')).toEqual(['The key could not be saved on this phone.']);
  }
});

it('has a voice made once for a life stage, and takes no id of the wrong form', async () => {
  const { plugin, globals } = await start('call-voice');
  const { makeVoice } = await import('./made/voices');
  vi.spyOn(globals.HalcyraVoice, 'traits').mockResolvedValue({ step: 'Youth' });
  const madeFrom = (answer: object) => {
    plugin.apiCall.mockClear().mockResolvedValue({ status: 200, body: JSON.stringify(answer) });
    return makeVoice(MINA, () => {});
  };
  expect(await madeFrom({ id: '../other' })).toBe('');
  expect(await madeFrom({ voices: [{ id: 'auto_1' }] })).toBe('auto_1');
  expect(await madeFrom({ id: 'auto_2' })).toBe('auto_1');
  expect(plugin.apiCall).not.toHaveBeenCalled();
});

it.each([
  [422, { detail: 'Too <b>loud</b>.' }, 'That was not accepted: Too b loud /b.'],
  [422, { detail: 'x'.repeat(141) }, 'That was not accepted. Try different words.'],
  [500, { detail: 'Stack trace' }, 'That did not work. Try again.'],
])('shows only a short, clean reason of a refusal with %i', (status, body, words) => {
  expect(dfail(status, JSON.stringify(body)).replace(' .', '.')).toBe(words);
});
