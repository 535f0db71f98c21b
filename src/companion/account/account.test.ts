import { expect, it, vi } from 'vitest';
import { createScript } from '../../../sandbox/ai/script';
import { createMaker } from '../../../sandbox/maker/service';
import { pass, read, screen, shown, startCompanion, tap, until } from '../../../tests/support/node';
import { connectNetwork } from '../../../tests/support/node/network';
import { openPage } from '../../../tests/support/node/page';
import { freshRealm } from '../../../tests/support/node/realm';
import { CLOUD } from '../../ai/providers/cloud';
import { sleep } from '../../core/async';
import { cleanUsage } from '../../screens/account/rules/usage';
import type { providerPage } from './provider-page';

const NO_KEY_IN_GAME = {
  gameUp: () => true,
  gameKey: async () => ({ reached: true, keySet: false, dead: false }),
};

/** The phone's account page, with the test in the place of the game. */
async function pressConnect(game: Partial<typeof providerPage>) {
  freshRealm();
  openPage('src/phone.html');
  const maker = createMaker(createScript());
  connectNetwork({ [CLOUD.url]: maker.serve('ai') });
  await import('../../entries/phone');
  Object.assign((await import('./provider-page')).providerPage, NO_KEY_IN_GAME, game);
  (await import('../../chrome/nav')).nav('patreon');
  await pass(500);
  await tap('#pat-connect');
  return maker.levers;
}

it('shows nothing that it knew of a key once the game has another', async () => {
  const service = { kind: 'cloud', id: 'cloud', keySet: true, keyTag: 'old' };
  const strikes = { limit: 3, approved: 3, off: true, contact: '', strikes: [] };
  const news = { text: 'Your game is already linked', at: Date.now() };
  const { game, globals } = await startCompanion({
    stored: { hc_vk_tag: 'old', hc_pat_news: JSON.stringify(news) },
    before: (game) =>
      game.answer({ 'provider.info': { options: [service] }, strikes: { status: 200, body: strikes } }),
  });
  globals.HalcyraNav('patreon');
  await pass(800);
  expect(read('#pat-title, #pat-news')).toEqual(['Access turned off']);
  service.keyTag = 'new';
  game.answer({ strikes: { status: 200, body: { ...strikes, approved: 0, off: false } } });
  game.push({ keyTag: 'new' });
  await pass(500);
  expect(read('#pat-title, #pat-news')).toEqual(['Linked']);
});

it('says why the service has turned access off while the page shows', async () => {
  const info = { options: [{ kind: 'cloud', id: 'cloud', keySet: true, keyTag: 'k' }], keyDead: false };
  const strikes = { limit: 3, approved: 2, off: false, contact: '', strikes: [] };
  const { game, globals } = await startCompanion({
    before: (game) => game.answer({ 'provider.info': info, strikes: { status: 200, body: strikes } }),
  });
  globals.HalcyraNav('patreon');
  await pass(800);
  expect(read('#pat-title')).toEqual(['Linked']);
  Object.assign(info, { keyDead: true, keyReason: 'blocked' });
  Object.assign(strikes, { approved: 3, off: true });
  game.push({ status: { strikesOff: true } });
  await pass(500);
  expect(read('#pat-title')).toEqual(['Access turned off']);
});

it("offers the tier's models as soon as the game uses the service, and not while it is closed", async () => {
  const service = {
    kind: 'cloud',
    id: 'cloud',
    model: 'nimbla-chat',
    active: false,
    keySet: false,
    keyTag: '',
  };
  const { game, globals } = await startCompanion({
    before: (game) => game.answer({ 'provider.info': { options: [service] } }),
  });
  globals.HalcyraNav('patreon');
  await pass(800);
  expect(shown('#pat-model')).toEqual([]);
  Object.assign(service, { active: true, keySet: true, keyTag: 'new', tier: 'Nimbla AI Altavo' });
  game.push({ keyTag: 'new' });
  await pass(500);
  await tap('#pat-model-altavo');
  expect(game.sent('provider.model')).toEqual([{ model: 'nimbla-altavo' }]);
  game.setOpen(false);
  globals.HalcyraNav('settings');
  globals.HalcyraNav('patreon');
  await pass(800);
  expect([read('#pat-title'), shown('#pat-model')]).toEqual([['Linked'], []]);
});

