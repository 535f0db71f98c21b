/*
 * Runs the companion app against a pretend game: controls are tapped, time is let run, and then
 * the note line, the boxes and the requests sent are compared. The game answers from one info
 * object that the tests edit in place, which is how a change made on the PC is played. The phone
 * learns of such an edit when it reads the info again, for example after a push or when the page
 * is shown. Answers set later with game.answer take over from those given at the start.
 */
import { expect, it, vi } from 'vitest';
import { failWith, fill, pass, read, screen, shown, startCompanion, tap } from '../../../tests/support/node';
import { keyTag } from '../../ai/providers/cloud';
import { sleep } from '../../core/async';
import type { ProviderOption } from '../../core/records/provider-info';

/**
 * The service option carries the tag of this key and the game hands out the key itself, so the two
 * agree from the start.
 */
const KEY = 'sk-service-secret';

/**
 * Builds an option that is idle, without key, host or model, and named like its id. Whatever is in
 * more overrides that.
 */
const option = (id: string, kind: ProviderOption['kind'], more = {}): ProviderOption => ({
  ...{ id, kind, name: id, model: '', host: '', active: false, keySet: false },
  ...more,
});

/**
 * Opens the provider page with the given option in use. Presets get their name as id, so tests can
 * find them by either.
 */
async function start(inUse: string, ...presets: string[]) {
  const service = option('cloud', 'cloud', { model: 'nimbla-chat', keySet: true, keyTag: keyTag(KEY) });
  const info = {
    options: [service, option('own', 'custom'), ...presets.map((name) => option(name, 'preset'))],
  };
  // Looks up info.options at each call, so it also works on options that a test has added or
  // replaced. Exactly the option with that id ends up active.
  const use = ({ id }: { id: string }) => {
    for (const each of info.options) each.active = each.id === id;
    return { ok: true };
  };
  use({ id: inUse });
  const vault = { key: '' };
  // Plays the phone's key store over the vault object, so a test can read or empty the key
  // directly. Its apiCall answers with JSON text, while the game's usage answer holds an object.
  const NimblaSpeech = {
    keyStatus: vi.fn(async () => ({ set: vault.key !== '' })),
    keySet: async ({ value }: { value: string }) => Object.assign(vault, { key: value }),
    keyClear: async () => Object.assign(vault, { key: '' }),
    apiCall: vi.fn(async () => ({ status: 200, body: '{"messages":{"used":12,"limit":50}}' })),
  };
  const app = await startCompanion({
    plugins: { NimblaSpeech },
    // These are set before the app starts, because it may ask for them right away.
    before: (game) => game.answer({ 'provider.info': info, 'provider.use': use, 'voice.key': { key: KEY } }),
  });
  app.globals.HalcyraNav('provider');
  await pass(800);
  return { ...app, info, service, vault, plugin: NimblaSpeech, apiCall: NimblaSpeech.apiCall };
}

/**
 * An empty note gives an empty string here, which makes it easy to compare.
 */
const note = () => read('#pv-note').join();

// The count is taken after the page has opened, so that first read does not matter. Two switches
// follow each other closely, and two seconds later exactly one more read has been made.
it('switches at once, and reads the page once after a burst of switches', async () => {
  const { game } = await start('own');
  const before = game.sent('provider.info').length;
  await tap('#pv-cloud');
  expect([note(), read('#pv-cloud-model')]).toEqual(['Now using cloud.', ['Standard']]);
  await tap('#pv-own');
  await pass(2000);
  expect(game.sent('provider.info').length - before).toBe(1);
});

// The switch is drawn before the game has agreed, so a failure has to draw the service box again.
// A timeout leaves open whether the game took it, and the words say so.
it('shows the provider in use again when a switch gets no answer', async () => {
  const { game } = await start('cloud');
  game.answer({ 'provider.use': failWith('timeout') });
  await tap('#pv-own');
  expect([note(), shown('#pv-own-box, #pv-cloud-box').map(({ id }) => id)]).toEqual([
    'The game did not answer in time, so it may not have been saved.',
    ['pv-cloud-box'],
  ]);
});

