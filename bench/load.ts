import { rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { launchBrowser } from '../tests/support/chromium';
import { serveSandbox } from '../tests/support/site';
import { type Bench, type Figure, median } from './figure';
import { HOSTS, type HostName, shippedFiles } from './shipped';

const ROUNDS = 5;
const VIEWPORTS = { game: { width: 1920, height: 1080 }, phone: { width: 390, height: 844 } };
const TITLES = { game: "Game's files, showing their preview", phone: "Phone's files" };
const FINISHED_PAGE = 'finished.html';
const ANY_SMALL_FILE = 'icons/mark.svg';
const SCRIPTS = /<script[\s\S]*?<\/script>/g;

/** Runs in the page before its scripts: the time of the first frame that has the hub, its fonts and its pictures. */
const WATCH_FOR_HUB = `globalThis.hubAt = (async () => {
  await new Promise((loaded) => addEventListener('load', loaded));
  while (!document.getElementById('scr-hub').offsetHeight) await new Promise(requestAnimationFrame);
  await document.fonts.ready;
  await new Promise((painted) => requestAnimationFrame(() => setTimeout(painted)));
  return performance.now();
})()`;

/** A page of its own each time, with nothing in its caches. Starting its process is not counted. */
async function visit(browser: Browser, host: HostName, url: string): Promise<{ ms: number; html: string }> {
  const page = await browser.newPage({ viewport: VIEWPORTS[host] });
  await page.goto(new URL(ANY_SMALL_FILE, url).href);
  await page.addInitScript(WATCH_FOR_HUB);
  await page.goto(url);
  const seen = { ms: await page.evaluate<number>('hubAt'), html: await page.content() };
  await page.close();
  return seen;
}

async function loading(browser: Browser, host: HostName): Promise<Figure> {
  const folder = await shippedFiles(host);
  const finished = join(folder, FINISHED_PAGE);
  const site = await serveSandbox(folder);
  try {
    writeFileSync(finished, (await visit(browser, host, site.url)).html.replace(SCRIPTS, ''));
    const rounds = [];
    for (let round = 0; round < ROUNDS; round++) {
      const app = await visit(browser, host, site.url);
      const floor = await visit(browser, host, `${site.url}/${FINISHED_PAGE}`);
      rounds.push({ app: app.ms, floor: floor.ms });
    }
    return {
      what: TITLES[host],
      value: median(rounds.map(({ app }) => app)),
      unit: 'ms',
      floor: { what: 'that hub with no scripts', value: median(rounds.map(({ floor }) => floor)) },
    };
  } finally {
    rmSync(finished, { force: true });
    await site.close();
  }
}

export default {
  title: 'Page load to the painted hub: the shipped files in a plain browser, nothing cached',
  async measure() {
    const browser = await launchBrowser();
    try {
      const figures = [];
      for (const host of HOSTS) figures.push(await loading(browser, host));
      return figures;
    } finally {
      await browser.close();
    }
  },
} satisfies Bench;