it('checks no deletion request while the game is closed, and says so only until it is open', async () => {
  const service = { kind: 'cloud', id: 'cloud', keySet: true, keyTag: 'old' };
  const { game, globals } = await startCompanion({
    before: (game) => game.answer({ 'provider.info': { options: [service] } }),
  });
  globals.HalcyraNav('settings');
  await pass(800);
  game.setOpen(false);
  globals.HalcyraNav('mydata');
  await pass(800);
  expect(read('#pr-title, #pr-note')).toEqual(['Open the game on your PC to manage your data.']);
  game.answer({ privacy: { status: 200, body: { error: '', status: 'none' } } });
  game.setOpen(true);
  await pass(61_000);
  expect(read('#pr-title, #pr-note')).toEqual(['No request yet']);
});

it('loads the limits by itself once the game is open', async () => {
  const service = { kind: 'cloud', id: 'cloud', keySet: true, keyTag: 'old' };
  const usage = { status: 200, body: { messages: { used: 3, limit: 5 } } };
  const { game, globals } = await startCompanion({
    before: (game) => game.answer({ 'provider.info': { options: [service] }, usage }),
  });
  game.setOpen(false);
  await pass(1000);
  globals.HalcyraNav('patreon');
  await pass(800);
  expect(read('#us-note')).toEqual(['Open the game on your PC to see your limits.']);
  game.setOpen(true);
  await pass(1000);
  expect(read('#us-note, #us-msg-value')).toEqual(['3 of 5']);
});

it.each([true, false])(
  'asks a slow game once, and leaves the player where they have gone: answer %s',
  async (reached) => {
    const gameKey = vi.fn(() => sleep(6000).then(() => ({ reached, keySet: false, dead: false })));
    const maker = await pressConnect({ gameKey });
    await tap('#pat-connect');
    (await import('../../chrome/nav')).nav('settings');
    await pass(7000);
    expect([gameKey.mock.calls.length, screen(), shown('#cf-yes'), maker.requests()]).toEqual([
      1,
      'settings',
      [],
      [],
    ]);
  },
);

it.each([
  ['is closed', { gameUp: () => false }, '#cf-title', 'Open the game first'],
  [
    'does not answer',
    { gameKey: async () => ({ reached: false, keySet: false, dead: false }) },
    '#cf-msg',
    'Your game did not answer',
  ],
  [
    'has a working key',
    { gameKey: async () => ({ reached: true, keySet: true, dead: false }) },
    '#pat-news',
    'Your game is already linked',
  ],
])('starts no link while the game %s', async (_, game, where, words) => {
  const maker = await pressConnect(game);
  expect([screen(), read(where)[0], maker.requests()]).toEqual([
    'patreon',
    expect.stringContaining(words),
    [],
  ]);
});

it('offers a new link while the key in the game still runs but was replaced elsewhere', async () => {
  const body = cleanUsage({ replaced_until: Date.now() + 86_400_000 }, Date.now());
  await pressConnect({
    copyTag: () => 'tag',
    usage: async () => ({ status: 200, body }),
    gameKey: async () => ({ reached: true, keySet: true, dead: false }),
  });
  expect([screen(), shown('#link-start').length]).toEqual(['link', 1]);
});

it.each([
  ['takes it', () => Promise.resolve(), 'Nimbla AI is now in use.'],
  ['has gone', () => Promise.reject(new Error('offline')), 'Linked, but your game could not be reached'],
])('signs in by itself and hands the key to the game, which %s', async (_, save, words) => {
  const linkKey = vi.fn(save);
  const maker = await pressConnect({ linkKey });
  expect([shown('#link-phone-open').length, shown('#link-qr').length]).toEqual([1, 0]);
  maker.approve();
  await until(() => read('#link-text')[0]?.startsWith(words));
  expect(linkKey.mock.calls).toEqual([[expect.stringMatching(/^sk-/), 'Nimbla AI Cloud']]);
  // With a header of ours the phone's web view would ask for leave first, which these routes do not give.
  expect(maker.requests('/link/start')).toMatchObject([
    { client: '', path: expect.stringContaining('platform=phone') },
  ]);
  expect(JSON.stringify({ ...localStorage })).not.toContain('sk-');
});