// An own provider without a host is not set up, so leaving sends a second switch, back to the
// service. With a host it counts as a real choice and stays, so only the first switch is sent.
it.each([
  ['', ['own', 'cloud']],
  ['home.test', ['own']],
])('gives the service back after a look at an own provider with the host "%s": %j', async (host, used) => {
  const { game, globals, info } = await start('cloud');
  for (const option of info.options) if (option.id === 'own') option.host = host;
  globals.HalcyraProviderScreen.show();
  await pass(200);
  // A bare click, so that the page is left right after the switch has been asked for.
  shown('#pv-own')[0]?.click();
  await tap('.back-btn');
  expect(game.sent('provider.use').map(({ id }) => id)).toEqual(used);
});

// The way back cannot be sent while the game is closed, so own is still active five seconds later.
// It must be remembered and sent once the game opens, without another tap.
it('gives the service back once the game is there again, when it went away during the look', async () => {
  const { game, info } = await start('cloud');
  await tap('#pv-own');
  game.setOpen(false);
  await tap('.back-btn');
  await pass(5000);
  expect(info.options.find(({ active }) => active)?.id).toBe('own');
  game.setOpen(true);
  await pass(5000);
  expect(game.sent('provider.use').map(({ id }) => id)).toEqual(['own', 'cloud']);
});

// The host turns up in the game after the switch has settled, with no push to tell the phone.
// Leaving must still notice it and send no switch back.
it('leaves an own provider in use that was set up in the game during the look', async () => {
  const { game, info } = await start('cloud');
  await tap('#pv-own');
  await pass(2000);
  for (const option of info.options) if (option.id === 'own') option.host = 'home.test';
  await tap('.back-btn');
  await pass(1000);
  expect(game.sent('provider.use').map(({ id }) => id)).toEqual(['own']);
});

// Both answers take three seconds and the switch to B comes after half a second, so they arrive
// when A is no longer in use. The note must keep the words of the switch, no picker may open, and
// the button must have lost its dots.
it.each<[string, string, object]>([
  [
    '#pv-test',
    'Now using B.',
    { 'provider.test': () => sleep(3000).then(() => ({ ok: false, why: 'No.' })) },
  ],
  [
    '#pv-load',
    'Now using B.',
    { 'provider.models': () => sleep(3000).then(() => ({ ok: true, models: ['a-1', 'a-2'] })) },
  ],
])(
  '%s is about the provider shown, and says nothing once another is in use',
  async (button, words, answers) => {
    const { game } = await start('A', 'A', 'B');
    game.answer(answers);
    // Clicked without waiting, since the request has to be still open when the provider changes.
    shown(button)[0]?.click();
    await pass(500);
    expect(game.ops(/test|models/)).toHaveLength(1);
    await tap('#pv-presets .set-row');
    await tap('#picker .set-row', 'B');
    await pass(5000);
    expect([note(), shown('#picker'), read(button)]).toEqual([
      words,
      [],
      [expect.not.stringContaining('...')],
    ]);
  },
);

// A's test hangs for 20 seconds. Switching to B has to free the button at once, or the second tap
// would be ignored as a test under way.
it('tests the provider that was chosen while the last one still hangs', async () => {
  const { game } = await start('A', 'A', 'B');
  game.answer({ 'provider.test': ({ id }) => (id === 'B' ? { ok: false, why: 'No.' } : sleep(20_000)) });
  await tap('#pv-test');
  await tap('#pv-presets .set-row');
  await tap('#picker .set-row', 'B');
  await pass(1000);
  await tap('#pv-test', 'Test connection');
  // Longer than the 20 seconds of A's test, so its late answer has come too and must not replace
  // B's result.
  await pass(30_000);
  expect([note(), read('#pv-test')]).toEqual(['Test failed. No.', ['Test connection']]);
});

// Saving turns the own provider into preset A, so the active id changes during the test. That is
// still the provider being tested, unlike after a switch, so the result is said.
it('still says how the test went when the form was saved meanwhile', async () => {
  const { game, info } = await start('own');
  game.answer({
    'provider.test': () => sleep(3000).then(() => ({ ok: false, why: 'No.' })),
    'provider.savePreset': () => {
      // The game makes the new preset the only active one, which the page finds out when it reads
      // the info again.
      for (const each of info.options) each.active = false;
      info.options.push(option('A', 'preset', { active: true }));
      return { ok: true, name: 'A' };
    },
  });
  shown('#pv-test')[0]?.click();
  await pass(500);
  await tap('#pv-save');
  await pass(4000);
  expect([read('#pv-presets .set-title'), note()]).toEqual([['A'], 'Test failed. No.']);
});

