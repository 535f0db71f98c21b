/*
 * Drives the game's AI settings form and the phone's provider calls against scripted hosts, and
 * checks the settings record, the screen, the log and what reached which host. Tests boot through
 * `start`, or through `openForm`, which also taps its way to the AI page. A test queues or fixes
 * the provider's answers with the script's levers, acts, lets time go by with `pass` or `until`,
 * then compares. `sent` is the proof of where a key went, so checks that nothing was sent come
 * after a wait.
 */
import { describe, expect, it } from 'vitest';
import { createScript, type Step } from '../../../sandbox/ai/script';
import { aiService } from '../../../sandbox/ai/service';
import {
  CAST,
  fill,
  key,
  pass,
  read,
  SORA,
  screen,
  shown,
  startHost,
  tap,
  until,
} from '../../../tests/support/node';
import { HOSTS } from '../../ai/providers/hosts';
import type { Preset, Settings } from '../../core/records/settings-record';

/** In no shape that the log would know for a key. */
const KEY = 'typed7f3a9c1e5b';
/**
 * Address, key and model only, so that one object can be spread into live settings, into a preset
 * and into the expected record.
 */
const HOME = { url: 'https://home.test/v1', key: KEY, model: 'big' };
const LOCAL = 'http://localhost:8000/v1';

/** Hosts that all answer, and what reached them. */
async function start(settings: Settings) {
  const sent: string[] = [];
  // The three hosts share one script, so a queued step goes to whichever host is asked first, and
  // a test can queue an answer for each side of a switch.
  const script = createScript();
  const serve =
    (name: string): ReturnType<typeof aiService> =>
    (request, response, next) => {
      // The trim leaves a bare "local" for a request without a key, and "home Bearer ..." for one
      // with it. Tests rely on that difference to see whether a key went along.
      sent.push(`${name} ${request.headers.authorization ?? ''}`.trim());
      return aiService(script)(request, response, next);
    };
  const services = {
    'https://home.test/v1': serve('home'),
    'https://other.test': serve('other'),
    [LOCAL]: serve('local'),
  };
  // The test's settings are spread last, so they can override the tour flag.
  const host = await startHost({ settings: { tourSeen: true, ...settings }, services });
  const phone = host.globals.HalcyraPhone as Required<typeof host.globals.HalcyraPhone>;
  // `cfg` is a function because tests compare the record before and after a step, and need it read
  // anew each time.
  return { ...host, sent, provider: script.levers, phone, cfg: () => host.globals.HalcyraHost.cfg.get() };
}

/**
 * The default is a newcomer: an own provider is chosen, but no address is saved yet.
 */
async function openForm(settings: Settings = { provider: 'own', url: '' }) {
  const host = await start(settings);
  await host.openApp();
  await tap('.hub2-tile[data-app="settings"]');
  await tap('[data-go="ai"]');
  return host;
}

