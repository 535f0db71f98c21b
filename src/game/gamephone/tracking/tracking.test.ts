// @vitest-environment happy-dom
// The whole tracking against the simulated game on a fake clock: for what takes minutes, or exact timing.
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { execute } from '../../../../sandbox/game/execute';
import { createGame } from '../../../../sandbox/game/game';
import { createLevers } from '../../../../sandbox/game/levers';
import { runGame } from '../../../../sandbox/game/run';
import { SCREEN } from '../../../../sandbox/game/smartphone';
import { installModHost } from '../../../../sandbox/host/mod-host';
import { loadPage } from '../../../../tests/support/page';
import { $, isHidden } from '../../../core/basics/dom';
import type { Host } from '../../../core/host-env';

/**
 * Fires the due fake timers in order and lets promises settle between them, so that a look which
 * awaits an answer can go on to plan the next one.
 */
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms);

/**
 * Builds a fresh game and a fresh copy of the app for one test. `resetModules` comes before the
 * imports, so module state such as `view` starts anew, and the spread modules at the end are the
 * same instances that the installed code uses. The log is spied on before anything is installed,
 * so lines written during the installation are caught as well.
 */
async function boot() {
  const game = createGame();
  installModHost(globalThis as Host, game, (command, params) => execute(game, command, params), {
    root: $('app-root'),
    content: $('content'),
  })();
  runGame(game);
  vi.resetModules();
  const { log } = await import('../../../core/log');
  const info = vi.spyOn(log, 'info');
  (await import('../../session/owner')).installOwner();
  (await import('../install')).installGamePhone();
  (await import('../../../core/timers')).startTimers('game');
  return {
    game: createLevers(game),
    // Gives the data of each info line with exactly this message, in order, so a test can check
    // both the content and how often it was logged.
    logged: (line: string) =>
      info.mock.calls.filter(([, message]) => message === line).map(([, , data]) => data),
    ...(await import('../../../core/view')),
    ...(await import('../../../core/door')),
    ...(await import('../view/panel')),
    ...(await import('../diagnostics/icon-status')),
  };
}

let app: Awaited<ReturnType<typeof boot>>;

const sent = (command: string) => app.game.commands(command).length;
/**
 * The values saved under one key, oldest first. Repeats stay in, which is what lets a test prove
 * that something was told only once.
 */
const toldLua = (key: string) =>
  app.game.commands('uimod.cfg_save').flatMap(({ params }) => (params.key === key ? [params.value] : []));
const mouse = (type: string) => $('tile').dispatchEvent(new MouseEvent(type, { bubbles: true }));

/**
 * The 1.5 seconds let the phone arrive and the looks find it, after which the tile normally shows.
 */
async function phoneOut(): Promise<void> {
  app.game.phoneOut();
  await wait(1500);
}

async function openApp(): Promise<void> {
  await phoneOut();
  app.openPanel();
  await wait(2000);
}

// The fake clock must stand before `boot`, or the app's timers would run on the real one. The
// document outlives the modules of one test, so the listeners added to it are recorded and taken
// off again; otherwise the app of an earlier test would still react to events.
beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('innerWidth', 1920);
  const listening = vi.spyOn(document, 'addEventListener');
  localStorage.clear();
  loadPage();
  app = await boot();
  await wait(5000);
  return () => {
    for (const listener of listening.mock.calls) document.removeEventListener(...listener);
  };
});

