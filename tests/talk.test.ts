import { expect, it } from 'vitest';
import { CAST, type RunningGame } from './support/game';
import { gameForTest } from './support/vitest';

const TALK_TILE = '[data-app="halcyra"]';
const THEIRS = '#messages-area .msg.them .bubble';

async function inTalk(): Promise<RunningGame> {
  const game = await gameForTest({ fakeClock: true });
  await game.openApp();
  await game.app.click(TALK_TILE);
  return game;
}

async function text({ app }: RunningGame, words: string): Promise<void> {
  await app.fill('#chat-input', words);
  await app.press('#chat-input', 'Enter');
}

/** Hurries the clock until `read` gives what is expected. */
const soon = <T>({ clock }: RunningGame, read: () => Promise<T>) =>
  expect.poll(() => clock.runFor(1000).then(read), { interval: 10, timeout: 30_000 });

async function savedTexts({ sandbox }: RunningGame, save?: 'park'): Promise<string[]> {
  const talks = (await sandbox.savedState(save)).hcTalk as
    | Record<string, { msgs: { t: string }[] }>
    | undefined;
  return talks?.[CAST.played]?.msgs.map(({ t }) => t) ?? [];
}

it('answers a burst once, with a tapback, and remembers what the player pins', async () => {
  const game = await inTalk();
  await game.ai.next(
    { texts: ['Hello, Robin'], fields: { react: 'love' } },
    { texts: ['I will not forget'] },
  );
  await text(game, 'Hi Mina');
  await text(game, 'My cat is called Soup');
  await soon(game, () => game.app.locator('#messages-area .msg.me .rx-badge').count()).toBe(1);
  expect(await game.app.locator(THEIRS).allInnerTexts()).toEqual(['Hello, Robin']);

  await game.app.click('#messages-area .bubble:has-text("Soup")');
  await game.app.click('.menu-item:has-text("Remember")');
  await text(game, 'Do keep that in mind');
  await soon(game, () => game.app.locator(THEIRS).count()).toBe(2);
  const [, second, third] = await game.ai.requests();
  expect(second?.messages[0]?.content).toContain('Robin said: "My cat is called Soup"');
  expect(third).toBeUndefined();
});

it('takes a text once under its id, and announces the answer on the hub', async () => {
  const game = await gameForTest({ fakeClock: true });
  await game.openApp();
  await game.ai.next({ texts: ['Right here'] });
  const send = () => game.app.evaluate("HalcyraChat.talkSend('Are you there?', null, 'mabc123')");
  await send();
  await send();
  await soon(game, () => savedTexts(game)).toEqual(['Are you there?', 'Right here']);
  expect(await game.app.textContent('#bn-text')).toBe('Right here');
  expect(await game.app.textContent('#hub-talk-last')).toBe('Right here');
  expect(await game.app.isVisible('#badge-talk')).toBe(true);
  await game.app.click(TALK_TILE);
  await soon(game, () => game.app.evaluate('HalcyraChat.unread()')).toBe(false);
});

it('keeps an answer out of another save, and asks again when its own is back', async () => {
  const game = await inTalk();
  await game.ai.next({ texts: ['Too late'], holdAfter: 0 }, { texts: ['Back again'] });
  await text(game, 'Hi Mina');
  await soon(game, async () => (await game.ai.status()).held).toBe(1);
  await game.sandbox.loadSave('holt');
  await game.ai.release();
  await game.clock.runFor(15_000);
  expect(await savedTexts(game)).toEqual([]);
  expect(await game.app.locator('#messages-area .msg').count()).toBe(0);

  await game.sandbox.loadSave('park');
  await soon(game, () => savedTexts(game)).toEqual(['Hi Mina', 'Back again']);
});

it("lets an answer land in its own Zoi's chat after a swap", async () => {
  const game = await inTalk();
  await game.ai.next({ texts: ['Still Mina'] });
  await text(game, 'Hi Mina');
  await game.sandbox.play(CAST.spouse);
  await soon(game, () => savedTexts(game)).toEqual(['Hi Mina', 'Still Mina']);
  expect(await game.app.evaluate('[HalcyraChat.historyLength(), HalcyraChat.unread()]')).toEqual([0, false]);
});