describe('the form', () => {
  it('tests what is typed, asks before it is lost, and saves it as a preset without the key showing anywhere', async () => {
    const { cfg, sent, globals, phone, sandbox } = await openForm();
    // The slash at the end is typed on purpose: the record below must hold the address without it.
    await fill('#set-url', `${HOME.url}/`);
    await fill('#set-key', KEY);
    await fill('#set-model', 'big');
    await tap('#ai-test');
    await until(() => read('#set-status')[0]?.startsWith('Working. big answered in'));
    // The request carried the typed key while the saved address is still empty, so the test used
    // the form's values and stored nothing.
    expect([sent, cfg().url]).toEqual([[`home Bearer ${KEY}`], '']);

    // With unsaved changes the back button stays on the page and asks. Only the yes saves and goes
    // on to the settings screen.
    await tap('#scr-ai .back-btn');
    expect([screen(), read('#cf-title')]).toEqual(['ai', ['Save your AI settings?']]);
    await tap('#cf-yes');
    expect(screen()).toBe('settings');
    // No name was typed, so the preset takes the host's, "home.test". The kind falls to "openai",
    // and a timeout of 0 means the usual wait.
    expect(cfg()).toMatchObject({
      ...HOME,
      presets: [{ name: 'home.test', ...HOME, kind: 'openai', timeoutS: 0 }],
    });

    // These are the places where a key could show beyond the settings record. They are searched as
    // one JSON string, so a key nested at any depth is found.
    const outside = [
      globals.HalcyraLog.text(),
      sandbox.setting('ui/phone/saved', 'api_config'),
      { ...localStorage },
      phone.providerInfo(),
    ];
    expect(JSON.stringify(outside)).not.toContain(KEY);
  });

  it('takes a newcomer from a local server to an answered text', async () => {
    const { provider } = await openForm();
    await fill('#set-url', LOCAL);
    await tap('#ai-connect');
    await until(() => shown('#pk-list').length > 0);
    // The first model offered is remembered, so that the last check can tell that the picked one,
    // and not some default, reached the chat request.
    const [model] = read('#pk-list .set-title');
    await tap('#pk-list .set-row', model);
    await tap('#set-save');
    await tap('#scr-ai .back-btn');
    await tap('#scr-settings .back-btn');
    await tap('.hub2-tile[data-app="list"]');
    await tap('#thread-list .row', 'Sora');
    // The answer has to be queued before Enter sends the message, or the request would not get
    // these words.
    provider.next({ texts: ['noodles'] });
    key(await fill('#msg-input', 'Lunch?'), 'Enter');
    await until(() => read('#msgs .bubble').some((text) => /noodles/i.test(text)));
    expect(provider.requests('reply')).toMatchObject([{ model }]);
  });

  it('keeps a pasted key when the panel opens anew, another Zoi is played or a seat opens', async () => {
    const { sandbox, phone, cfg } = await openForm({ provider: 'own', ...HOME });
    const { goHome, nav } = await import('../../chrome/nav');
    // Ten seconds go by before the page is opened again, so that redraws which come late have had
    // their chance to overwrite the field.
    const pasted = async () => {
      await pass(10_000);
      nav('ai');
      return shown<HTMLInputElement>('#set-key')[0]?.value;
    };
    await fill('#set-key', 'pasted');
    goHome();
    expect(await pasted()).toBe('pasted');
    sandbox.play(CAST.spouse);
    expect(await pasted()).toBe('pasted');
    phone.providerUse('cloud');
    await tap('#prov-own');
    // The field shows the pasted key while the record keeps the old one: surviving the switches
    // must not mean that it was saved.
    expect([await pasted(), cfg().key]).toEqual(['pasted', KEY]);
  });

  // Each row gives the provider's behaviour and the words that must follow "Test failed
  // (home.test). ". The first row puts the key into the error body, which gives the log check at
  // the end something to catch.
  it.each<[string, Step, string]>([
    [
      'a wrong key',
      { refuse: { status: 401, body: { error: { message: `${KEY} is unknown` } } } },
      'Your AI provider did not accept the key.',
    ],
    ['a wrong path', { refuse: { status: 404 } }, 'Your AI provider does not know this address or model'],
    [
      'a wrong model',
      { refuse: { status: 400 } },
      'The provider refused the test (HTTP 400). The model name',
    ],
    ['a server that is down', { hangUp: true }, 'Could not reach home.test.'],
    ['one that never answers', { holdAfter: 0 }, 'home.test took too long to answer'],
  ])('has words of its own for %s', async (_, step, words) => {
    const { provider, globals } = await openForm({ provider: 'own', ...HOME, timeoutS: 10 });
    provider.usually(step);
    await tap('#ai-test');
    await until(() => shown('#set-status.bad').length > 0);
    expect(read('#set-status')[0]).toContain(`Test failed (home.test). ${words}`);
    expect(globals.HalcyraLog.text()).not.toContain(KEY);
  });

  it('tests a connection once at a time, and another one although a server hangs', async () => {
    // The long timeout keeps the first test from ending by itself, so only the second test can
    // take its place.
    const { provider, sent } = await openForm({ provider: 'own', ...HOME, timeoutS: 1800 });
    provider.next({ holdAfter: 0 });
    await tap('#ai-test');
    // The second tap finds the same connection under way and returns at once, so one request is
    // sent. Once the address has changed, the connection differs and the new test replaces the old
    // one.
    await tap('#ai-test');
    expect([sent.length, read('#ai-test')]).toEqual([1, ['Testing...']]);
    await fill('#set-url', LOCAL);
    await tap('#ai-test');
    await until(() => shown('#set-status.good').length > 0);
    // Now the held answer of the first test comes in. It is no longer the test under way, so the
    // status must go on naming localhost:8000.
    provider.release();
    await pass(1000);
    expect([sent.length, read('#ai-test'), read('#set-status')[0]]).toEqual([
      2,
      ['Test connection'],
      expect.stringContaining('(localhost:8000)'),
    ]);
  });

  it('says nothing of a test once another saved provider is in use', async () => {
    const presets = ['A', 'B'].map((name) => ({ name, ...HOME, model: name }));
    const { provider } = await openForm({ provider: 'own', ...HOME, model: 'A', presets });
    // The refusal comes after 3000 ms, while the preset is changed after about 500. The wait of
    // 5000 puts the check behind the late answer, which must not replace "Saved."
    provider.next({ refuse: { status: 401 }, waitMs: 3000 });
    shown('#ai-test')[0]?.click();
    await pass(500);
    await tap('#preset-list .set-row');
    await tap('#picker .set-row', 'B');
    await pass(5000);
    expect(read('#ai-test, #set-status')).toEqual(['Test connection', 'Saved.']);
  });

  it('renames with Save, and keeps the original with Save as new', async () => {
    const { cfg } = await openForm({
      provider: 'own',
      ...HOME,
      presets: [
        { name: 'Home', ...HOME },
        { name: 'Mine 2', url: 'x' },
      ],
    });
    await fill('#set-name', 'Mine');
    await tap('#set-save');
    // Two clicks close together must add one preset. "Home" has become "Mine" and moved to the
    // end; with "Mine" and "Mine 2" taken, the copy is named "Mine 3".
    shown('#set-save-new')[0]?.click();
    await tap('#set-save-new');
    expect(cfg().presets?.map(({ name }) => name)).toEqual(['Mine 2', 'Mine', 'Mine 3']);
    expect(read('#set-status')).toEqual(['Saved as a new preset, "Mine 3", and in use.']);
  });

  it('never takes a key that was saved for https to http, and says when a typed one travels openly', async () => {
    const { cfg, provider } = await openForm({ provider: 'own', ...HOME });
    // The host is the same and only the encryption is gone, which is enough to empty both the
    // saved key and the field.
    await fill('#set-url', 'http://home.test/v1');
    await tap('#set-save');
    expect([cfg().url, cfg().key, shown<HTMLInputElement>('#set-key')[0]?.value]).toEqual([
      'http://home.test/v1',
      '',
      '',
    ]);
    // A key typed for the http address itself is kept, since the player chose it for that address,
    // but the status has to warn.
    await fill('#set-key', KEY);
    await tap('#set-save');
    expect([cfg().key, read('#set-status')[0]]).toEqual([KEY, expect.stringMatching(/travels unencrypted/)]);

    // For a known provider the http address is saved as https with its capitals kept, so the
    // warning no longer applies.
    await fill('#set-url', 'http://API.openai.com');
    await tap('#set-save');
    expect([cfg().url, read('#set-status')[0]]).toEqual([
      'https://API.openai.com',
      expect.not.stringMatching(/unencrypted/),
    ]);
    expect(provider.requests()).toEqual([]);
  });

  it('takes a saved key to no other provider when the address is cleared', async () => {
    const { cfg } = await openForm({ provider: 'own', url: 'https://proxy.test', kind: 'anthropic' });
    await fill('#set-url', `https://${HOSTS.openrouter}/api`);
    await fill('#set-key', KEY);
    await tap('#set-save');
    await fill('#set-url', '');
    await tap('#set-save');
    // The empty address must stay empty. If a default were filled in here, it would belong to
    // another provider than the one the key was typed for.
    expect(cfg().url).toBe('');
  });

  it("speaks the usual way to a home server that is typed after a known provider's address", async () => {
    const { cfg } = await openForm({ provider: 'own', url: `https://${HOSTS.gemini}/v1beta` });
    // The local address comes twice: first after a gemini address and then after an anthropic one.
    // Each time the kind must fall back to "openai" instead of staying as the last save left it.
    for (const [url, kind] of [
      [LOCAL, 'openai'],
      [`https://${HOSTS.anthropic}`, 'anthropic'],
      [LOCAL, 'openai'],
    ] as const) {
      await fill('#set-url', url);
      await tap('#set-save');
      expect(cfg()).toMatchObject({ url, kind });
    }
  });

  it('lets the player leave without a question who only picked the service that is ticked', async () => {
    // The picked kind equals the saved one, so the form counts as unchanged and the back button
    // asks nothing.
    await openForm({ provider: 'own', url: `https://${HOSTS.anthropic}`, kind: 'anthropic' });
    await tap('#ai-kind');
    await tap('#picker .set-row', 'Anthropic');
    await tap('#scr-ai .back-btn');
    expect(screen()).toBe('settings');
  });

  // All four controls use the typed address, so each has to refuse it before anything is saved.
  // "localhost:11434" fails because it has no scheme.
  it.each(['#set-save', '#ai-test', '#ai-connect', '#model-choose'])(
    'refuses an address without http:// at %s',
    async (control) => {
      const { cfg } = await openForm();
      await fill('#set-url', 'localhost:11434');
      await tap(control);
      expect([cfg().url, read('#set-status')]).toEqual([
        '',
        ['The address should start with http:// or https://'],
      ]);
    },
  );

  it('lists saved providers that have no name, and uses the right one without what was typed for the last', async () => {
    // The cast is needed because the names are missing. Each preset goes by its place, so HOME,
    // which is live, shows as "Provider 2".
    const presets = [{ url: LOCAL, model: 'small' }, HOME] as Preset[];
    const { cfg, phone } = await openForm({ provider: 'own', ...HOME, presets });
    expect(read('#preset-list .set-title')).toEqual(['Provider 2']);
    await fill('#set-model', 'typed for this one');
    await tap('#preset-list .set-row');
    await tap('#picker .set-row', 'Provider 1');
    expect([cfg().url, read('#preset-status')]).toEqual([LOCAL, ['Now using "Provider 1".']]);
    expect(shown<HTMLInputElement>('#set-model')[0]?.value).toBe('small');
    // An active preset must match the live model. The new model therefore has to reach the preset
    // too: if it stayed at "small", no preset would match and none would show as in use.
    phone.providerSetModel('big');
    expect(read('#preset-list .set-title')).toEqual(['Provider 1']);
    expect(phone.providerInfo().options.find(({ active }) => active)).toMatchObject({
      name: 'Provider 1',
      model: 'big',
    });
  });

  it('deletes one saved provider and no other, here and from the phone', async () => {
    // The presets differ in name alone, so a deletion that went by address, key or model would
    // take others with it.
    const presets = ['A', 'B', 'C', 'D'].map((name) => ({ name, ...HOME }));
    const { cfg, phone } = await openForm({ provider: 'own', ...HOME, presets });
    await tap('#preset-list .set-row');
    shown('#pk-list .row-btn')[1]?.click();
    await tap('#cf-yes');
    expect(cfg().presets).toEqual([presets[0], presets[2], presets[3]]);
    // With B gone, C has moved up to place 1, which is why its id is "preset:1:C".
    phone.providerDelete('preset:1:C');
    expect(cfg().presets).toEqual([presets[0], presets[3]]);
  });

  it("hides an official provider's address, and keeps a typed one under a kind without its own", async () => {
    await openForm();
    const pick = async (name: string) => {
      await tap('#ai-kind');
      await tap('#picker .set-row', name);
    };
    await pick('Anthropic');
    expect([shown('#set-url-row').length > 0, shown('#ai-timeout-row').length > 0]).toEqual([false, false]);
    await pick('Other self-hosted');
    expect([
      read('#ai-kind-value'),
      shown('#set-url-row').length > 0,
      shown('#ai-timeout-row').length > 0,
    ]).toEqual([['Other self-hosted'], true, true]);
  });

  it('brings the own provider back whole after a time on the service', async () => {
    const own = { ...HOME, kind: 'gemini', timeoutS: 300 } as const;
    const { cfg } = await openForm({ provider: 'own', ...own, cloud: { key: 'service-key' } });
    expect(read('#prov-cloud-sub')).toEqual(["Nimbla's own AI."]);
    await tap('#prov-cloud');
    // The live fields now hold the service's key and model, and the whole own provider, with its
    // kind and timeout, waits under `own`.
    expect(cfg()).toMatchObject({ provider: 'cloud', key: 'service-key', model: 'nimbla-chat', own });
    await tap('#prov-own');
    await tap('#scr-ai .back-btn');
    expect(cfg()).toMatchObject({ provider: 'own', ...own });
  });

  it.each<[string, () => unknown]>([
    ['goes back', () => tap('#scr-ai .back-btn')],
    ['closes the panel', async () => (await import('../gamephone/view/panel')).closePanel()],
  ])('leaves the service in use when the player only looks at an own provider and %s', async (_, leave) => {
    const { cfg } = await openForm({ provider: 'cloud', cloud: { key: 'service-key' } });
    await tap('#prov-own');
    // The tap does switch to the own provider. As no address was given, leaving has to bring the
    // service and its key back, by either way out.
    expect(cfg().provider).toBe('own');
    await leave();
    expect(cfg()).toMatchObject({ provider: 'cloud', key: 'service-key' });
  });
});

