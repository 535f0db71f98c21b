/*
 * Opens the built game or phone files in a plain browser and checks that they start by themselves,
 * without a fault. `openBuilt` has the host built, serves its folder, and returns the page with a
 * list of faults that goes on filling while the test runs. That is why the tests look at `faults`
 * last. The first test also compares the source files that went into a build with the parts its
 * mode may hold.
 */
import type { AddressInfo } from 'node:net';
import { preview } from 'vite';
import { expect, it, onTestFinished } from 'vitest';
import type { Services } from '../src/core/services';
import type { BuildMode } from '../tools/build-mode';
import { sharedBrowser } from './support/chromium';
import { type HostName, shippedHost } from './support/shipped';

const PHONE = { width: 390, height: 844 };

/** The host's finished files in a plain browser: no game, no brain. */
async function openBuilt(host: HostName, mode?: Partial<BuildMode>) {
  const { folder, sources } = await shippedHost(host, mode);
  // As 'mpa', the server answers an unknown path with a 404. The default would send the index page
  // instead, and a missing file would pass for a good response.
  const server = await preview({
    configFile: false,
    appType: 'mpa',
    build: { outDir: folder },
    preview: { host: '127.0.0.1', port: 0 },
  });
  onTestFinished(() => server.close());

  const browser = await sharedBrowser();
  const page = await browser.newPage({ viewport: PHONE, hasTouch: host === 'phone' });
  onTestFinished(() => page.close());
  // The three listeners are attached before goto, so that faults from the first load are caught
  // too.
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(error.message));
  page.on('response', (response) => response.ok() || faults.push(`missing: ${response.url()}`));
  page.on('console', (line) => /^\[Nimbla].* ERROR /.test(line.text()) && faults.push(line.text()));
  await page.goto(`http://127.0.0.1:${(server.httpServer.address() as AddressInfo).port}/`);
  // The function travels as its source text, so it can use its `globals` argument and what the
  // page has, but no variable of the test around it.
  const inPage = <T>(ask: (globals: Services) => T) => page.evaluate(`(${ask})(globalThis)`) as Promise<T>;
  return { page, faults, inPage, sources };
}

/** What a build holds, or must not: it is told by the paths of the source files that went in. */
const PARTS = {
  game: /^game[/.]/,
  phone: /^(companion\/|phone\.)/,
  membership: /^screens\/account\/pages\/(patreon|link)\./,
  'developer tools': /developer/,
  'sandbox or tests': /^\.\.\/(sandbox|tests|tools|bench)\/|\.test\.ts$/,
};

// The parts stand in the order of the keys of PARTS, because the test filters its entries.
// 'sandbox or tests' is in none of the lists, so a single such file in a build fails its row.
it.each([
  ['game', {}, ['game', 'membership']],
  ['phone', {}, ['phone', 'membership']],
  ['game', { edition: 'qb' }, ['game']],
  ['phone', { edition: 'qb' }, ['phone']],
  ['game', { shipping: false }, ['game', 'membership', 'developer tools']],
  ['phone', { shipping: false }, ['phone', 'membership', 'developer tools']],
] as const)('starts the %s built with %j, which holds only %j', async (host, mode, parts) => {
  const { page, faults, inPage, sources } = await openBuilt(host, mode);
  await page.waitForFunction('globalThis.HalcyraPhone?.viewing().screen');
  await page.locator('#scr-hub').waitFor();
  // The brain calls it in every copy.
  await inPage(({ HalcyraFlavorNote }) => HalcyraFlavorNote('hc', '101'));
  // One matching file is enough to count a part as held. A source path 'phone.ts', for example,
  // would make 'phone' held.
  const held = Object.entries(PARTS).filter(([, paths]) => sources.some((file) => paths.test(file)));
  expect(held.map(([part]) => part)).toEqual(parts);
  expect(faults).toEqual([]);
});

it("shows the preview from the game's files, with one log for both scripts", async () => {
  const { page, faults, inPage } = await openBuilt('game');
  await expect.poll(() => inPage(({ HalcyraPhone }) => HalcyraPhone.owner())).toBe('preview');
  await page.locator('#scr-hub').waitFor();
  await inPage(({ HalcyraPhone }) => HalcyraPhone.open('contacts'));
  await expect.poll(() => page.locator('#contact-list .contact').count()).toBe(3);

  // The s flag lets the dot cross line breaks: both entries must be in the one log, the loading
  // before the possession.
  expect(await inPage(({ HalcyraLog }) => HalcyraLog.text())).toMatch(/Nimbla loaded.*possessed Zoi/s);
  expect(await inPage(({ HalcyraPhone }) => HalcyraPhone.serviceStatus?.().limit)).toBe(0);
  expect(faults).toEqual([]);
});

it("fills the page with the hub from the phone's files, and waits for a session", async () => {
  const { page, faults, inPage } = await openBuilt('phone');
  await page.locator('#scr-hub').waitFor();
  expect(await page.locator('#panel').boundingBox()).toEqual({ x: 0, y: 0, ...PHONE });
  expect(await inPage(({ HalcyraPhone }) => HalcyraPhone.owner())).toBeNull();
  expect(faults).toEqual([]);
});

it("carries the phone's lock screen on behind the system bars, until a touch opens it", async () => {
  const { page, faults, inPage } = await openBuilt('phone');
  const strips: number[] = [];
  // Notes how many colours each call brings, which is all that the last check needs.
  await page.exposeFunction('setBackdrop', ({ colors }: { colors: string[] }) => strips.push(colors.length));
  // Given as text because `setBackdrop` is the function just exposed in the page, a name that
  // means nothing in the test.
  const plugin = '{ setBackdrop, getInsets: async () => ({ top: 24, full: 900 }) }';
  await page.evaluate(`NativeBridge = { plugins: { NimblaSpeech: ${plugin} } }`);
  await inPage(async ({ HalcyraHost, HalcyraRefreshWallGeo }) => {
    await HalcyraRefreshWallGeo();
    for (const ownerId of ['1', '2']) HalcyraHost.session.apply({ ownerId });
  });
  await page.locator('.lock-none').waitFor();
  const lock = page.locator('#lock');
  // The inset of 24 at the top moves the picture up by as much, so that it runs on from the strip
  // behind the status bar.
  expect(await lock.evaluate(({ style }) => style.backgroundPosition)).toBe('0px -24px');

  await lock.tap();
  await lock.waitFor({ state: 'hidden' });
  // Three calls in this order: one with three colours, then two with none.
  await expect.poll(() => strips).toEqual([3, 0, 0]);
  expect(faults).toEqual([]);
});
