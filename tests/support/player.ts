/**
 * Somebody who holds the phone, with nothing but a mouse, a keyboard and eyes. Time passes only while they
 * wait, and never while a service is at work, so a story runs the same on any machine.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { Brain } from '../../src/core/brain';
import type { Bond } from '../../src/core/brain/bond';
import { appOf } from './companion';
import type { GameOptions, RunningGame } from './game';
import { openApp } from './stepped-game';
import { gameForTest } from './vitest';

/** Shorter than anything the phone shows, so that no look misses a state. */
const GLANCE_MS = 250;
/** A request that leaves during a long wait is answered within this. */
const STRIDE_MS = 5000;
const PATIENCE_MS = 60_000;
/** By then whatever was set moving has come to rest. */
const MOTION_MS = 750;
/** Longer than the slowest exchange takes to show one short text. */
const ANY_ANSWER_MS = 25_000;
const REAL_TIME = { interval: 10 };

const SCREEN = '.screen:not(.hidden)';
const TILES = { ORRADM: 'list', VELLADM: 'halcyra', You: 'you' };

declare global {
  var openRequests: number | undefined;
}

/** Runs in the app's frame, whose only requests go to the AI service and the maker's. */
function countRequests(): void {
  const { send } = XMLHttpRequest.prototype;
  const count = (step: number) => {
    globalThis.openRequests = (globalThis.openRequests ?? 0) + step;
  };
  XMLHttpRequest.prototype.send = function (body) {
    send.call(this, body);
    count(1);
    this.addEventListener('loadend', () => count(-1));
  };
}

/** Runs in the app's frame. Typos and the like come by chance, and a scripted text must arrive word for word. */
function dropTextingHabits(): void {
  const { HalcyraVoice: voice } = globalThis as Partial<Brain>;
  const habitsOf = voice?.habitsOf;
  if (habitsOf) voice.habitsOf = (id, tier) => ({ ...habitsOf(id, tier), habits: [] });
}

/** Runs in the app's frame. The question of how the player knows their Zoi would stand before every Talk. */
function startAsStrangers(): void {
  const { HalcyraChat: chat } = globalThis as Partial<Brain>;
  const bondGet = chat?.bondGet;
  if (bondGet) chat.bondGet = async (id) => ({ start: 'fresh', ...(await bondGet(id)) }) as Bond;
}

/** Runs in the app's frame. "> " is the played Zoi's side, "< " the other's. */
function linesOf(rows: Element[]): string[] {
  return rows.map((row) => {
    const bubble = row.querySelector('.bubble');
    const quoted = row.querySelector('.quote-text')?.textContent;
    const words = [...(bubble?.childNodes ?? [])]
      .filter((node) => !(node instanceof Element && node.matches('.quote, .rx-badges')))
      .map((node) => node.textContent);
    const tapbacks = [...row.querySelectorAll<HTMLElement>('.rx-badge')].map(({ title }) => ` [${title}]`);
    return [row.matches('.me') ? '> ' : '< ', quoted ? `“${quoted}” ` : '', ...words, ...tapbacks].join('');
  });
}

function waiting(game: RunningGame) {
  async function serviceAtWork(): Promise<boolean> {
    const open = await game.page.frame('app')?.evaluate(() => globalThis.openRequests);
    return Boolean(open && open > (await game.ai.status()).held);
  }

  async function wait(ms: number): Promise<void> {
    for (let left = ms; left > 0; left -= STRIDE_MS) {
      await game.clock.runFor(Math.min(left, STRIDE_MS));
      await expect.poll(serviceAtWork, REAL_TIME).toBe(false);
    }
  }

  /** Looks again and again until `check` passes. After a minute its failure is the test's. */
  async function until(check: () => Promise<unknown>): Promise<void> {
    const passes = () =>
      check().then(
        () => true,
        () => false,
      );
    for (let ms = 0; ms < PATIENCE_MS; ms += GLANCE_MS) {
      if (await passes()) return;
      await wait(GLANCE_MS);
    }
    await check();
  }

  const sees = (read: () => Promise<unknown>, expected: unknown) =>
    until(async () => expect(await read()).toEqual(expected));

  return { wait, until, sees, waitOutAnyAnswer: () => wait(ANY_ANSWER_MS) };
}

/** Where the screens show: in the game, or on the companion. */
type Device = Pick<RunningGame, 'app' | 'page'>;