it.each<[string, Step]>([
  ['still owes an answer', { texts: ['late'], holdAfter: 0 }],
  ['has refused, and would be asked again later', { refuse: 'outage' }],
])('asks the provider that the player goes over to at once, where the last one %s', async (_, step) => {
  const presets = [{ name: 'Spare', url: LOCAL, key: '', model: 'small' }];
  const settings = { provider: 'own', ...HOME, timeoutS: 1800, presets } as const;
  const { provider, phone, sent, globals } = await start(settings);
  const { threads } = globals.HalcyraHost;
  // The first step is for the home host and the second for the local one, as they share the queue.
  provider.next(step, { texts: ['noodles'] });
  threads.send(SORA, 'Lunch?');
  await until(() => sent.length > 0);
  await pass(2000);
  phone.providerUse('preset:0:Spare');
  await pass(3000);
  // Three seconds after the switch the new host has been asked, and the old one not a second time.
  expect(sent).toEqual([`home Bearer ${KEY}`, 'local']);
  provider.release();
  await pass(20_000);
  // After the release the text "late" must not turn up: the question is followed directly by the
  // new host's answer.
  expect(threads.get(SORA)?.msgs.slice(-2)).toMatchObject([{ t: 'Lunch?' }, { t: 'noodles' }]);
});