// Both requests must name the provider on the page and carry the typed key. The address was not
// typed and goes as an empty text, which leaves the saved one standing.
it.each(['own', 'A'])(
  'tries what is typed on the provider that it shows, %s, whatever the game uses by now',
  async (id) => {
    const { game } = await start(id, 'A');
    await fill('#pv-key', 'sk-typed');
    await tap('#pv-test');
    await tap('#pv-load');
    const typed = { id, url: '', key: 'sk-typed' };
    expect([...game.sent('provider.test'), ...game.sent('provider.models')]).toMatchObject([typed, typed]);
  },
);

// The service goes by its name, but a preset with a host goes by that host. With the game closed a
// dash is shown, not the last name known.
it("names the game's provider of the moment under Troubleshooting", async () => {
  const { globals, game, info } = await start('cloud');
  // Goes through Settings anew each time, so every name is read from a freshly opened view.
  const named = async () => {
    globals.HalcyraNav('settings');
    await pass(800);
    await tap('#set-trouble-row');
    return read('#tr-ai').join();
  };
  expect(await named()).toBe('cloud');
  info.options = [option('Home', 'preset', { active: true, host: 'localhost:11434' })];
  expect(await named()).toBe('localhost:11434');
  game.setOpen(false);
  expect(await named()).toBe('-');
});

// The choice is changed in the info alone, as if made on the PC. The row is right on arrival, and
// a status push corrects it while it is on screen.
it('names on the Settings row what the player chose in the game meanwhile', async () => {
  const { game, globals, info } = await start('cloud');
  const choose = (id: string) => {
    for (const each of info.options) each.active = each.id === id;
  };
  choose('own');
  globals.HalcyraNav('settings');
  await pass(800);
  expect(read('#set-provider-value')).toEqual(['own']);
  choose('cloud');
  game.push({ status: { cloud: 'ok' } });
  await pass(100);
  expect(read('#set-provider-value')).toEqual(['cloud']);
});

// A refused save must not let the player leave, and the reason has to show. Once the game accepts,
// the same answer leads back to the hub.
it('asks before leaving, and stays until the game has saved', async () => {
  const { game } = await start('own');
  game.answer({ 'provider.savePreset': { ok: false, error: 'Give it a name.' } });
  // A local address brings up the timeout row, and the later remote one hides it again. The 300
  // typed in between must therefore not be sent.
  await fill('#pv-url', 'http://localhost:9000');
  await fill('#pv-timeout', '300');
  await fill('#pv-url', 'https://ai.example');
  await tap('.back-btn');
  await tap('#cf-yes');
  expect([screen(), note()]).toEqual(['provider', 'Give it a name.']);
  expect(game.sent('provider.savePreset')).toEqual([
    { url: 'https://ai.example', key: '', model: '', kind: 'openai', name: '', asNew: false, was: '' },
  ]);
  game.answer({ 'provider.savePreset': { ok: true } });
  await tap('.back-btn');
  await tap('#cf-yes');
  expect(screen()).toBe('hub');
});

// Follows one form through a reread, a switch made in the game, a save, a refusal and a switch
// made here. The boxes compared are address, key, model and name, in that order.
it('keeps what was typed while the page is read again, until it is saved or refused, or another provider chosen', async () => {
  const { game, globals, info } = await start('A', 'A', 'B');
  const reread = () => Promise.all([globals.HalcyraProviderScreen.show(), pass(200)]);
  const boxes = () => shown<HTMLInputElement>('#pv-own-box input').map(({ value }) => value);
  await fill('#pv-model', 'chosen');
  await fill('#pv-key', 'sk-for-a');
  // The game now reports another model, yet the reread must not overwrite the one that was typed.
  for (const option of info.options) option.model = 'old';
  await reread();
  expect(boxes()).toEqual(['', 'sk-for-a', 'chosen', 'A']);

  // The game moves to B, which has another host. The key typed for A is dropped so that it cannot
  // go to b.example, while the typed model may stay.
  for (const option of info.options) option.active = option.name === 'B';
  Object.assign(info.options.find(({ name }) => name === 'B') ?? {}, { host: 'b.example' });
  await reread();
  expect(boxes()).toEqual(['', '', 'chosen', 'B']);

  // The save carries the typed model and names B as the preset it changes. After it the box
  // follows the game again, which still says old.
  game.answer({ 'provider.savePreset': { ok: true } });
  await tap('#pv-save');
  expect(game.sent('provider.savePreset')).toMatchObject([{ key: '', model: 'chosen', name: 'B', was: 'B' }]);
  expect(boxes()).toEqual(['', '', 'old', 'B']);

  // Refusing to save throws the typing away for good: coming back shows an empty key box.
  await fill('#pv-key', 'sk-refused');
  await tap('.back-btn');
  await tap('#cf-no');
  expect(screen()).toBe('hub');
  globals.HalcyraNav('provider');
  await pass(800);
  expect(boxes()).toEqual(['', '', 'old', 'B']);

  // Choosing another provider on the phone drops what was typed for B, the model included.
  await fill('#pv-model', 'for B');
  await tap('#pv-presets .set-row');
  await tap('#picker .set-row', 'A');
  expect(boxes()).toEqual(['', '', 'old', 'A']);
});

