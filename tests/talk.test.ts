/*
 * Drives the talk between the player and the Zoi through the app, with the AI's answers queued
 * beforehand. The tests send texts, then poll until the screen or the save shows the outcome. They
 * cover a burst, a repeated id, and a save or a Zoi that changes while an answer is under way.
 */
import { expect, it } from 'vitest';
import { CAST, type RunningGame } from './support/game';
import { sitDown } from './support/player';

async function inTalk() {
  const { game, player } = await sitDown();
  await player.openApp();
  await player.tapTile('VELLADM');
  return { game, player };
}

/**
 * Reads the talk kept under `CAST.played`, whoever is being played now, so the swap test can look
 * at the chat left behind. A save without that talk gives an empty list.
 */
async function savedTexts({ sandbox }: RunningGame): Promise<string[]> {
  const talks = (await sandbox.savedState()).hcTalk as Record<string, { msgs: { t: string }[] }> | undefined;
  return talks?.[CAST.played]?.msgs.map(({ t }) => t) ?? [];
}

it('answers a burst once, with a tapback, and remembers what the player pins', async () => {
  const { game, player } = await inTalk();
  await game.ai.next(
    { texts: ['Hello, Robin'], fields: { react: 'love' } },
    { texts: ['I will not forget'] },
  );
  await player.say('Hi Mina');
  await player.say('My cat is called Soup');
  await player.sees(player.thread, ['> Hi Mina', expect.stringMatching(/Soup \[.+\]$/), '< Hello, Robin']);

  await player.tapText('Soup');
  await player.choose('Remember');
  await player.say('Do keep that in mind');
  await player.waitForAnswer();
  // Three texts make two requests: the first answers both opening texts, and the second carries
  // the pinned line in its first message. A third would mean that the burst was answered text by
  // text.
  const [, second, third] = await game.ai.requests('reply');
  expect(second?.messages[0]?.content).toContain('Robin said: "My cat is called Soup"');
  expect(third).toBeUndefined();
});

it('takes a text once under its id, and announces the answer on the hub', async () => {
  const { game, player } = await sitDown();
  await player.openApp();
  await game.ai.next({ texts: ['Right here'] });
  const send = () => game.app.evaluate("HalcyraChat.talkSend('Are you there?', null, 'mabc123')");
  await send();
  await send();
  await player.sees(() => savedTexts(game), ['Are you there?', 'Right here']);
  expect(await player.banner()).toContain('Right here');
  expect(await player.read('#hub-talk-last, #badge-talk')).toEqual(['1', 'Right here']);
  await player.tapTile('VELLADM');
  await player.back();
  expect(await player.read('#badge-talk')).toEqual([]);
});

it('keeps an answer out of another save, and asks again when its own is back', async () => {
  const { game, player } = await inTalk();
  await game.ai.next({ texts: ['Too late'], holdAfter: 0 }, { texts: ['Back again'] });
  await player.say('Hi Mina');
  // The save changes only once the answer is held; otherwise it could land before the change and
  // the test would prove nothing.
  await player.sees(async () => (await game.ai.status()).held, 1);
  await game.sandbox.loadSave('holt');
  await game.ai.release();
  await player.waitOutAnyAnswer();
  expect([await savedTexts(game), await player.thread()]).toEqual([[], []]);

  await game.sandbox.loadSave('park');
  await player.sees(() => savedTexts(game), ['Hi Mina', 'Back again']);
});

it("lets an answer land in its own Zoi's chat after a swap", async () => {
  const { game, player } = await inTalk();
  await game.ai.next({ texts: ['Still Mina'] });
  await player.say('Hi Mina');
  await game.sandbox.play(CAST.spouse);
  await player.sees(() => savedTexts(game), ['Hi Mina', 'Still Mina']);
  // The Zoi now played has gained neither history nor an unread mark.
  expect(await game.app.evaluate('[HalcyraChat.historyLength(), HalcyraChat.unread()]')).toEqual([0, false]);
});
