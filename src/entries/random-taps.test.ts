import { expect, it } from 'vitest';
import { CAST, mouse, pass, startCompanion, startHost } from '../../tests/support/node';
import { pickOf, seededRnd } from '../chatkit/style/random';

const TAPS = 350;
const TAPPABLE = 'button, [role="button"], .bubble, .row, .pf-value, .menu-item';

const isShown = (element: Element | null): boolean =>
  !element || (!element.classList.contains('hidden') && isShown(element.parentElement));

/** Taps whatever shows, and now and then lets something happen. Gives the screens that it came to. */
async function letLoose(seed: string, mishaps: (() => unknown)[]): Promise<Set<unknown>> {
  const chance = seededRnd(seed);
  const visited = new Set<string | undefined>();
  const layers = ['.dialog', '.screen'].flatMap((kind) => [...document.querySelectorAll(kind)]);
  for (let taps = 0; taps < TAPS; taps++) {
    const top = document.querySelector('.menu-card') ?? layers.find(isShown);
    const controls = [...(top?.querySelectorAll<HTMLElement>(TAPPABLE) ?? [])].filter(isShown);
    const waysOut = controls.filter((control) => control.matches('.back-btn, .cf-btn, #pk-done'));
    const nameless = controls.filter(
      (one) =>
        one.matches('button') && !one.textContent.trim() && !one.title && !one.getAttribute('aria-label'),
    );
    expect(
      nameless.map(({ outerHTML }) => outerHTML),
      'buttons without a name',
    ).toEqual([]);
    if (top?.matches('.screen:not(#scr-hub)')) expect(waysOut, `a way out of ${top.id}`).not.toEqual([]);

    const pool = waysOut.length > 0 && chance() < 0.2 ? waysOut : controls;
    const target = pickOf(pool, chance()) ?? null;
    for (const type of ['mousedown', 'mouseup', 'click']) mouse(target, type);
    if (chance() < 0.04) pickOf(mishaps, chance())();
    await pass(pickOf([20, 150, 400], chance()));
    visited.add(top?.id);
  }
  return visited;
}

const errorsIn = (log: string): string[] => log.split('\n').filter((line) => line.includes(' ERROR '));

it('survives a random tapper in the game, through swaps, loads and refusals', async () => {
  const { sandbox, openApp, globals } = await startHost();
  await openApp();
  const visited = await letLoose('game', [
    () => sandbox.play(CAST.spouse),
    () => sandbox.play(CAST.played),
    () => sandbox.loadSave('park'),
    () => sandbox.refuse('*'),
    () => sandbox.delay('relationships.list', 2000),
  ]);
  expect(visited.size).toBeGreaterThan(8);
  expect(errorsIn(globals.HalcyraLog.text())).toEqual([]);
});

it('survives a random tapper on the phone, through cut links', async () => {
  const { game, globals } = await startCompanion();
  const visited = await letLoose('phone', [() => game.cut(), () => game.push({})]);
  expect(visited.size).toBeGreaterThan(8);
  expect(errorsIn(globals.HalcyraLog.text())).toEqual([]);
});