// The own provider's host changes in the game without the phone being told. Save has to notice it
// first and send nothing, since the key was typed for the earlier address.
it('saves no key for the address of another provider that the game has switched to meanwhile', async () => {
  const { game, info } = await start('own');
  await fill('#pv-key', 'sk-for-the-old-one');
  for (const option of info.options) if (option.id === 'own') option.host = 'other.example';
  await tap('#pv-save');
  expect([game.sent('provider.savePreset'), note()]).toEqual([
    [],
    'Your game uses another provider by now. Look at it, then save again.',
  ]);
});

// The model in the box came from the game and was not typed, so it goes as an empty text. The
// second tap comes 300 ms after the first and must add no second request.
it('sends only what was changed, and a double tap on Save as new once', async () => {
  const { game, globals, info } = await start('A', 'A');
  for (const option of info.options) option.model = 'shown';
  globals.HalcyraProviderScreen.show();
  await pass(200);
  expect(shown<HTMLInputElement>('#pv-model')[0]?.value).toBe('shown');
  game.answer({ 'provider.savePreset': { ok: true, name: 'A 2' } });
  shown('#pv-save-new')[0]?.click();
  await pass(300);
  await tap('#pv-save-new');
  expect(game.sent('provider.savePreset')).toMatchObject([
    { key: '', model: '', name: 'A', asNew: true, was: '' },
  ]);
});

// Each row taps one control and checks the exact words. An empty set of answers tries the fallback
// texts. A closed game means that nothing was saved, while a timeout cannot promise that. The 1234
// ms of the first row are shown as 1.2 s.
it.each([
  [
    '#pv-test',
    { 'provider.test': { ok: true, ms: 1234, reply: 'hi' } },
    'Working. It answered in 1.2 s: "hi"',
  ],
  ['#pv-test', {}, 'Test failed. The test did not go through.'],
  ['#pv-load', {}, 'Could not load the model list. You can still type the model name.'],
  [
    '#pv-save',
    { 'provider.savePreset': failWith('game_offline') },
    'Could not reach the game. Nothing was saved.',
  ],
  [
    '#pv-save-new',
    { 'provider.savePreset': failWith('timeout') },
    'The game did not answer in time, so it may not have been saved.',
  ],
  [
    '#pv-save-new',
    { 'provider.savePreset': { ok: true, name: 'A 2' } },
    'Saved as a new preset, "A 2", and in use.',
  ],
  ['#pv-cloud', { 'provider.use': null }, 'That provider could not be switched to.'],
])('%s, answered with %j, says: %s', async (control, answers, words) => {
  const { game } = await start('own');
  game.answer(answers);
  await tap(control);
  expect(note()).toBe(words);
});

// An empty answer still counts as deleted; it takes a clear ok: false to refuse. The preset in use
// is the one deleted, and the phone must not send a switch of its own after it.
it.each([
  [null, 'Deleted "A".'],
  [{ ok: false }, 'That could not be deleted.'],
])('counts a provider as deleted unless the game says no: %j', async (answer, words) => {
  const { game } = await start('A', 'A');
  game.answer({ 'provider.delete': answer });
  await tap('#pv-presets .row-btn');
  await tap('#cf-yes');
  expect([note(), game.ops(/use/)]).toEqual([words, []]);
});

// The own box stays drawn from the last read, and tapping the service changes neither it nor the
// note. When the game is back, the note empties without a tap.
it('says that the game is closed, until it is back', async () => {
  const { game, globals } = await start('own');
  game.setOpen(false);
  globals.HalcyraProviderScreen.show();
  await pass(100);
  await tap('#pv-cloud');
  expect([note(), shown('#pv-own-box').length]).toEqual([
    'Open the game on your PC to see and change providers.',
    1,
  ]);
  game.setOpen(true);
  await pass(100);
  expect(note()).toBe('');
});

