/*
 * Checks when the app's icon and panel are on the screen beside the game's own phone. A test
 * starts a game with play, moves it with sandbox levers and mouse clicks, and waits for the next
 * state with viewBecomes, phoneBecomes and their like. The view's rectangle is the common measure:
 * NOTHING while the app is hidden, TILE_BOX while its icon shows. The tests in the describe block
 * run twice, since the app has to work without its Lua half too.
 */
import { describe, expect, it } from 'vitest';
import { PHONE_AREA } from '../sandbox/game/smartphone';
import type { Sandbox } from '../sandbox/globals';
import { CAST } from './support/game';
import {
  eventually,
  iconShows,
  NOTHING,
  ON_ICON,
  openApp,
  panelStandsAlone,
  phoneBecomes,
  play,
  screenBecomes,
  TILE_BOX,
  viewBecomes,
} from './support/stepped-game';

const IN_TOWN = [900, 700] as const;

const withoutLua = (sandbox: Sandbox) => sandbox.setLua(false);

describe.each([
  ['with', undefined],
  ['without', withoutLua],
])('%s the Lua half', (half, before) => {
  it('the icon takes the free slot, opens the panel, and is there again after Back', async () => {
    const game = await play({ before });
    await viewBecomes(game, NOTHING);
    // Listens before the icon comes, so a stop on the way is caught. The rectangles are joined to
    // strings because a Set would take two equal arrays for different entries; a third place would
    // lengthen the list below.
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
    // A missing box becomes an empty object, so the test fails on the comparison and not with a
    // TypeError.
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
    // The phone starts to leave and the press follows in one script, so no frame can pass between
    // them.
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
  // Both calls run in one script, so the tap comes while the phone has only begun to move.
  await game.page.evaluate(() => {
    sandbox.phoneOut();
    sandbox.tapLuaIcon();
  });
  await panelStandsAlone(game);
});

it('a closed app writes nothing into the page while nothing changes', async () => {
  const game = await play({ before: withoutLua });
  const writesInTenSeconds = async () => {
    // The handle refers to the live array in the page, which the observer goes on filling; a plain
    // evaluate would return a copy that was still empty. A retry starts with a new observer and a
    // new array.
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
  // Pictures load in real time, so the quiet may begin a few rounds in.
  await eventually(game, writesInTenSeconds).toEqual([]);
  await iconShows(game);
  await eventually(game, writesInTenSeconds).toEqual([]);
});

it("a swap to a child closes the app, and the child's phone has no icon", async () => {
  const game = await play();
  await openApp(game);
  await game.sandbox.play(CAST.child);
  await viewBecomes(game, NOTHING);
  await eventually(game, () => game.sandbox.setting('lua_in', 'hide')).toBe('1');
  await game.sandbox.phoneOut();
  await phoneBecomes(game, 'out');
  // The view was NOTHING before the phone came out as well, so the icon gets a second in which it
  // could wrongly appear.
  await game.clock.runFor(1000);
  await viewBecomes(game, NOTHING);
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
  // An inline transform or opacity left over from the slide would show up here as text.
  const leftovers = () =>
    game.app
      .locator('#app-root, #panel, #game-x')
      .evaluateAll((all) => all.map(({ style }) => style.transform + style.opacity).join(''));
  await eventually(game, leftovers).toBe('');
  await screenBecomes(game, 'hub');
});
