/**
 * The companion app on its simulated phone, in a browser context of its own: it shares only the relay with the game.
 *
 *   const phone = await game.companion();            // paired; `{ paired: false }` stops at the code
 *   await phone.app.click('.hub2-tile[data-app="list"]');
 *   await phone.handset.background();                // every lever of sandbox/handset/handset.ts, awaited
 *   await phone.handset.calls('notify');             // what the native plugins were asked
 *   await phone.relay.cut('phone');                  // every lever of sandbox/relay/relay.ts
 *   await phone.restart();                           // kill the app and start it again; its storage stays
 *   await phone.screenshot('/tmp/phone.png');
 *
 * It runs on the real clock, so the game must not be on a stopped one.
 */
import type { Browser, Frame, Page } from 'playwright-core';
import type { Remote } from '../../sandbox/ai/remote';
import { HANDSET_PAGE } from '../../sandbox/handset/address';
import type { Handset } from '../../sandbox/handset/handset';
import { APP_STORAGE } from '../../sandbox/handset/storage';
import { relayLevers } from '../../sandbox/relay/remote';
import { PHONE_RELAY } from '../../src/ai/providers/hosts';
import type { Services } from '../../src/core/services';
import { literalSurroundings } from './literal';
import { leversIn, POLL, TSX_HELPER, WAIT_MS } from './page-levers';

export interface CompanionOptions {
  /** True unless said. */
  paired?: boolean;
  /** 390 by 844 unless said, system bars included. */
  viewport?: { width: number; height: number };
  pixelRatio?: number;
  /** What the app's `localStorage` holds at its first start, besides that the tour was seen. */
  stored?: Record<string, string>;
}

interface Surroundings {
  url: string;
  browser: Browser;
  /** The frame of the app in the game. */
  gameApp(): Frame;
  errors: string[];
  literal?: boolean;
}

const seed = (prefix: string, stored: Record<string, string>): void => {
  if (!location.port || sessionStorage.getItem('seeded')) return;
  sessionStorage.setItem('seeded', 'yes');
  for (const [key, value] of Object.entries(stored)) localStorage.setItem(prefix + key, value);
};

export function appOf(page: Page): Frame {
  const frame = page.frame('companion');
  if (!frame) throw new Error('the companion app is not running');
  return frame;
}

const started = (page: Page) => page.waitForFunction('frames[0]?.HalcyraLink !== undefined', null, POLL);

export async function openCompanion(game: Surroundings, options: CompanionOptions = {}) {
  const { paired = true, viewport = { width: 390, height: 844 } } = options;
  const stored = { hc_tour: '1', ...options.stored };
  const context = await game.browser.newContext({
    viewport,
    deviceScaleFactor: options.pixelRatio,
    hasTouch: true,
    permissions: ['clipboard-read', 'clipboard-write'],
  });
  context.setDefaultTimeout(WAIT_MS);
  await context.addInitScript(TSX_HELPER);
  await context.addInitScript(`(${seed})(${JSON.stringify(APP_STORAGE)}, ${JSON.stringify(stored)})`);
  if (game.literal) await literalSurroundings(context);
  const page = await context.newPage();
  page.on('pageerror', (error) => game.errors.push(error.stack ?? error.message));
  await page.goto(game.url + HANDSET_PAGE);
  await started(page);

  const linkSays = async (field: string) =>
    (await appOf(page).waitForFunction(`HalcyraLink.status().${field}`, null, POLL)).jsonValue();

  const phone = {
    page,
    /** Another frame after each restart, so don't keep it. */
    get app() {
      return appOf(page);
    },
    handset: leversIn(page, 'handset.levers') as Remote<Handset['levers']>,
    relay: relayLevers(game.url),
    /** The pairing code, once there is one. */
    code: async () => String(await linkSays('code')),
    /** Until the game is on the other end. */
    linked: async () => void (await linkSays('game')),
    /** Without the game's screens. */
    async pair(): Promise<void> {
      const phoneLink = { on: true, url: PHONE_RELAY, token: await phone.code() };
      await game
        .gameApp()
        .evaluate((patch) => void (globalThis as unknown as Services).HalcyraHost.cfg.update(patch), {
          phoneLink,
        });
      await phone.linked();
    },
    async restart(): Promise<void> {
      await phone.handset.close();
      await phone.handset.foreground();
      await started(page);
    },
    screenshot: async (path: string) => void (await page.screenshot({ path })),
  };
  if (paired) await phone.pair();
  return phone;
}

export type RunningCompanion = Awaited<ReturnType<typeof openCompanion>>;
