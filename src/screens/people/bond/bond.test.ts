/*
 * Runs the app in a test host and checks how the player's bond with their Zoi is asked for, shown
 * and edited. Taps drive the page and pass moves time on, so a delayed answer can be made to land
 * after a later action. Results are read from the page or from the brain that stores the bond.
 */
import { expect, it } from 'vitest';
import {
  brain,
  delayBrain,
  fill,
  MINA,
  pass,
  read,
  screen,
  shown,
  startHost,
  tap,
} from '../../../../tests/support/node';

async function openTalk(settings = {}) {
  const host = await startHost({ settings: { tourSeen: true, ...settings } });
  await host.openApp();
  await tap('.hub2-tile[data-app="halcyra"]');
  await pass(1000);
  return host;
}

async function reopenTalk(): Promise<void> {
  await tap('#scr-halcyra .back-btn');
  await tap('.hub2-tile[data-app="halcyra"]');
  await pass(1000);
}

/**
 * The start sheet counts as showing when its title is visible.
 */
const asks = () => shown('#pk-title').length > 0;

it('asks once how the player knows their Zoi, shows it on their card, and asks again after a reset', async () => {
  await openTalk();
  expect(read('#pk-title')).toEqual(['How do you know Mina?']);
  await tap('#pk-list .set-row', 'Close friends');
  await tap('#cf-yes');
  await pass(500);
  await reopenTalk();
  expect(asks()).toBe(false);

  await tap('#scr-halcyra .back-btn');
  await tap('.hub2-tile[data-app="you"]');
  await pass(1000);
  expect(read('#pf-bond-bars .rel-tier')).toEqual(['Close friend', 'No spark', 'No dealings']);

  await brain.HalcyraChat.bondReset?.(MINA);
  // The marks kept in memory outlive a reset of the stored bond, so they are dropped as well, or
  // the sheet would not come back.
  (await import('./asked')).bondAskAgain(MINA);
  await tap('#scr-profile .back-btn');
  await tap('.hub2-tile[data-app="halcyra"]');
  await pass(1000);
  expect(asks()).toBe(true);
});

it('asks again in another save, where the same id is somebody else', async () => {
  const { sandbox, openApp } = await openTalk();
  await tap('#pk-list .set-row', 'Close friends');
  await tap('#cf-yes');
  await pass(500);
  await reopenTalk();
  sandbox.loadSave('holt');
  await pass(15_000);
  // The load may leave another screen than the hub, and the tile below needs the hub.
  if (screen() !== 'hub') await openApp();
  await tap('.hub2-tile[data-app="halcyra"]');
  await pass(1000);
  expect(read('#pk-title')).toEqual(['How do you know Elias?']);
});

// Seventeen is the last age refused. An empty age means that none was given and counts as grown
// up.
it.each([
  ['17', false],
  ['18', true],
  ['', true],
])('offers a player aged "%s" to be a couple: %s', async (playerAge, offered) => {
  await openTalk({ playerAge });
  expect(read('#pk-list .set-title').includes('Together')).toBe(offered);
});

it('sets a custom start, and does not go back from a screen that the player has moved on to', async () => {
  await openTalk();
  await tap('#pk-list .set-row', 'Custom...');
  // Two steps of 5 make the 10 checked at the end.
  for (const _ of [1, 2]) await tap('#bs-bars [aria-label="More Friendship"]');
  // The answer takes 3000, so the player has gone back before it lands; the wait of 4000 then
  // covers it.
  delayBrain('HalcyraChat', 'bondSet', 3000);
  await tap('#bs-go');
  await tap('#cf-yes');
  await tap('#scr-bondcustom .back-btn');
  const movedTo = screen();
  await pass(4000);
  expect(screen()).toBe(movedTo);
  expect(await brain.HalcyraChat.bondGet?.(MINA)).toMatchObject({
    start: 'custom',
    stats: { Friendship: 10 },
  });
});

it('keeps the story that is being typed when the answer to a step comes late', async () => {
  const host = await startHost({ settings: { editFeelings: true } });
  await host.openApp();
  await tap('.hub2-tile[data-app="you"]');
  // The step is answered after 2000, by which time the story is being typed.
  delayBrain('HalcyraChat', 'bondEdit', 2000);
  const widths = () => shown('#pf-bond-bars .meter-fill').map(({ style }) => style.width);
  const before = widths();
  await tap('#pf-bond-bars [aria-label="More Friendship"]');
  const story = await fill('#pf-bond-bars textarea', 'Old classmates');
  await pass(3000);
  // It must be the same element, since a rebuilt box would have lost the focus and the words.
  expect(document.activeElement).toBe(story);
  expect(widths()).toHaveLength(3);
  // Keeping the box must not keep the old bars: the step still has to show.
  expect(widths()).not.toEqual(before);
  // Leaving the card ends the writing, which is what sends the story.
  await tap('#scr-profile .back-btn');
  await pass(3000);
  expect((await brain.HalcyraChat.bondGet?.(MINA))?.scenario).toBe('Old classmates');
});