// Start-up fetches the key once. Two forced syncs at the same time share a single request, which
// makes two in all and not three.
it("keeps the vault in step with the game's key", async () => {
  const { game, globals, service, vault } = await start('cloud');
  expect([vault.key, game.sent('voice.key').length]).toEqual([KEY, 1]);
  await Promise.all([globals.HalcyraSyncVoiceKey(true), globals.HalcyraSyncVoiceKey(true), pass(100)]);
  expect(game.sent('voice.key')).toHaveLength(2);

  // A pushed tag that differs from the stored one makes the phone fetch the new key and keep its
  // tag beside it.
  service.keyTag = keyTag('sk-next');
  game.answer({ 'voice.key': { key: 'sk-next' } });
  game.push({ keyTag: service.keyTag });
  await pass(200);
  expect([vault.key, localStorage.hc_vk_tag]).toEqual(['sk-next', service.keyTag]);

  // The game has no key any more, so the phone must forget both the key and its tag.
  service.keySet = false;
  game.push({ keyTag: '' });
  await pass(200);
  expect([vault.key, localStorage.getItem('hc_vk_tag')]).toEqual(['', null]);
});

// The first status call never settles, so the first sync has to give up by itself, or it would
// block the second one 40 seconds later. Time is run alongside the syncs, as waiting for them
// alone would leave it standing.
it('fetches the key again after a vault that never answered', async () => {
  const { globals, vault, plugin } = await start('cloud');
  vault.key = '';
  plugin.keyStatus.mockReturnValueOnce(new Promise(() => {}));
  const syncs = [globals.HalcyraSyncVoiceKey(), pass(40_000).then(() => globals.HalcyraSyncVoiceKey())];
  await Promise.all([...syncs, pass(60_000)]);
  expect(vault.key).toBe(KEY);
});

// The link is refused and the unlink times out. Both calls must reject, and the old key must still
// be in the vault, because neither change is known to have happened.
it('changes the vault only after the game has taken a link or an unlink', async () => {
  const { game, globals, vault } = await start('own');
  const { linkKey, unlink } = globals.HalcyraProviderScreen;
  game.answer({ 'provider.cloudSave': { ok: false }, 'provider.unlink': failWith('timeout') });
  const [linked, unlinked] = await Promise.allSettled([linkKey('sk-next', 'Plus'), unlink(), pass(100)]);
  expect([linked.status, unlinked.status, vault.key]).toEqual(['rejected', 'rejected', KEY]);
});

// A new link would end the key the game may still hold. No answer, or keys still pending, leaves
// that open, so Connect has to stop with a message and stay on the page.
it.each([
  ['does not answer', failWith('timeout')],
  ['is still putting its keys back', { options: [option('cloud', 'cloud')], keysPending: true }],
])('starts no link, which would end the old key, while the game %s', async (_, answer) => {
  const { game, globals, service } = await start('own');
  service.keySet = false;
  globals.HalcyraNav('patreon');
  await pass(800);
  game.answer({ 'provider.info': answer });
  await tap('#pat-connect');
  expect([screen(), read('#cf-msg')]).toEqual(['patreon', ['Your game did not answer. Try again.']]);
});

// The game has no usage answer here, so the phone asks the service through the plugin. Showing the
// page again soon after asks neither of them a second time.
it('shows the usage of a pasted key, asking the service itself when the game cannot', async () => {
  const { game, globals, service, apiCall } = await start('cloud');
  expect(read('#pv-us-msg .set-value')).toEqual(['12 of 50']);
  globals.HalcyraProviderScreen.show();
  await pass(200);
  expect([game.sent('usage').length, apiCall.mock.calls.length]).toEqual([1, 1]);

  // Another tag makes the numbers of the old key void, so they are asked for again although little
  // time has passed. This time the game answers, and 0 of 90 shows that a zero counts as a number.
  service.keyTag = keyTag('sk-next');
  game.answer({ usage: { status: 200, body: { messages: { used: 0, limit: 90 } } } });
  game.push({ keyTag: service.keyTag });
  await pass(200);
  expect(read('#pv-us-msg .set-value')).toEqual(['0 of 90']);

  // A tier means that the key belongs to a membership, so the card goes away.
  service.tier = 'Plus';
  globals.HalcyraProviderScreen.show();
  await pass(200);
  expect(shown('#pv-usage')).toEqual([]);
});