afterEach(() => {
  vi.clearAllTimers();
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe('putting the phone away', () => {
  // The phone refuses to go for as long as the test runs. Twelve seconds leave room for more
  // presses than four, so the count shows that the app gives up and stays open beside the phone.
  it('presses its close button four times at most, and keeps the panel', async () => {
    app.game.refuse('ui.click', 'answer', { times: 'always' });
    await openApp();
    await wait(10_000);
    expect([sent('ui.click'), app.view.mode]).toEqual([4, 'panel']);
  });

  // A refused answer says nothing about the phone, so the tile has to outlast three seconds of
  // them.
  it('does not take a failed window list for a phone that has gone', async () => {
    await phoneOut();
    app.game.refuse('ui.list_windows', 'answer', { times: 'always' });
    await wait(3000);
    expect(app.view.mode).toBe('tile');
  });

  // The only click is refused, so the phone is still out after 500 ms. `returnToPhone` presses the
  // HUD button only when the phone is away, so the count stays at the one refused click.
  it('leaves the HUD button alone when Back comes before the phone has gone', async () => {
    await phoneOut();
    app.game.refuse('ui.click');
    app.openPanel();
    await wait(500);
    app.returnToPhone();
    await wait(2000);
    expect([sent('ui.click'), app.view.mode]).toEqual([1, 'tile']);
  });

  it('gives way when the player takes the phone out again', async () => {
    await openApp();
    await phoneOut();
    await wait(600);
    expect([app.view.panelOpen, app.view.mode]).toEqual([false, 'tile']);
  });
});

// Panel and corner button shrink by 1280 / 1920, so 1464 becomes 976, but the 12 pixel shadow of
// the button keeps its size. The top is 150 * 2/3 - 12 = 88, and the width is 1190.67 + 26.67 + 12
// - 976, rounded to 253.
it('keeps the panel in its place on the screen when the game changes its resolution', async () => {
  await openApp();
  vi.stubGlobal('innerWidth', 1280);
  Object.assign(SCREEN, { width: 1280 });
  // `SCREEN` is imported once for the whole file and `resetModules` does not renew it. Put back
  // here, it is right for the next test even when the expectation below fails.
  onTestFinished(() => void Object.assign(SCREEN, { width: 1920 }));
  await wait(1000);
  expect(app.game.view().rect).toEqual([976, 88, 253, 524]);
});

it('puts its tile in the free place although a look found the phone on its way in', async () => {
  app.game.setLua(false);
  await wait(500);
  await phoneOut();
  expect(app.game.view().rect).toEqual([1732, 520, 64, 89]);
});

// Silence differs from a refusal: the call stays open and holds back the looks behind it. So the
// phone has no tile after 2.5 seconds, and gets one only once the lost call has been given up.
it('starts looking again after an answer is lost', async () => {
  app.game.silence('ui.list_windows');
  await wait(1000);
  await phoneOut();
  expect(app.view.mode).toBe('none');
  await wait(15_000);
  expect(app.view.mode).toBe('tile');
});

describe('a press on the tile', () => {
  const opens = async () => {
    await wait(2000);
    return app.logged('phone away');
  };

  // The presses fall at 0, 80 and 160 ms, so the loop ends at 240 ms with the panel still closed,
  // and it is open at 250. The wait thus counts from the first press; if each press restarted it,
  // the panel would still be closed here. The late click must not count as a second opening.
  it('opens once when its release never comes, however often it is repeated', async () => {
    await phoneOut();
    for (let press = 0; press < 3; press++) {
      mouse('mousedown');
      await wait(80);
    }
    expect(app.view.panelOpen).toBe(false);
    await wait(10);
    expect(app.view.panelOpen).toBe(true);
    mouse('click');
    expect(await opens()).toMatchObject([{ opens: 1, refused: 0 }]);
  });

  // One press reaches the app twice, from the Lua half and from the page. The second report finds
  // `panelOpen` set, so `openPanel` returns before it counts another opening.
  it('opens once when the Lua half reports it before its release comes', async () => {
    await phoneOut();
    mouse('mousedown');
    app.game.tapLuaIcon();
    await wait(200);
    expect(app.view.panelOpen).toBe(true);
    mouse('click');
    expect(await opens()).toMatchObject([{ opens: 1 }]);
  });

  // No time passes between press and check: here the app may not wait for a release.
  it('opens at once under the cheat box', async () => {
    app.game.openWindow('cheatBox');
    await phoneOut();
    mouse('mousedown');
    expect(app.view.panelOpen).toBe(true);
  });
});

describe('a tap that the Lua half counted', () => {
  // A phone report for a phone whose left edge is at `x`, with the icon 268 pixels further right:
  // 1464 would give the usual slot at 1732. `taps` is a running count, so only a rise in it means
  // a new tap.
  const report = (x: number, taps: number) =>
    app.game.putSetting('lua_out', 'phone', `1,1,${x + 268},528,56,56,${x},158,352,760,0,${taps},${x}`);

  // A tap counted on the icon proves that the phone could be reached, so it outweighs what the
  // window list suggests.
  it('wins over a window that seems to cover the phone', async () => {
    await phoneOut();
    app.game.openWindow('otherMod');
    await wait(500);
    expect(app.view.mode).toBe('none');
    app.game.tapLuaIcon();
    await wait(500);
    expect(app.view.mode).toBe('panel');
  });

  // `openPanel` does nothing while `panelOpen` is set, and it stays set until the slide out has
  // ended. The tap therefore has to be kept until then. The phone being off the screen at the end
  // shows that the app really took its place again.
  it('opens the app again when it came while the panel was leaving', async () => {
    await openApp();
    // The look that first finds the phone out again finds the tap too.
    app.game.refuse('ui.list_windows', 'answer', { times: 2 });
    app.game.phoneOut();
    app.game.tapLuaIcon();
    await wait(4000);
    expect([app.view.mode, app.game.phone().onScreen]).toEqual(['panel', false]);
  });

  // The tap belongs to the opening that is already under way. Were it kept, the panel would cover
  // the phone as soon as the player came back to it.
  it('does not open the app a second time when it landed on the leaving phone', async () => {
    await phoneOut();
    app.openPanel();
    app.game.tapLuaIcon();
    await wait(3000);
    app.returnToPhone();
    await wait(3000);
    expect(app.view.mode).toBe('tile');
  });

  // The tap reaches the app after its phone has gone, and two minutes later the next phone must
  // come up with no panel over it.
  it('is spent when the phone is put away before the tap is reported', async () => {
    await phoneOut();
    app.game.phoneAway();
    await wait(300);
    app.game.tapLuaIcon();
    await wait(120_000);
    await phoneOut();
    expect(app.view.panelOpen).toBe(false);
  });

  it.each([
    ['only at the next opening', false],
    ['so late that an older report comes just after it', true],
  ])('is no new one when it was made on the tile and is reported %s', async (_, isSlow) => {
    const modeAfter = async (x: number, taps: number) => {
      report(x, taps);
      await wait(1500);
      return app.view.mode;
    };
    app.game.setLua(false);
    app.game.phoneOut();
    // One report does not settle the phone; the second, only a pixel away, does, and the tile
    // appears.
    expect([await modeAfter(1600, 0), await modeAfter(1601, 0)]).toEqual(['none', 'tile']);
    mouse('mousedown');
    mouse('click');
    if (isSlow) report(1600, 0);
    await wait(1000);
    app.returnToPhone();
    await wait(1000);
    // The rise from 0 to 1 is the tap that the page has already handled, so the tile stays. Only
    // the rise to 2 is a new tap and opens the panel.
    expect([await modeAfter(1602, 1), await modeAfter(1603, 2)]).toEqual(['tile', 'panel']);
  });

  // The jump from 1600 to 1500 shows a phone still in motion, so its tap is counted in the log but
  // opens nothing. The next phone reports the same count of 1, which is no new tap.
  it('is forgotten when the phone goes before it has settled', async () => {
    app.game.setLua(false);
    report(1600, 0);
    await phoneOut();
    report(1500, 1);
    await wait(130);
    app.game.phoneAway();
    await wait(60_000);
    report(1600, 1);
    await phoneOut();
    expect([app.logged('phone away'), app.view.panelOpen]).toMatchObject([
      [{ lua_taps: 1, opens: 0 }],
      false,
    ]);
  });
});

describe('the link with the Lua half', () => {
  // In order: the first tag is echoed, the swap sends `loading` and then the same tag again, and
  // the tag in force after the Lua half is back follows once. One echo too many would lengthen the
  // list.
  it('echoes each session tag once, and turns the ring for a swap', async () => {
    const first = app.game.setting('lua_out', 'session');
    app.game.play(102);
    await wait(15_000);
    app.game.setLua(true);
    await wait(11_000);
    expect(toldLua('ready')).toEqual([first, 'loading', first, app.game.setting('lua_out', 'session')]);
  });

  // The tile shows the number, capped at 99+, while the Lua half needs to know only whether there
  // is any. So going from 2 to 150 sends nothing, and going to 0 does.
  it('tells it only when its dot must come or go, and counts on the tile when it draws none', async () => {
    const badges: (string | null)[] = [];
    app.game.putSetting('lua_out', 'badge', 'off');
    await phoneOut();
    await wait(1000);
    for (const count of [2, 150, 0]) {
      app.door.threads.unreadCount = () => count;
      await wait(1000);
      badges.push(isHidden($('tile-badge')) ? null : $('tile-badge').textContent);
    }
    expect([badges, toldLua('unread')]).toEqual([
      ['2', '99+', null],
      ['0', '2', '0'],
    ]);
  });

  it('takes the report from its file, and asks the game only while the file has none', async () => {
    const file = { line: (): string | null => app.game.setting('lua_out', 'phone') ?? '', broken: false };
    const read = () => (file.broken ? Promise.reject(new Error('locked')) : Promise.resolve());
    const live = { read, phone: () => file.line(), played: () => '101', menu: () => false };
    vi.stubGlobal('HalcyraLiveFeed', { live });
    const asked = () => app.game.commands('uimod.cfg_load').some(({ params }) => params.key === 'phone');
    app.game.clearCommands();
    await phoneOut();
    expect([app.iconStatusText(), asked()]).toEqual(['Native (Lua running)', false]);

    // First the file cannot be read, then it can be read but holds no report. Either way the app
    // must turn to the game, and the icon still counts as native because the game answers.
    for (const trouble of [{ broken: true }, { broken: false, line: () => null }]) {
      Object.assign(file, trouble);
      app.game.clearCommands();
      await wait(5000);
      expect([app.iconStatusText(), asked()]).toEqual(['Native (Lua running)', true]);
    }
  });

  // The verdict takes time, so there is none yet when the phone has just come out. It is not final
  // either: a report that comes later turns it round. Matching against an array of one also fails
  // if the reason is logged twice.
  it('says which icon the player has, and once why it is not the native one', async () => {
    app.game.setLua(false);
    await phoneOut();
    expect(app.iconStatusText()).toBe('Not checked yet');
    await wait(60_000);
    expect(app.iconStatusLine()).toMatch(/own tile; the Lua half has not reported since the game started/);
    expect(app.logged('the Lua half never reported')).toMatchObject([
      { own_mount: expect.stringContaining('Halcyra_5C2E91A4') },
    ]);
    app.game.setLua(true);
    await wait(1000);
    expect(app.iconStatusText()).toBe('Native (Lua running)');
  });
});

it.each(['zoiCard', 'relationships'] as const)(
  '%s closes the panel only when it opens over it',
  async (name) => {
    await openApp();
    app.game.openWindow(name);
    await wait(1500);
    expect(app.view.panelOpen).toBe(false);

    // The window from before is still open when the menu opens the panel anew, and it must not
    // close it a second time.
    app.game.startInteraction();
    await wait(5000);
    expect(app.view.mode).toBe('panel');
  },
);

describe('the Smartphone menu', () => {
  // The entry stays in the game's queue after the panel is closed. Ten seconds give the checks
  // time to see it again, and they may neither cancel it nor take it for a new wish to open.
  it('cancels nothing while another action waits behind its entry, and does not open again', async () => {
    app.game.startInteraction();
    app.game.startInteraction('Cook_Dinner');
    await wait(5000);
    expect(app.view.mode).toBe('panel');
    app.closePanel();
    await wait(10_000);
    expect([app.view.panelOpen, sent('interaction.cancel')]).toEqual([false, 0]);
  });

  // With a file that says there is no entry, 31 seconds cost just two questions. Once the file
  // names one, the panel is open within three seconds.
  it('spares the game its questions until the report file names the entry', async () => {
    const menu = () => app.game.interactions().length > 0;
    const live = { read: async () => {}, phone: () => null, played: () => '101', menu };
    vi.stubGlobal('HalcyraLiveFeed', { live });
    app.game.clearCommands();
    await wait(31_000);
    expect(sent('interaction.get_current')).toBe(2);
    app.game.startInteraction();
    await wait(3000);
    expect(app.view.mode).toBe('panel');
  });

  // The gaps double from 6 seconds and stop at 30, where 48 would come next. They add up to 102,
  // so the 106 seconds leave four for the first question and end before a seventh.
  it('asks ever more rarely while the game does not answer', async () => {
    app.game.startInteraction();
    await wait(5000);
    app.game.refuse('interaction.get_current', 'answer', { times: 'always' });
    app.game.clearCommands();
    await wait(106_000);
    const times = app.game.commands('interaction.get_current').map(({ at }) => at / 1000);
    expect(times.slice(1).map((at, i) => at - (times[i] ?? 0))).toEqual([6, 12, 24, 30, 30]);
  });
});

it("drops a driver's late answer once another Zoi is played", async () => {
  await openApp();
  app.game.putInCar(101);
  app.game.clearCommands();
  app.game.delay('entity.reflect', 2000);
  // Waits until the question about the first Zoi is on its way. Its answer then takes two seconds
  // and so arrives after the swap, when it must neither close the panel nor show the car toast.
  while (sent('entity.reflect') === 0) await wait(100);
  app.game.play(102);
  await wait(5000);
  expect([app.view.panelOpen, app.game.toasts()]).toEqual([true, []]);
});

describe("the game's own screens", () => {
  // The slide lasts 420 ms, so after 300 it is still under way: the box is already empty while the
  // panel keeps its `translateX`. Later no transform or opacity may be left over, or the panel
  // would come back shifted or faded.
  it('hide a panel in mid-slide, and give it back at rest', async () => {
    await phoneOut();
    // The check looks on the full second.
    await wait(450);
    app.game.raiseScreen('popup');
    app.openPanel();
    await wait(300);
    expect([app.game.view().rect, $('panel').style.transform]).toEqual([
      [0, 0, 0, 0],
      expect.stringContaining('translateX'),
    ]);
    app.game.clearScreen();
    await wait(2000);
    const leftovers = ['app-root', 'panel', 'game-x'].map(
      (id) => $(id).style.transform + $(id).style.opacity,
    );
    expect([app.game.view().rect, leftovers.join('')]).toEqual([[1464, 138, 374, 780], '']);
  });

  // The field loses its focus, so typing goes to the game while the app is hidden. At 179 seconds
  // it is still hidden and at 183 it is back, although the screen was never cleared.
  it('hide the app for three minutes at most, and get the keys that were typed into it', async () => {
    await openApp();
    $('msg-input').focus();
    app.game.raiseScreen('loading');
    await wait(179_000);
    expect([app.view.mode, document.activeElement]).toEqual(['none', document.body]);
    await wait(4000);
    expect(app.view.mode).toBe('panel');
  });

  // Three failed questions are enough to stop asking, and not knowing must leave the panel on
  // show.
  it('are no longer asked about by a game that cannot say', async () => {
    app.game.refuse('ui.get_blocking', 'rejection', { times: 'always' });
    await openApp();
    await wait(20_000);
    expect([sent('ui.get_blocking'), app.view.mode]).toEqual([3, 'panel']);
  });

  // Nothing is said at 19 seconds, since a box may just be slow. By 79 seconds there is one toast,
  // not one for each check that still finds the box.
  it('get one toast when an unseen event box holds the game', async () => {
    await openApp();
    app.game.raiseScreen('stuckEvent');
    await wait(19_000);
    expect(app.game.toasts()).toEqual([]);
    await wait(60_000);
    expect(app.game.toasts()).toEqual([
      'The game is stuck waiting on an event box. Loading your save frees it',
    ]);
  });
});
