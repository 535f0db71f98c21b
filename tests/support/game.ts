/**
 * The simulated game with the app in it, in a real browser. For Vitest, benchmarks and throw-away scripts.
 *
 *   const game = await startGame();                  // a fresh browser, server and storage; the app has started
 *   await game.openApp();                            // phone out, tap the icon, wait for the panel
 *   await game.app.click('#btn-new');                // `app` is the app's frame, `page` the game around it
 *   await game.sandbox.kill(CAST.mother);            // every lever of sandbox/game/levers.ts, awaited
 *   await game.sandbox.commands('toast.show');       // the readings too
 *   await game.ai.next({ texts: ['Hi!'] });          // the AI's next answer; every lever of sandbox/ai/script.ts
 *   await game.ai.requests('reply');                 // the bodies it was sent
 *   const phone = await game.companion();            // the companion app, paired: see ./companion.ts
 *   await game.reload();                             // kill the page and start again; saves and settings stay
 *   await game.screenshot('/tmp/panel.png');         // the panel at its real size
 *   expect(game.errors).toEqual([]);                 // what either frame threw and nobody caught
 *   await game.close();                              // or the process will not end
 *
 * In a test, `gameForTest()` of ./vitest does the closing and the check of `errors`. Starting conditions:
 *
 *   await startGame({ theme: 'dark', state: {}, fakeClock: true });
 *   await startGame({ before: (sandbox) => sandbox.silence('*', { times: 'always' }) });
 *
 * The game's clock stands at Tuesday 13:05 until `sandbox.holdClock(false)`, and nobody texts unasked until
 * `sandbox.hush(false)`. Who is who: `CAST`.
 */
import type { Browser, BrowserContext, Frame, Page } from 'playwright-core';
import { type AiLevers, aiLevers } from '../../sandbox/ai/remote';
import type { ModState } from '../../sandbox/game/levers';
import { PHONE_AREA, SCREEN } from '../../sandbox/game/smartphone';
import type { Sandbox } from '../../sandbox/globals';
import { makerLevers } from '../../sandbox/maker/hosts';
import type { SaveName } from '../../sandbox/world/saves';
import { seededRnd } from '../../src/chatkit/style/random';
import type { Settings } from '../../src/core/records/settings-record';
import type { BuildMode } from '../../tools/build-mode';
import { launchBrowser } from './chromium';
import { type CompanionOptions, openCompanion, type RunningCompanion } from './companion';
import { literalSurroundings } from './literal';
import { leversIn, POLL, TSX_HELPER, WAIT_MS } from './page-levers';
import { serveSandbox } from './site';

export { CAST } from '../../sandbox/world/saves/park';

export interface GameOptions {
  /** The Parks unless said. */
  save?: SaveName;
  /** The mod's data in that save, in place of the few chats it ships with. */
  state?: ModState;
  /** The stored settings record. `zoiCalls` is off unless said. */
  settings?: Settings;
  theme?: Settings['theme'];
  /** Pulls levers before the app loads, at the first start only. It runs in the page and sees no outer variable. */
  before?: (sandbox: Sandbox) => void;
  /** Playwright's clock, one for both frames. `clock.runFor(ms)` skips ahead; a stopped one moves in no other way. */
  fakeClock?: boolean | 'stopped';
  /** As a person first sees it: the welcome, the tour, a clock that runs and a town that moves. */
  firstVisit?: boolean;
  /** 1920 by 1080 unless said, where a screen pixel is a page pixel. */
  viewport?: { width: number; height: number };
  /** Device pixels for each page pixel in screenshots. */
  pixelRatio?: number;
  /** `{ shipping: false }` for a developer copy, `{ edition: 'qb' }` for that edition. */
  mode?: Partial<BuildMode>;
  /** Another build of the sandbox to serve. */
  folder?: string;
  /** A running browser, in place of one of its own. `close()` closes all its pages, and leaves it running. */
  browser?: Browser;
  /** The seed of chance in the game's page and in the app's. */
  luck?: string;
  /** What stands around the product does only what is promised of it. */
  literal?: boolean;
  /** The page is laid out and takes clicks, but is painted only from the first `screenshot()` on: a fifth less work. */
  unpainted?: boolean;
}

type Levers = {
  [Name in keyof Sandbox]: Sandbox[Name] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Promise<Awaited<Result>>
    : never;
};

export interface RunningGame {
  url: string;
  page: Page;
  /** Another frame after each reload, so don't keep it. */
  readonly app: Frame;
  sandbox: Levers;
  /** This game's own AI service. */
  ai: AiLevers;
  /** The maker's service around it: every lever of sandbox/maker/levers.ts. */
  maker: ReturnType<typeof makerLevers>;
  clock: BrowserContext['clock'];
  errors: string[];
  openApp(): Promise<void>;
  companion(options?: CompanionOptions): Promise<RunningCompanion>;
  /** `meanwhile` runs while the game is closed. */
  reload(meanwhile?: () => Promise<void>): Promise<void>;
  screenshot(path: string): Promise<void>;
  close(): Promise<void>;
}

/** A clock can only be stopped at a time that is still ahead. */
const STOP_AHEAD_MS = 600_000;
const START_STEP_MS = 100;
/** The panel's back button hangs over its corner. */
const SHOT_MARGIN = 16;

type Start = Pick<GameOptions, 'save' | 'state' | 'settings' | 'firstVisit' | 'unpainted'>;