it('shows the message limit and the outage of the service only while the service is in use', async () => {
  const { phone, maker } = await openForm({ provider: 'cloud', cloud: { key: 'service-key' } });
  const { setLimit, clearLimit } = await import('../../ai/failures/limits');
  // 600 seconds give the "10 min" in the line below. The limit itself stays set while the own
  // provider is in use; it is just not shown.
  setLimit(600);
  const told = () => [read('#status-text').join(), phone.serviceStatus().limit > 0];
  const limited = ['Message limit reached · resets in 10 min', true];
  expect(told()).toEqual(limited);
  await tap('#prov-own');
  expect(told()).toEqual(['', false]);
  await tap('#prov-cloud');
  expect(told()).toEqual(limited);

  clearLimit();
  maker.set({ health: 'down' });
  phone.open('status');
  await until(() => read('#status-text').join() === 'Nimbla AI is not answering right now');
  phone.open('ai');
  await tap('#prov-own');
  // An answer to a check may still come in after the switch. The provider is read again at that
  // moment, so the outage line must not return.
  await pass(500);
  expect(read('#status-text')).toEqual([]);
});

describe('while the service comes into use', () => {
  const SPARE = { url: LOCAL, key: '', model: 'small' };
  // Each way starts a change, lets the service take over through `switchAway`, and then completes
  // the change, so that it works on settings that have moved underneath it.
  const ways: Record<string, (switchAway: () => unknown) => Promise<unknown>> = {
    async 'a preset is picked'(switchAway) {
      await tap('#preset-list .set-row');
      switchAway();
      await tap('#picker .set-row', 'Spare');
    },
    async 'the form is saved'(switchAway) {
      await fill('#set-name', 'Mine');
      await tap('#scr-ai .back-btn');
      switchAway();
      await tap('#cf-yes');
    },
    async 'an old backup of the settings is restored'(switchAway) {
      switchAway();
      const { settingsPatch } = await import('../../screens/data/backup-rules');
      const { door } = await import('../../core/door');
      door.cfg.update(settingsPatch({ url: SPARE.url, model: SPARE.model }, door.cfg.get()));
    },
  };

  it.each(Object.keys(ways))('%s: the own provider is in use, and gets no service key', async (way) => {
    const presets = [
      { name: 'Home', ...HOME },
      { name: 'Spare', ...SPARE },
    ];
    const { phone, cfg, sent } = await openForm({
      provider: 'own',
      ...SPARE,
      presets,
      cloud: { key: 'service-key' },
    });
    await ways[way]?.(() => phone.providerUse('cloud'));
    const { chat } = await import('../../ai/queue');
    void chat(cfg(), [{ role: 'user', content: 'hi' }], { tag: 'test' });
    await pass(2000);
    // A bare "local" shows that no key was sent. A change that put in only the address would have
    // left the service's key live beside it.
    expect([sent, cfg().provider]).toEqual([['local'], 'own']);
  });
});

