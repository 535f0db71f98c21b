import { describe, expect, it } from 'vitest';
import { FREE_SLOT, PHONE_AREA } from '../sandbox/game/smartphone';
import type { Sandbox } from '../sandbox/globals';
import type { Target } from '../src/chrome/neighbours';
import type { Services } from '../src/core/services';
import { CAST, type GameOptions, type RunningGame } from './support/game';
import { gameForTest } from './support/vitest';

const NOTHING = [0, 0, 0, 0];
const TILE_BOX = [1732, 520, 64, 89];
const PANEL_BOX = [1464, 138, 374, 780];
const BANNER_BOX = [746, -10, 428, 158];
const ON_ICON = [FREE_SLOT[0] + 28, FREE_SLOT[1] + 28] as const;
const IN_TOWN = [900, 700] as const;

const PATIENCE = { timeout: 15_000, interval: 25 };

const withoutLua = (sandbox: Sandbox) => sandbox.setLua(false);

/** A player who has set everything up. */
const play = (options?: GameOptions) =>
  gameForTest({
    settings: {
      tourSeen: true,
      playerName: 'Sam',
      provider: 'own',
      url: 'http://127.0.0.1:9/v1',
      model: 'm',
    },
    ...options,
  });

const eventually = <T>(read: () => Promise<T>) => expect.poll(read, PATIENCE);

/** Waits until the game draws the view, and gives it clicks, in exactly this box. */
const viewBecomes = (game: RunningGame, box: number[]) =>
  eventually(async () => (await game.sandbox.view()).rect).toEqual(box);

const phoneBecomes = (game: RunningGame, where: 'out' | 'away') =>
  eventually(game.sandbox.phone).toEqual({ onScreen: where === 'out', sliding: false });

async function panelStandsAlone(game: RunningGame): Promise<void> {
  await viewBecomes(game, PANEL_BOX);
  await phoneBecomes(game, 'away');
  // Once a second look has begun, the app knows it too.
  const looks = async () => (await game.sandbox.commands('ui.list_windows')).length;
  const soFar = await looks();
  await eventually(looks).toBeGreaterThan(soFar + 1);
}

async function iconShows(game: RunningGame): Promise<void> {
  await game.sandbox.phoneOut();
  await viewBecomes(game, TILE_BOX);
}

const screenBecomes = (game: RunningGame, name: string) =>
  eventually(() => game.app.locator('.screen:visible').evaluateAll((all) => all.map(({ id }) => id))).toEqual(
    [`scr-${name}`],
  );

async function banner(game: RunningGame, target: Target): Promise<void> {
  await eventually(() => game.sandbox.commands('contacts.get_all')).not.toEqual([]);
  await game.app.evaluate((target) => {
    const request = { key: 'dm', app: 'dms', title: 'Sora', text: 'come over!', target };
    (globalThis as Partial<Services>).HalcyraPhone?.notify(request);
  }, target);
}

const FRIEND = { app: 'dms', id: String(CAST.bestFriend), zoi: String(CAST.played) } as const;

describe.each([
  ['with', undefined],
  ['without', withoutLua],
])('%s the Lua half', (half, before) => {
  it('the icon takes the free slot, opens the panel, and is there again after Back', async () => {
    const game = await play({ before });
    await viewBecomes(game, NOTHING);
    await game.page.evaluate(() => {
      const boxes = new Set<string>();
      Object.assign(window, { boxes });
      gamePage.game.signals.changed.on(() => boxes.add(sandbox.view().rect.join()));
    });
    await iconShows(game);
    // It never showed anywhere else while the phone slid in.
    expect(await game.page.evaluate(() => [...Reflect.get(window, 'boxes')])).toEqual([
      NOTHING.join(),
      TILE_BOX.join(),
    ]);
    expect(await game.app.isVisible('.tile-icon')).toBe(half === 'without');

    await game.page.mouse.click(...ON_ICON);
    await panelStandsAlone(game);
    expect(Object.values((await game.app.locator('#panel').boundingBox()) ?? {})).toEqual(PHONE_AREA);
    await game.page.click('#hud-skip');
    expect(await game.sandbox.now()).toMatchObject({ hour: 14 });

    await game.app.click('#game-x');
    await phoneBecomes(game, 'out');
    await viewBecomes(game, TILE_BOX);
  });

  it("the icon makes way for the game's apps, and every other click is the game's", async () => {
    const game = await play({ before });
    await iconShows(game);
    await game.page.mouse.click(ON_ICON[0] - 80, ON_ICON[1]);
    await viewBecomes(game, NOTHING);
    await game.sandbox.showPhoneApp(null);
    await viewBecomes(game, TILE_BOX);
    await game.page.mouse.click(...IN_TOWN);
    await phoneBecomes(game, 'away');
    await viewBecomes(game, NOTHING);
  });

  it('a press opens the panel although the phone is just being put away', async () => {
    const game = await play({ before });
    await iconShows(game);
    await game.app.evaluate(() => {
      (window.parent as typeof globalThis & Window).sandbox.phoneAway();
      for (const type of ['mousedown', 'mouseup', 'click'])
        document.getElementById('tile')?.dispatchEvent(new MouseEvent(type, { bubbles: true }));
    });
    await panelStandsAlone(game);
  });
});

