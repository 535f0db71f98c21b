/*
 * Takes one companion phone through a call from both sides. It first rings Sora, talks and finds
 * the lines again under Recent, then has her ring in and answers. The voice is checked at the
 * handset, where the text to speak and its mood arrive apart.
 */
import { expect, it } from 'vitest';
import { SORA } from './support/cast';
import { gameForTest } from './support/vitest';

it('calls a friend, hears the streamed answer, finds the call in Recent, and answers a ring', async () => {
  const game = await gameForTest({ settings: { playerName: 'Robin', tourSeen: true, textFirst: false } });
  const { app, handset } = await game.companion();
  await expect.poll(() => handset.vault('key')).not.toBe('');
  // The mood tag is cut in two on purpose: '[hap' and 'py] Bye ' must still give the mood happy
  // and the words 'Bye now!', with no bracket shown or spoken.
  await game.ai.next({ kind: 'call', raw: ['[hap', 'py] Bye ', 'now!'] });
  await app.evaluate(`HalcyraCall.callContact('${SORA}', 'Sora')`);
  await app.click('#cl-ptt');
  await app.waitForSelector('.ac-listening');
  await handset.say('Goodbye!');
  // The first click began the listening, and this one ends it once the words have been said.
  await app.click('#cl-ptt');
  await app.click('#cl-recent .set-row');
  expect(await app.locator('#cg-lines .cl-line').allInnerTexts()).toEqual(['Goodbye!', 'Bye now!']);
  expect(await handset.spoken()).toMatchObject([{ text: 'Bye now!' }]);
  expect(await handset.calls('speakLiveAdd')).toMatchObject([{ text: 'Bye now!', mood: 'happy' }]);

  await game.app.evaluate('HalcyraHost.cfg.update({ zoiCalls: true })');
  await game.sandbox.play(Number(SORA));
  await app.waitForSelector('#lock');
  await app.evaluate('HalcyraAskConfirm({})');
  // dispatchEvent sends the click straight to the button, without the checks for visibility and
  // cover that click() makes.
  await game.page.locator('button', { hasText: 'Have them ring' }).dispatchEvent('click');
  // Answer pulses, so it never stands still for an ordinary click.
  await app.click('#ring .cl-green', { force: true });
  expect(await app.innerText('#cl-lines .zoi')).toContain("it's me");
});
