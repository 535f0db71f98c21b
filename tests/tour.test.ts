/** What only a real layout can show: the tour's ring and card, and the spell check's lines. */
import type { Frame, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { Services } from '../src/core/services';
import { gameForTest } from './support/vitest';

const PATIENCE = { interval: 1 };
const STEP_MS = 1200;

/** Runs in the app's frame. What is wrong with the step that shows, if anything. */
function faultsOfStep([host, at]: readonly ['game' | 'phone', number]): string[] {
  const { id, target, title } = (globalThis as unknown as Services).HalcyraTour.stepsFor(host)[at] ?? {};
  const boxOf = (selector = '') =>
    [...document.querySelectorAll(selector)]
      .map((one) => one.getBoundingClientRect())
      .find(({ width }) => width);
  const [panel, ring, card, lit] = ['#tour', '#tour-ring', '#tour-card', target].map(boxOf);
  if (!panel || !ring || !card || !lit) return [`${id}: something is missing`];
  const fits = (side: 'left' | 'top' | 'right' | 'bottom') => Math.abs(ring[side] - lit[side]) < 2;
  const rules = {
    'the card has its title': document.getElementById('tour-title')?.textContent === title,
    'the card has faded in': document.getElementById('tour-card')?.style.opacity === '1',
    'the ring fits': fits('left') && fits('top') && fits('right'),
    'the ring goes round all but a tall target': fits('bottom') || lit.height > panel.height / 2,
    'the card is in view': card.top >= panel.top && card.bottom <= panel.bottom,
    'the card is clear of the ring': at === 0 || card.top >= ring.bottom || card.bottom <= ring.top,
  };
  return Object.entries(rules).flatMap(([rule, holds]) => (holds ? [] : `${id}: not true that ${rule}`));
}

async function walk({ page, app }: { page: Page; app: Frame }, host: 'game' | 'phone', steps: number) {
  const eventually = <T>(read: () => Promise<T>) =>
    expect.poll(() => page.clock.runFor(STEP_MS).then(read), PATIENCE);
  await app.dispatchEvent('#set-replay-row', 'click');
  for (let at = 0; at < steps; at++) {
    await eventually(() => app.evaluate(faultsOfStep, [host, at] as const)).toEqual([]);
    await app.dispatchEvent('#tour-next', 'click');
  }
  await eventually(() => app.textContent('#cf-title')).toBe('Tutorial finished');
  expect(await app.isVisible('#scr-hub')).toBe(true);
}

it.each([
  ['full', 20],
  ['qb', 19],
] as const)('the %s edition’s tour points at every target in both hosts', async (edition, phoneSteps) => {
  const game = await gameForTest({ mode: { edition }, fakeClock: true, settings: { tourSeen: true } });
  await game.openApp();
  const phone = await game.companion();
  const connection = () =>
    game.app.evaluate(() => {
      const { provider, url, key, model } = (globalThis as unknown as Services).HalcyraHost.cfg.get();
      return [provider, url, key, model, document.getElementById('set-ai-value')?.textContent];
    });
  // The player's card was left on a tab that has not got the bars.
  await game.app.click('[data-app="you"]');
  await game.app.click('.pf-tab[data-tab="looks"]');
  await game.app.click('#scr-profile > .back-btn');
  await game.app.click('[data-app="settings"]');
  const before = await connection();

  await phone.page.clock.install();
  await walk(phone, 'phone', phoneSteps);
  await walk(game, 'game', 20);
  expect(await connection()).toEqual(before);
});

it('the wavy lines lie under their words in a wrapped, scrolled box', async () => {
  const game = await gameForTest({ fakeClock: true });
  await game.openApp();
  await game.app.click('[data-app="list"]');
  // A row is made anew when its portrait comes, and a press and release on two different rows is no click.
  await game.app.dispatchEvent('#thread-list .row', 'click');
  await game.app.fill('#msg-input', `${'we could all get some lunch together, '.repeat(8)}wierd right`);
  await expect
    .poll(() => game.clock.runFor(STEP_MS).then(() => game.app.isVisible('.sp-bad')), PATIENCE)
    .toBe(true);
  expect(await game.app.evaluate("document.getElementById('msg-input').scrollTop")).toBeGreaterThan(0);

  // The line takes no press, so this one lands on whatever word the box itself has there.
  await game.app.click('.sp-bad', { force: true });
  await game.app.click('.sp-chip >> text="weird"');
  expect(await game.app.inputValue('#msg-input')).toMatch(/together, weird right$/);
});