function eyes(game: Device) {
  const all = (selector: string) => game.app.locator(selector).filter({ visible: true });
  /** The words of everything of that kind that shows, with " | " between their lines. */
  const read = async (selector: string) =>
    (await all(selector).allInnerTexts()).map((words) => words.trim().replace(/\s*\n\s*/g, ' | '));
  const first = async (selector: string) => (await read(selector))[0];
  return {
    read,
    screen: () => all('.screen').evaluateAll((shown) => shown.map(({ id }) => id.slice(4)).join()),
    playingAs: () => first('#hub-name'),
    chats: () => read('#thread-list .row-name'),
    chatName: () => first('.chat-name'),
    thread: () => all('.chat-box .msg').evaluateAll(linesOf),
    /** What the mark under the played Zoi's newest text says. */
    receipt: () => all('.msg.me .meta > .rc').evaluateAll((marks) => marks.at(-1)?.getAttribute('title')),
    typing: async () => (await all('.chat-box .typing').count()) > 0,
    /** The box under a text that did not get through. */
    trouble: () => first('.undelivered'),
    dialog: () => first('#cf-title'),
    lock: () => first('#lock-name'),
    banner: () => first('#banner'),
  };
}

function hands(game: Device, { wait, until }: ReturnType<typeof waiting>) {
  /** Taps the one thing of that kind that shows these words. */
  async function tap(selector: string, hasText?: string): Promise<void> {
    const target = game.app.locator(selector).filter({ hasText, visible: true });
    await until(async () => expect(await target.count(), `${selector} ${hasText ?? ''}`).toBe(1));
    // It may have only just begun to slide in.
    await wait(MOTION_MS);
    await target.click();
    await wait(MOTION_MS);
  }

  const type = (words: string) => game.page.keyboard.type(words);
  const tapTile = (name: keyof typeof TILES) => tap(`.hub2-tile[data-app="${TILES[name]}"]`);

  return {
    tap,
    type,
    tapTile,
    tapText: (words: string) => tap('.chat-box .bubble', words),
    choose: (words: string) => tap('.menu-item, .cf-btn', words),
    react: (tapback: string) => tap(`.tb[title="${tapback}"]`),
    back: () => tap('#game-x'),
    async unlock(): Promise<void> {
      await until(async () => expect(await game.app.isVisible('#lock-hint:not(.dim)')).toBe(true));
      await tap('#lock-time');
    },
    /** Both start on the hub. */
    async openChat(name: string): Promise<void> {
      await tapTile('ORRADM');
      await tap('#thread-list .row', name);
    },
    async newChat(name: string): Promise<void> {
      await tapTile('ORRADM');
      await tap(`${SCREEN} :is(#btn-new, #btn-empty-new)`);
      await tap('#contact-list .contact', name);
    },
    /** No time passes, so the text has only just left. */
    async say(words: string): Promise<void> {
      await game.app.click(`${SCREEN} textarea`);
      await type(words);
      await game.page.keyboard.press('Enter');
    },
  };
}

/** A game that has just started, with the phone still in the Zoi's pocket. */
export async function sitDown(options?: GameOptions) {
  const game = await gameForTest({ ...options, fakeClock: 'stopped' });
  await game.page.addInitScript(countRequests);
  await game.app.evaluate(countRequests);
  const time = waiting(game);
  const sight = eyes(game);
  const player = {
    ...time,
    ...sight,
    ...hands(game, time),
    async openApp(): Promise<void> {
      await game.app.evaluate(dropTextingHabits);
      await game.app.evaluate(startAsStrangers);
      await openApp(game);
      await time.until(async () => expect(await game.app.isVisible('#boot')).toBe(false));
    },
    /** The same eyes and hands for the companion in its own window, which is on the game's clock. */
    holding(page: Page) {
      const phone = {
        page,
        get app() {
          return appOf(page);
        },
      };
      const back = () => page.click('#go-back').then(() => time.wait(MOTION_MS));
      return Object.assign(phone, eyes(phone), hands(phone, time), { back });
    },
    /** Until the other side has the last word. */
    waitForAnswer: () => time.until(async () => expect((await sight.thread()).at(-1)).toMatch(/^< \S/)),
  };
  return { game, player };
}

export type Player = Awaited<ReturnType<typeof sitDown>>['player'];
