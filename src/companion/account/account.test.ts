/*
 * Starts the phone app against a simulated game, and for linking also against a sandbox of the
 * maker's service, then lets time pass and reads what the page says. The linking cases go through
 * `pressConnect`, which stops just after the press, so that they can look at the screen and at the
 * requests that the game and the service received. Answers are changed before the push or press
 * that makes the app look again, or it would still find the old ones.
 */
import { expect, it } from 'vitest';
import { createScript } from '../../../sandbox/ai/script';
import { createMaker } from '../../../sandbox/maker/service';
import {
  failWith,
  pass,
  read,
  screen,
  shown,
  slowly,
  startCompanion,
  tap,
  until,
} from '../../../tests/support/node';
import type { OpAnswers } from '../../../tests/support/node/far-game';
import { CLOUD } from '../../ai/providers/cloud';
import { cleanUsage } from '../../screens/account/rules/usage';

/**
 * An empty tag stands for a game without a key: `infoWith('')` gives `keySet` false,
 * `infoWith('k')` gives true.
 */
const infoWith = (keyTag: string) => ({
  options: [{ kind: 'cloud', id: 'cloud', keySet: keyTag !== '', keyTag, tier: '' }],
});

interface Pressed {
  open?: boolean;
  /** The game's answers when the page opens, and those at the press. */
  first?: OpAnswers;
  answers?: OpAnswers;
}

/** The phone's account page, at the moment the player presses Connect. */
async function pressConnect({ open = true, first = {}, answers = {} }: Pressed) {
  const maker = createMaker(createScript());
  const phone = await startCompanion({
    services: { [CLOUD.url]: maker.serve('ai') },
    // `first` is spread last, so a case can replace the keyless game that the page otherwise opens
    // on.
    before: (game) => game.answer({ 'provider.info': infoWith(''), ...first }),
  });
  phone.game.setOpen(open);
  phone.globals.HalcyraNav('patreon');
  await pass(500);
  // Given only now, so the game can say something at the press that the page did not know when it
  // opened.
  phone.game.answer(answers);
  await tap('#pat-connect');
  await pass(100);
  return { ...phone, maker: maker.levers };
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
  // The prepared answer holds this very object, so the new tag needs no second `answer`. The
  // strikes below do, because the spread makes a new object of them.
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
  // Both objects change before the push, which only announces that something is different; the
  // reason is for the page to fetch.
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
  // Leaving and coming back opens the page afresh with the game closed: it still says that it is
  // linked, but offers no models.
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
  // In place before the game opens, so that the first check after that already finds an answer.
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
  // Closed before the page is first opened, so no limits can have been loaded for it. Nothing is
  // pressed after the game opens again, so the load has to come from the app.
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
    // At 6000 ms the answer is still on its way when the second press comes, about 100 ms after
    // the first.
    const slow = () => slowly(6000, reached ? { options: [] } : null);
    const { game, globals, maker } = await pressConnect({ answers: { 'provider.info': slow } });
    const asked = game.sent('provider.info').length;
    await tap('#pat-connect');
    globals.HalcyraNav('settings');
    await pass(100);
    // Counts from after the first press, so it covers just the second press and the move to
    // settings.
    const again = game.sent('provider.info').length - asked;
    // Outlasts the slow answer. Arriving late, it must not change the screen, open a dialog or
    // start a link, whether it is a list without options or null.
    await pass(7000);
    expect([again, screen(), shown('#cf-yes'), maker.requests()]).toEqual([1, 'settings', [], []]);
  },
);

it.each([
  ['is closed', { open: false }, '#cf-title', 'Open the game first'],
  [
    'does not answer',
    { answers: { 'provider.info': failWith('busy') } },
    '#cf-msg',
    'Your game did not answer',
  ],
  [
    'has a working key',
    { answers: { 'provider.info': infoWith('k') } },
    '#pat-news',
    'Your game is already linked',
  ],
])('starts no link while the game %s', async (_, game, where, words) => {
  // In each row the page opened on a game without a key, so the refusal rests on what the game is
  // or says at the press. The last row's key turned up in between.
  const { maker } = await pressConnect(game);
  expect([screen(), read(where)[0], maker.requests('/link/start')]).toEqual([
    'patreon',
    expect.stringContaining(words),
    [],
  ]);
});

it('offers a new link while the key in the game still runs but was replaced elsewhere', async () => {
  // The end of the old key lies one day ahead, 86,400,000 ms, so it still runs. Unlike the working
  // key above, it must not stop the player from linking again.
  const body = cleanUsage({ replaced_until: Date.now() + 86_400_000 }, Date.now());
  await pressConnect({ first: { 'provider.info': infoWith('k'), usage: { status: 200, body } } });
  expect([screen(), shown('#link-start').length]).toEqual(['link', 1]);
});

it.each([
  ['takes it', { ok: true }, 'Nimbla AI is now in use.'],
  ['has gone', failWith('game_offline'), 'Linked, but your game could not be reached'],
])('signs in by itself and hands the key to the game, which %s', async (_, saved, words) => {
  const { game, maker } = await pressConnect({ answers: { 'provider.cloudSave': saved } });
  await pass(500);
  // The phone cannot scan its own screen, so it gets a button to open the page and no QR code.
  expect([shown('#link-phone-open').length, shown('#link-qr').length]).toEqual([1, 0]);
  maker.approve();
  await until(() => read('#link-text')[0]?.startsWith(words));
  // The key is handed over exactly once in both rows, even when the game turns out to be gone.
  expect(game.sent('provider.cloudSave')).toEqual([
    { key: expect.stringMatching(/^sk-/), tier: 'Nimbla AI Cloud' },
  ]);
  // With a header of ours the phone's web view would ask for leave first, which these routes do not give.
  expect(maker.requests('/link/start')).toMatchObject([
    { client: '', path: expect.stringContaining('platform=phone') },
  ]);
  // Searches everything in local storage for the key's prefix, so a key left behind under any name
  // fails here, also after a failed handover.
  expect(JSON.stringify({ ...localStorage })).not.toContain('sk-');
});
