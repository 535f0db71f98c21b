/** The rows of Developer tools that run alike in both hosts, and what the hosts' own rows share. */
import { setStatus } from '../../chrome/kit/states';
import { back } from '../../chrome/nav';
import { notify } from '../../chrome/notices/banner';
import { $, setText } from '../../core/basics/dom';
import type { Later } from '../../core/brain/later';
import { door } from '../../core/door';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { firstNameIn, session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { setDev } from './mode';
import { voiceTester } from './voice-tester';

/**
 * The answer of the banner row says 3 s in words, so the two have to change together.
 */
const BANNER_AFTER_MS = 3000;

export const NEEDS_ZOI = 'Needs the game and a Zoi.';
export const NO_ANSWER = 'The game did not answer.';
export const NOBODY_DIED = 'Nobody in this save has died.';

/** By the id of its button. What a row gives is said. */
// biome-ignore lint/suspicious/noConfusingVoidType: most rows that have nothing to say are plain procedures
export type Rows = Record<string, () => Later<string | undefined | void>>;

/** Writes the status line, for a row that is still at work. */
export function devStatus(words: string): void {
  setStatus($('dev-status'), words);
  // A long answer may have been scrolled, and the next one has to be seen from its first line.
  $('dev-status').scrollTop = 0;
}

const NOT_BLOCKED = 'they have not blocked you.';
/**
 * Each pair holds what is said when the tool did its work, then the reason when there was nothing
 * to do.
 */
const BLOCK_WORDS = {
  block: ['Done: they have blocked you in VELLADM. Text them to see it.', 'they already have you blocked.'],
  unblock: ['Done: they have unblocked you in VELLADM.', NOT_BLOCKED],
  rethink: ['They are thinking about unblocking you now: watch the VELLADM chat and the log.', NOT_BLOCKED],
} as const;

/**
 * Taken from the keys of the table, so a new tool cannot be named without its two sentences.
 */
export type BlockTool = keyof typeof BLOCK_WORDS;

/**
 * A missing need is told before the outcome. With `done` false, "block" gives "Nothing to do: they
 * already have you blocked."
 */
export function blockSentence(tool: BlockTool, { needs, done }: { needs?: boolean; done?: boolean }): string {
  const [didIt, whyNot] = BLOCK_WORDS[tool];
  if (needs) return 'Needs the game and a Zoi being played.';
  return done ? didIt : `Nothing to do: ${whyNot}`;
}

/**
 * A style set in the settings wins. Otherwise the row says automatic, with the style the chat
 * reports as in effect in brackets if it reports one.
 */
export function drawDevPrompt(): void {
  const inEffect = services.HalcyraChat?.promptStyle?.();
  const style = sharedCfg().promptStyle || (inEffect ? `automatic (${inEffect})` : 'automatic');
  setText($('dev-pv2'), `Prompt style: ${style} - tap to change`);
}

/**
 * Only an explicit false is off; a setting that was never written counts as on.
 */
const newsScan = () => (sharedCfg().newsScan === false ? 'off' : 'on');

export function drawDevNews(): void {
  setText($('dev-newsscan'), `Reading old chats with the small model: ${newsScan()} - tap to change`);
}

function testBanner(): void {
  notify({
    key: 'dev:test',
    app: 'talk',
    title: firstNameIn(session.ownerName),
    text: "omg did you see that?? 😂 call me when you're free 💕",
    target: { app: 'talk', zoi: session.ownerId },
  });
}

/**
 * The keys must be ids of buttons in the page, because installDeveloperTools looks each one up
 * when it adds the click handlers.
 */
export const sharedRows: Rows = {
  'dev-banner'() {
    // The row answers at once and the timer runs on, which leaves time to close the phone before
    // the banner comes.
    setTimeout(testBanner, BANNER_AFTER_MS);
    return 'A test banner shows in 3 s. Close the phone to see it over the game.';
  },
  'dev-vt': () => (session.ownerId ? voiceTester('hc', session.ownerId) : 'Needs a Zoi.'),
  'dev-newsscan'() {
    // Writes the opposite of what is in effect: "off" becomes true, "on" becomes false. The log,
    // the row and the answer below read the setting again, so they tell the new state.
    door.cfg.update({ newsScan: newsScan() === 'off' });
    log.info('settings', `reading old chats with the small model: ${newsScan()}`);
    drawDevNews();
    return `Reading old chats with the small model is ${newsScan()}.`;
  },
  'dev-hide'() {
    // The note goes under the Version row. This row returns no words, so the status line of the
    // screen being left is not written.
    setDev(false, 'Developer tools hidden.');
    back();
  },
};