// A pushed tag turns the open page to linked without leaving it. After the game closes, the page
// has to show the link and the limits from what the phone has kept.
it("follows the game's key on the account page, and still shows it and its limits once the game is closed", async () => {
  const { game, globals, service } = await start('cloud');
  service.keySet = false;
  globals.HalcyraNav('patreon');
  await pass(800);
  expect(read('#pat-title')).toEqual(['Not linked']);
  Object.assign(service, { keySet: true, keyTag: keyTag('sk-next') });
  game.push({ keyTag: service.keyTag });
  await pass(200);
  expect(read('#pat-title')).toEqual(['Linked']);

  game.setOpen(false);
  await tap('.back-btn');
  globals.HalcyraNav('patreon');
  await pass(800);
  expect(read('#pat-title, #us-msg-value')).toEqual(['Linked', '12 of 50']);
});

// The phone has already found the key good by its own usage question. The game's later word that
// the key is dead must win over that, and so must a place in line.
it("follows the game's word on the key and on a place in line, also after it has judged the key itself", async () => {
  const { game, globals, info } = await start('cloud');
  game.answer({ usage: { status: 200, body: { messages: { used: 1, limit: 5 } } } });
  // The info is changed before the push, because the push is what makes the phone read it.
  const hears = async (text: string, more: object) => {
    Object.assign(info, more);
    game.push({ status: { cloud: 'up', keyBanner: [{ id: 'key', text }] } });
    await pass(500);
  };
  globals.HalcyraNav('patreon');
  await pass(800);
  expect(read('#pat-title, #us-msg-value')).toEqual(['Linked', '1 of 5']);
  await tap('.back-btn');
  globals.HalcyraNav('settings');
  await pass(800);
  await hears('Ended', { keyDead: true, keyReason: 'membership_ended' });
  expect(read('#set-patreon-value')).toEqual(['Link needs renewing']);

  globals.HalcyraNav('patreon');
  await pass(800);
  await hears('In line', { linkWait: { waiting: true, position: 3 } });
  expect([read('#pat-title'), shown('#pat-connect')]).toEqual([['On the waitlist'], []]);
});

// While keys are pending, the missing key and the empty tag look just like an unlink. The page
// must stay linked and the vault must keep its key until the game has finished.
it('takes no key for lost that a game which has just started is still putting back', async () => {
  const { game, globals, info, service, vault } = await start('cloud');
  game.push({ keyTag: service.keyTag });
  globals.HalcyraNav('patreon');
  await pass(800);
  const hears = async (keysPending: boolean) => {
    Object.assign(info, { keysPending });
    Object.assign(service, { keySet: !keysPending, keyTag: keysPending ? '' : keyTag(KEY) });
    game.push({ keyTag: service.keyTag });
    await pass(500);
  };
  await hears(true);
  expect(read('#pat-title')).toEqual(['Linked']);
  await hears(false);
  expect([globals.HalcyraProviderScreen.cloudKeySet(), vault.key]).toEqual([true, KEY]);
});

// The stored tag is all the phone has to go by here, and it is enough to show the link but not the
// limits. Confirming Unlink changes nothing while the game is closed and explains why.
it('goes by its copy of the key when started with the game closed, and says that Unlink needs the game', async () => {
  const { globals } = await startCompanion({
    stored: { hc_vk_tag: keyTag(KEY) },
    before: (game) => game.setOpen(false),
  });
  globals.HalcyraNav('patreon');
  await pass(800);
  expect(read('#us-note')).toEqual(['Open the game on your PC to see your limits.']);
  await tap('#pat-again');
  await tap('#cf-yes');
  await pass(800);
  expect([read('#pat-title'), read('#cf-title')]).toEqual([['Linked'], ['The game is closed']]);
});

// With no AI ready, opening the chat list asks first, and saying yes leads to the provider page.
it('is where a chat leads while the game has no AI', async () => {
  const { game, globals } = await startCompanion();
  game.push({ aiReady: false });
  await pass(500);
  globals.HalcyraNav('list');
  expect(read('#cf-title')).toEqual(['Choose an AI first']);
  await tap('#cf-yes');
  expect(screen()).toBe('provider');
});