/** Runs in every frame before its scripts. */
function prepare(start: Start, before?: GameOptions['before']): void {
  if (window !== window.parent || !location.port) return;
  if (!start.firstVisit) localStorage.setItem('sandbox:welcomed', 'yes');
  if (!start.firstVisit) localStorage.setItem('hc_tour', '1');
  globalThis.beforeApp = (sandbox) => {
    document.documentElement.classList.toggle('still', !start.firstVisit);
    if (start.unpainted) document.documentElement.style.opacity = '0';
    sandbox.holdClock(!start.firstVisit);
    sandbox.hush(!start.firstVisit);
    if (sessionStorage.getItem('started')) return;
    sessionStorage.setItem('started', 'yes');
    // Hushing stops only texts. A chance ring would cover the companion in the middle of a test.
    const settings = start.settings && { zoiCalls: Boolean(start.firstVisit), ...start.settings };
    if (settings) sandbox.putSetting('ui/phone/saved', 'api_config', JSON.stringify(settings));
    if (start.save || start.state) sandbox.loadSave(start.save ?? 'park', start.state);
    before?.(sandbox);
  };
}

/** Playwright winds each frame's clock separately. On the page's clock, the app's timers keep their order with the game's. */
function shareClock(): void {
  if (window === window.parent) return;
  const timers = [
    'setTimeout',
    'clearTimeout',
    'setInterval',
    'clearInterval',
    'requestAnimationFrame',
    'cancelAnimationFrame',
  ];
  for (const name of [...timers, 'Date', 'performance'])
    Object.defineProperty(window, name, {
      value: Reflect.get(window.parent, name),
      configurable: true,
      writable: true,
    });
}

/** Runs in every frame. Each one, after a reload too, draws other numbers, or ids would repeat. */
function seedChance(seed: number): void {
  if (!location.port) return;
  const loads = Number(sessionStorage.getItem('loads')) + 1;
  sessionStorage.setItem('loads', String(loads));
  let state = seed + Math.imul(loads, 0x9e3779b9);
  Math.random = () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 2 ** 32;
  };
}

async function addStartScripts(context: BrowserContext, options: GameOptions): Promise<void> {
  const { save, state, theme, firstVisit, unpainted, before, fakeClock, luck } = options;
  const settings = theme ? { ...options.settings, theme } : options.settings;
  const start: Start = { save, state, settings, firstVisit, unpainted };
  await context.addInitScript(TSX_HELPER);
  await context.addInitScript(`(${prepare})(${JSON.stringify(start)}, ${before})`);
  if (luck) await context.addInitScript(seedChance, Math.floor(seededRnd(luck)() * 2 ** 32));
  if (options.literal) await literalSurroundings(context);
  if (!fakeClock) return;
  await context.clock.install();
  if (fakeClock === 'stopped') await context.clock.pauseAt(Date.now() + STOP_AHEAD_MS);
  await context.addInitScript(shareClock);
}

function appFrame(page: Page): Frame {
  const frame = page.frame('app');
  if (!frame) throw new Error("the app's frame has not loaded");
  return frame;
}

async function started(page: Page, { fakeClock }: GameOptions): Promise<void> {
  const hasState = () => globalThis.gamePage?.game.view.hasState;
  for (let ms = 0; fakeClock === 'stopped' && ms < WAIT_MS; ms += START_STEP_MS) {
    if (await page.evaluate(hasState)) return;
    await page.clock.runFor(START_STEP_MS);
  }
  await page.waitForFunction(hasState, null, POLL);
}

async function openApp(page: Page): Promise<void> {
  const app = appFrame(page);
  await page.evaluate(() => sandbox.phoneOut());
  await app.locator('#tile').click();
  await page.waitForFunction(() => sandbox.view().panelStands && !sandbox.phone().onScreen, null, POLL);
}

async function screenshot(page: Page, path: string): Promise<void> {
  const [x, y, width, height] = PHONE_AREA;
  const m = SHOT_MARGIN;
  await page.evaluate(() => document.documentElement.style.removeProperty('opacity'));
  await page.screenshot({ path, clip: { x: x - m, y: y - m, width: width + 2 * m, height: height + 2 * m } });
}

export async function startGame(options: GameOptions = {}): Promise<RunningGame> {
  const site = await serveSandbox(options.folder, options.mode);
  const browser =
    options.browser ??
    (await launchBrowser().catch(async (failure) => {
      await site.close();
      throw failure;
    }));
  const close = async (): Promise<void> => {
    await Promise.all((options.browser?.contexts() ?? [browser]).map((opened) => opened.close()));
    await site.close();
  };
  const errors: string[] = [];
  try {
    const context = await browser.newContext({
      viewport: options.viewport ?? SCREEN,
      deviceScaleFactor: options.pixelRatio,
    });
    context.setDefaultTimeout(WAIT_MS);
    await addStartScripts(context, options);
    const page = await context.newPage();
    page.on('pageerror', (error) => errors.push(error.stack ?? error.message));
    await page.goto(site.url);
    await started(page, options);
    return {
      url: site.url,
      page,
      get app() {
        return appFrame(page);
      },
      sandbox: leversIn(page, 'sandbox') as Levers,
      ai: aiLevers(site.url),
      maker: makerLevers(site.url),
      clock: context.clock,
      errors,
      openApp: () => openApp(page),
      companion: (asked) =>
        openCompanion(
          { url: site.url, browser, gameApp: () => appFrame(page), errors, literal: options.literal },
          asked,
        ),
      async reload(meanwhile) {
        if (meanwhile) await page.goto('about:blank').then(meanwhile);
        await (meanwhile ? page.goto(site.url) : page.reload());
        await started(page, options);
      },
      screenshot: (path) => screenshot(page, path),
      close,
    };
  } catch (cause) {
    await close();
    throw new Error(['The game did not start.', ...errors].join('\n'), { cause });
  }
}
