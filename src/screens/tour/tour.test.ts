/*
 * Runs the whole tour inside a started app, in the game and on the phone, and judges it by what
 * the page shows and what is stored. Time is moved on with `pass`, so the waits are tied to the
 * machine's delays and its 350 ms tick. Starting positions and counts such as "15 of 20" follow
 * from the rows in steps.ts and change with them.
 */
import { describe, expect, it } from 'vitest';
import {
  pass,
  read,
  SORA,
  screen,
  shown,
  startCompanion,
  startHost,
  tap,
  until,
} from '../../../tests/support/node';

/**
 * Longer than one step change, whose two fades of 160 ms, settling of up to 380 ms and second
 * measuring after 90 ms come to 790 ms.
 */
const SETTLED_MS = 1200;
const asNewDevice = () => localStorage.removeItem('hc_tour');
/**
 * Clicks without a pause between them, so all but the first meet a tour that is already moving.
 * The wait leaves room for that change and the one jump that its queue adds.
 */
const press = (...buttons: string[]) => {
  for (const button of buttons) document.getElementById(`tour-${button}`)?.click();
  return pass(3 * SETTLED_MS);
};
/**
 * Undefined while the tour is hidden or over.
 */
const count = () => read('#tour-count')[0];

async function touring(from: number, options?: Parameters<typeof startHost>[0]) {
  const host = await startHost(options);
  await host.openApp();
  host.globals.HalcyraTour.start(from);
  await pass(SETTLED_MS);
  return { ...host, tour: host.globals.HalcyraTour };
}

describe('the first launch', () => {
  it.each([
    ['a new player', { state: {} }, '1 of 20'],
    ['a player with chats', {}, undefined],
    ['a player who saw it on the phone', { state: {}, settings: { tourSeen: true } }, undefined],
  ])('of %s', async (_, options, card) => {
    const host = await startHost({ ...options, before: asNewDevice });
    await host.openApp();
    await pass(2 * SETTLED_MS);
    expect(count()).toBe(card);
    // True in all three cases: the first start marks it, the second finds chats and marks it
    // without starting, and the third had it stored.
    expect(host.globals.HalcyraHost.cfg.get().tourSeen).toBe(true);
  });
});

describe('in the game', () => {
  it('counts up to three presses made during a change, and leaves nothing of an example behind', async () => {
    await touring(1);
    // The first press goes to the first step; the other two queue as -2, which stops at 0.
    await press('back', 'back', 'back');
    expect(count()).toBe('1 of 20');
    await press('next', 'back', 'next');
    expect(count()).toBe('2 of 20');
    // The first press moves from position 1 to 2, four more queue but are held to 3, and the jump
    // ends at 5, the sixth step.
    await press('next', 'next', 'next', 'next', 'next');
    expect([count(), read('.t-tapmenu .menu-text').length]).toEqual(['6 of 20 · Example', 4]);
    await press('next', 'skip');
    expect([count(), ...read('#cf-title')]).toEqual([undefined, 'Tutorial skipped']);
    expect(document.querySelectorAll('#tour-demo *')).toHaveLength(0);
  });

  it.each(['next', 'skip'])(
    'shows the own side for the key step, up to %s, and stores nothing',
    async (button) => {
      const { globals, sandbox } = await touring(13, { settings: { provider: 'cloud' } });
      const stored = () => [sandbox.setting('ui/phone/saved', 'api_config'), globals.HalcyraHost.cfg.get()];
      // Taken after the start, so the `tourSeen` that starting writes is not counted as a change.
      const before = structuredClone(stored());
      await press('next');
      expect([count(), shown('#ai-key-row, #prov-own-check').length, stored()]).toEqual([
        '15 of 20',
        2,
        before,
      ]);
      await press(button);
      expect([document.querySelectorAll('#own-box.hidden').length, stored()]).toEqual([1, before]);
    },
  );

  it('waits behind a closed panel, and ends without a word when the player has gone elsewhere', async () => {
    const { tour } = await touring(11);
    const [{ view }, { show }] = [await import('../../core/view'), await import('../../chrome/nav')];
    view.panelOpen = false;
    await pass(350);
    expect([tour.active(), tour.showing(), count()]).toEqual([true, false, undefined]);
    view.panelOpen = true;
    show('credits');
    // Three ticks on another screen take 1050 ms, just within the limit.
    await until(() => !tour.active(), SETTLED_MS);
    expect(shown('#tour, #confirm, #scr-hub')).toEqual([]);
  });
});

describe('on the phone', () => {
  it('previews the own provider without asking the game, and takes the system’s Back', async () => {
    const { game, globals } = await startCompanion();
    globals.HalcyraTour.start(14);
    await pass(SETTLED_MS);
    expect(shown('#pv-key-row')).toHaveLength(1);
    expect(globals.HalcyraTour.back()).toBe(true);
    await pass(SETTLED_MS);
    expect([count(), game.sent('provider.use')]).toEqual(['14 of 20', []]);
  });

  it('hides for a call and comes back at its step, and is not replayed over one', async () => {
    const { game, globals } = await startCompanion();
    const ring = (id: string) =>
      game.session({ incoming: { id, from: SORA, name: 'Sora', at: Date.now(), ms: 30_000 } });
    // Far past the end, so it is clamped to the last step.
    globals.HalcyraTour.start(99);
    await pass(SETTLED_MS);
    ring('first');
    await pass(400);
    expect(count()).toBeUndefined();
    expect(globals.HalcyraTour.back()).toBe(false);
    await tap('#ring .cl-red');
    await pass(350);
    expect([count(), ...read('#tour-next')]).toEqual(['20 of 20', 'Done']);
    ring('answered');
    await pass(400);
    await tap('#ring .cl-green');
    // More than three ticks on the call's screen, yet the tour survives: while it is paused,
    // strays are not counted.
    await pass(3000);
    expect([screen(), count()]).toEqual(['call', undefined]);
    globals.HalcyraBackPressed();
    await pass(SETTLED_MS);
    expect(count()).toBe('20 of 20');
    await press('next');
    await tap('#cf-yes');

    await tap('.hub2-tile[data-app="settings"]');
    ring('second');
    await pass(50);
    await tap('#set-replay-row');
    expect([count(), ...read('#cf-title')]).toEqual([undefined, 'You are in a call']);
  });
});