describe('the paired phone', () => {
  // Only the same host over https keeps the key; capitals and path do not matter. In the third
  // address home.test stands behind the #, so the host is other.test. Another port and plain http
  // lose the key as well.
  it.each([
    ['https://HOME.test/v1/other', true],
    ['https://other.test', false],
    ['https://other.test#@home.test', false],
    ['https://home.test:8443/v1', false],
    ['http://home.test/v1', false],
  ])('naming %s gets the saved key sent along: %s', async (url, kept) => {
    const { phone, cfg, sent } = await start({ provider: 'own', ...HOME });
    void phone.providerTest({ id: 'own', url });
    void phone.providerModels({ url });
    await pass(5000);
    // An "other " with a space after it means that a header was sent, as a request without a key
    // is recorded as "other" alone.
    expect(sent.filter((line) => line.startsWith('other ') || (!kept && line.includes(KEY)))).toEqual([]);
    phone.providerSavePreset({ url });
    expect([cfg().key, cfg().presets?.[0]?.key]).toEqual(kept ? [KEY, KEY] : ['', '']);
  });

  it('saves the preset that its page shows with its own key, though the game has switched meanwhile', async () => {
    const spare = { name: 'Spare', url: 'https://other.test', key: 'sk-spare', model: 'a' };
    const { phone, cfg } = await start({
      provider: 'own',
      ...HOME,
      presets: [{ name: 'Home', ...HOME }, spare],
    });
    // Only the model is given. Address and key must come from the preset named in `was`, not from
    // the live home provider.
    phone.providerSavePreset({ name: 'Spare', was: 'Spare', model: 'b' });
    expect(cfg()).toMatchObject({ url: spare.url, key: 'sk-spare', model: 'b' });
    expect(cfg().presets).toMatchObject([HOME, { ...spare, model: 'b' }]);
  });

  it("is not undone by Save on the game's page, which stands open meanwhile", async () => {
    const { phone, cfg } = await openForm({
      provider: 'own',
      ...HOME,
      presets: [
        { name: 'Home', ...HOME },
        { name: 'Old', url: LOCAL },
      ],
    });
    await fill('#set-name', 'Mine');
    phone.providerSavePreset({ name: 'Home', was: 'Home', model: 'new', key: 'sk-new' });
    // Saving "Home" moved it to the end of the list, so "Old" now stands at place 0.
    phone.providerDelete('preset:0:Old');
    expect(read('#preset-list .set-title')).toEqual(['Home']);
    await tap('#set-save');
    // The player typed only a name, so Save may change only that and must take key and model as
    // the phone left them.
    expect(cfg()).toMatchObject({ key: 'sk-new', presets: [{ name: 'Mine', key: 'sk-new', model: 'new' }] });
  });

  it("leaves the own provider its model when it picks one of the service's, which the game no longer uses", async () => {
    const presets = [{ name: 'Home', ...HOME }];
    const { phone, cfg } = await start({ provider: 'own', ...HOME, presets, cloud: { key: 'service-key' } });
    expect(phone.providerSetModel('nimbla-altavo')).toBe(true);
    expect(cfg()).toMatchObject({ ...HOME, presets, cloud: { model: 'nimbla-altavo' } });
  });

  it("does not have the key that was typed on the game's page sent to another provider's address", async () => {
    const { phone, sent } = await openForm({ provider: 'own', ...HOME });
    await fill('#set-key', 'sk-for-home');
    phone.providerSavePreset({ url: 'https://other.test/v1', key: 'sk-other', name: 'Other' });
    await tap('#ai-test');
    await until(() => sent.length > 0);
    expect(sent).toEqual(['other Bearer sk-other']);
  });

  it('takes no key to the service that was typed for a preset which is gone', async () => {
    const { phone, sent } = await start({ provider: 'cloud', cloud: { key: 'service-key' }, own: HOME });
    void phone.providerTest({ id: 'preset:0:Gone', key: 'sk-typed' });
    void phone.providerModels({ id: 'preset:0:Gone', key: 'sk-typed' });
    await pass(2000);
    // With the preset gone, both requests fall back to the own provider that is kept aside, and
    // not to the service in use.
    expect(sent).toEqual(['home Bearer sk-typed', 'home Bearer sk-typed']);
  });

  it('hears at a test that what it typed is no address', async () => {
    const { phone } = await start({ provider: 'own', ...HOME });
    expect(await phone.providerTest({ id: 'own', url: 'localhost:11434' })).toMatchObject({
      ok: false,
      why: 'The address should start with http:// or https://',
    });
  });

  it('finds a preset by its name, wherever it stands, and leaves the service for it', async () => {
    const presets = [
      { name: 'Spare', url: 'https://other.test' },
      { name: 'Work: 2', ...HOME },
    ];
    const { phone, cfg } = await start({ provider: 'cloud', cloud: { key: 'k' }, presets });
    // An id without a name and one with an unknown name are refused. The third has the wrong place
    // but a known name, which itself holds a colon, so the name must be read whole.
    expect(['preset:5', 'preset:0:Gone', 'preset:0:Work: 2'].map(phone.providerUse)).toEqual([
      false,
      false,
      true,
    ]);
    expect(phone.providerSetModel('small')).toBe(true);
    expect(cfg()).toMatchObject({ provider: 'own', ...HOME, model: 'small' });
    expect(phone.providerInfo().options.filter(({ active }) => active)).toMatchObject([
      { id: 'preset:1:Work: 2', host: 'home.test' },
    ]);
  });

  it('may hand over a service key, which ends the wait in line, but not an address', async () => {
    const { phone, cfg } = await start({
      provider: 'cloud',
      cloud: { key: 'old', tier: 'Old' },
      linkWait: { token: 't' },
    });
    phone.providerCloudSave({ key: 'new', url: 'https://other.test', model: 'x' });
    // The service's record is replaced as a whole: the old tier goes, and the address and model
    // that were sent are left out.
    expect([cfg().cloud, cfg().key, cfg().linkWait]).toEqual([{ key: 'new' }, 'new', null]);
  });
});

it('wakes the service once for a start, a load and typing close together, and again after the gap', async () => {
  const { ai, globals, sandbox } = await start({});
  const wakes = () => ai.requests().filter((body) => JSON.stringify(body).includes('"content":"hi"')).length;
  sandbox.loadSave('park');
  await pass(10_000);
  for (const why of ['typing', 'switch']) globals.HalcyraWarm(why);
  // The start, the load and both calls fall within about 250 seconds and share one wake; the next
  // typing is past the gap.
  await pass(240_000);
  expect(wakes()).toBe(1);
  globals.HalcyraWarm('typing');
  await pass(1000);
  expect(wakes()).toBe(2);
});
