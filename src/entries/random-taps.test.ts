/*
 * Drives the whole app with seeded random taps, once in the game host and once in the phone host,
 * while mishaps such as cut links and changed saves strike between taps. letLoose picks from the
 * controls of the uppermost layer, checks that buttons have names and that screens can be left,
 * and regularly calls walkHome to prove that the ways out lead to the hub. Each test then asks
 * that enough different layers were seen and that the log holds no errors.
 */
import { expect, it } from 'vitest';
import {
  CAST,
  failWith,
  JUN,
  MINA,
  mouse,
  pass,
  screen,
  shown,
  startCompanion,
  startHost,
} from '../../tests/support/node';
import { pickOf, seededRnd } from '../chatkit/style/random';

/**
 * With a 5% chance per tap, 400 taps bring about 20 mishaps, enough to go through a list of seven
 * more than once.
 */
const TAPS = 400;
const HOME_EVERY = 50;
const TAPPABLE = 'button, [role="button"], .bubble, .row, .pf-value, .menu-item';
const WAYS_OUT = '.back-btn, .cf-btn, #pk-done';
/** Longer than any way home, the trail of cards included. */
const MOST_STEPS_HOME = 60;
/** The lock takes no tap until the new phone has loaded. */
const LOCK_MS = 1500;

/** The uppermost first. */
const LAYERS = ['.dialog', '#lock', '.menu-card', '.screen'];

/**
 * closest starts at the element itself, so a hidden class on it or on an ancestor hides it.
 */
const isShown = (element: Element): boolean => !element.closest('.hidden');

/**
 * flatMap keeps the order of LAYERS, so a shown dialog wins over the screen beneath it. Gives
 * undefined when nothing shows.
 */
const uppermost = (): HTMLElement | undefined =>
  LAYERS.flatMap((kind) => [...document.querySelectorAll<HTMLElement>(kind)]).find(isShown);

/** The lock screen is one control as a whole. */
const controlsOf = (layer: HTMLElement | undefined, kinds: string): HTMLElement[] =>
  layer?.id === 'lock' ? [layer] : [...(layer?.querySelectorAll<HTMLElement>(kinds) ?? [])].filter(isShown);

function press(target: HTMLElement | undefined): void {
  for (const type of ['mousedown', 'mouseup', 'click']) mouse(target ?? null, type);
}

const isNameless = (control: HTMLElement): boolean =>
  !control.textContent.trim() && !control.title && !control.getAttribute('aria-label');

/** The ways out must also lead home. A dialog's last button is the one that goes on; a menu is left by Back. */
async function walkHome(): Promise<void> {
  for (let steps = 0; steps < MOST_STEPS_HOME; steps++) {
    // Waiting comes before looking, so the previous press has taken effect by the time the layer
    // is judged.
    await pass(750);
    // The uppermost layer must be the hub itself. A dialog or menu lying over the hub still has to
    // be closed first.
    if (uppermost()?.id === 'scr-hub') break;
    // A layer without a way out of its own, such as a menu, falls back to the back button of the
    // shown screen.
    press(controlsOf(uppermost(), WAYS_OUT).at(-1) ?? shown('.screen .back-btn')[0]);
  }
  // The loop also ends when its steps run out, so this is where a dead end fails the test.
  expect([screen(), uppermost()?.id], 'where the ways out lead').toEqual(['hub', 'scr-hub']);
}

/** Taps whatever shows, and now and then lets the next mishap happen. Gives the screens that it came to. */
async function letLoose(seed: string, mishaps: (() => unknown)[]): Promise<Set<unknown>> {
  const chance = seededRnd(seed);
  const visited = new Set<string | undefined>();
  let happened = 0;
  for (let taps = 1; taps <= TAPS; taps++) {
    const top = uppermost();
    const waysOut = controlsOf(top, WAYS_OUT);
    // For the lock, controlsOf gives the lock itself whatever is asked for, so here the lock must
    // have a name too.
    const nameless = controlsOf(top, 'button').filter(isNameless);
    expect(
      nameless.map(({ outerHTML }) => outerHTML),
      'buttons without a name',
    ).toEqual([]);
    if (top?.matches('.dialog, .screen:not(#scr-hub)'))
      expect(waysOut, `a way out of ${top.id}`).not.toEqual([]);

    // The draws depend on what shows: without a way out the 0.2 draw is skipped. Adding or
    // removing a draw shifts all later choices for the same seed.
    press(pickOf(waysOut.length > 0 && chance() < 0.2 ? waysOut : controlsOf(top, TAPPABLE), chance()));
    // The list is used in turn, not at random: with seven mishaps, the eighth is the first again.
    // The result isn't awaited, so taps go on while a mishap is under way.
    if (chance() < 0.05) mishaps[happened++ % mishaps.length]?.();
    await pass(top?.id === 'lock' ? LOCK_MS : pickOf([20, 150, 400], chance()));
    visited.add(top?.id);
    if (taps % HOME_EVERY === 0) await walkHome();
  }
  // Because mishaps go in turn, a count of at least the list's length proves that each one ran.
  expect(happened, 'every mishap had its turn').toBeGreaterThanOrEqual(mishaps.length);
  return visited;
}

const errorsIn = (log: string): string[] => log.split('\n').filter((line) => line.includes(' ERROR '));

it('survives a random tapper in the game, through swaps, loads, refusals and cut links', async () => {
  const { sandbox, relay, openApp, pairPhone, globals } = await startHost();
  await openApp();
  await pairPhone();
  const visited = await letLoose('game', [
    () => sandbox.play(CAST.spouse),
    () => sandbox.refuse('*'),
    () => sandbox.loadSave('holt'),
    () => relay.levers.cut('game'),
    () => sandbox.loadSave('park'),
    () => sandbox.delay('relationships.list', 2000),
    () => sandbox.play(CAST.played),
  ]);
  expect(visited.size).toBeGreaterThan(8);
  expect(errorsIn(globals.HalcyraLog.text())).toEqual([]);
});

it('survives a random tapper on the phone, through swaps, loads, refusals and cut links', async () => {
  const { game, globals } = await startCompanion();
  // The save switches between S1 and S2 according to the current one, so each round of the list
  // really changes it.
  const visited = await letLoose('phone', [
    () => game.cut(),
    () => game.session({ ownerId: JUN, ownerName: 'Jun Park' }),
    () => game.setOpen(false),
    () => game.setOpen(true),
    () =>
      game.answer({
        'cfg.update': failWith('failed'),
        'provider.info': failWith('failed'),
        cli: failWith('failed'),
      }),
    () => game.session({ saveId: game.state.session.saveId === 'S1' ? 'S2' : 'S1' }),
    () => game.session({ ownerId: MINA, ownerName: 'Mina Park' }),
  ]);
  expect(visited.size).toBeGreaterThan(8);
  expect(errorsIn(globals.HalcyraLog.text())).toEqual([]);
});