it('a tap on the icon of a phone that still moves opens the panel where it comes to rest', async () => {
  const game = await play();
  await iconShows(game);
  await game.sandbox.phoneAway();
  await viewBecomes(game, NOTHING);
  await phoneBecomes(game, 'away');
  await game.page.evaluate(() => {
    sandbox.phoneOut();
    sandbox.tapLuaIcon();
  });
  await panelStandsAlone(game);
});

it('a closed app writes nothing into the page while nothing changes', async () => {
  const game = await play({ before: withoutLua, fakeClock: true });
  const writesInTenSeconds = async () => {
    await game.clock.runFor(10_000);
    const seen = await game.app.evaluateHandle(() => {
      const writes: string[] = [];
      const note = ({ target }: MutationRecord) =>
        writes.push(`${target.nodeName}#${(target as Element).id}`);
      const everything = { subtree: true, attributes: true, childList: true, characterData: true };
      new MutationObserver((records) => records.forEach(note)).observe(document, everything);
      return writes;
    });
    await game.clock.runFor(10_000);
    return seen.jsonValue();
  };
  expect(await writesInTenSeconds()).toEqual([]);
  await iconShows(game);
  expect(await writesInTenSeconds()).toEqual([]);
});

describe('a tapped banner', () => {
  it('takes out a phone that was never measured, and Back walks out the usual way', async () => {
    const game = await play();
    await banner(game, FRIEND);
    await viewBecomes(game, BANNER_BOX);
    await game.app.click('#banner');
    await panelStandsAlone(game);
    for (const screen of ['thread', 'list', 'hub']) {
      await screenBecomes(game, screen);
      await game.app.click('#game-x');
    }
    await viewBecomes(game, TILE_BOX);
  });

  it('opens the panel alone where the phone stood before a restart, as the Zoi it was for', async () => {
    const game = await play();
    await iconShows(game);
    await game.sandbox.play(CAST.spouse);
    await game.reload();
    await banner(game, FRIEND);
    await game.app.click('#banner');
    await panelStandsAlone(game);
    await screenBecomes(game, 'thread');
    expect([await game.sandbox.played(), await game.sandbox.commands('ui.click')]).toEqual([CAST.played, []]);
  });

  it('goes forward inside the open panel', async () => {
    const game = await play();
    await game.openApp();
    await banner(game, FRIEND);
    await game.app.click('#banner');
    await screenBecomes(game, 'thread');
    await game.app.click('#game-x');
    await screenBecomes(game, 'hub');
  });
});

it('a car closes the app and keeps it closed on every road, with its chats unread', async () => {
  const game = await play();
  const refusal = 'Nimbla stays closed while your Zoi is in a car.';
  await game.openApp();
  await game.sandbox.putInCar(CAST.played);
  await viewBecomes(game, NOTHING);

  await banner(game, FRIEND);
  await game.app.click('#banner');
  await iconShows(game);
  await game.page.mouse.click(...ON_ICON);
  await banner(game, FRIEND);
  await game.app.click('#banner');
  await eventually(game.sandbox.toasts).toEqual([
    "Nimbla doesn't allow texting and driving ;)",
    refusal,
    refusal,
    refusal,
  ]);
  expect(await game.app.getAttribute('#scr-thread', 'class')).toContain('hidden');

  await game.sandbox.play(CAST.spouse);
  await eventually(() => game.app.textContent('#scr-hub')).not.toContain('Mina Park');
  await game.openApp();
});

it("a swap to a child closes the app, and the child's phone has no icon", async () => {
  const game = await play();
  await game.openApp();
  await game.sandbox.play(CAST.child);
  await viewBecomes(game, NOTHING);
  await eventually(() => game.sandbox.setting('lua_in', 'hide')).toBe('1');
  await game.sandbox.phoneOut();
  await phoneBecomes(game, 'out');
  await game.page.waitForTimeout(1000);
  await viewBecomes(game, NOTHING);
});

it('the Smartphone menu opens the app, and closing the app ends the interaction', async () => {
  const game = await play();
  await game.sandbox.startInteraction();
  await panelStandsAlone(game);
  await screenBecomes(game, 'hub');
  // The watch must have seen the panel open.
  await game.sandbox.clearCommands();
  await eventually(() => game.sandbox.commands('interaction.get_current')).not.toEqual([]);
  await game.app.click('#game-x');
  await eventually(game.sandbox.interactions).toEqual([]);
});

it("a blocking screen that comes with the panel's slide leaves nothing behind", async () => {
  const game = await play();
  await iconShows(game);
  await game.app.evaluate(() => {
    (window.parent as typeof globalThis & Window).sandbox.raiseScreen('cutscene');
    document.getElementById('tile')?.click();
  });
  await viewBecomes(game, NOTHING);
  await game.sandbox.clearScreen();
  await panelStandsAlone(game);
  const leftovers = () =>
    game.app
      .locator('#app-root, #panel, #game-x')
      .evaluateAll((all) => all.map(({ style }) => style.transform + style.opacity).join(''));
  await eventually(leftovers).toBe('');
  await screenBecomes(game, 'hub');
});
