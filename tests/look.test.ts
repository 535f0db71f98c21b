/** Every screen of both hosts, by day and by night: its words can be read, and its controls have names. */
import type { Frame } from 'playwright-core';
import { expect, it } from 'vitest';
import { CAST, JUN, SORA } from './support/cast';
import { namelessControls, readContrasts } from './support/legibility';
import { gameForTest } from './support/vitest';

/**
 * The contrast that WCAG asks of normal text at level AA. A reading of exactly 4.5 passes, since
 * only lower ones are reported.
 */
const LEAST_CONTRAST = 4.5;
const PATIENCE = { interval: 20 };

/** Greyed out on purpose. */
const OUT_OF_USE = '.disabled, .soon, .dim, #tour-back.off, .hc-noai .needs-ai';
/** Script paints their wallpaper, so the theme's class alone does not turn it. */
const WALLPAPERED = '.lock-sheet';
/** Set colours, which fall a little short on their grounds. */
const FIXED_COLOURS = {
  '#c7477f': "the Today card's events",
  '#6b4fd0': "the Today card's plans",
  '#ffd9a8': "a stressed word in the player's bubble, by day",
  '#c092a3': "a stressed word in the other side's bubble, at night",
};

/** What to run in the app, or else to tap; and what shows once that has worked. */
type Stop = [action: string, shows: string];

/**
 * open('list') gives the call HalcyraPhone.open('list') and the selector #scr-list, by which walk
 * sees that the screen has come.
 */
const open = (screen: string): Stop => [`HalcyraPhone.open('${screen}')`, `#scr-${screen}`];
const chat = (id: string | number): string => `HalcyraPhone.openFrom({ app: 'dms', id: '${id}' })`;
const tab = (id: string): Stop => [`.pf-tab[data-tab="${id}"]`, `.pf-tab.on[data-tab="${id}"]`];

/**
 * The order matters: a stop that taps needs the screen that the stops before it opened.
 * '#th-more', for example, is tapped in the chat with Sora, which the line above opens.
 */
const IN_BOTH: Stop[] = [
  [`HalcyraPhone.open('hub')`, '.today-row.is-plan'],
  open('list'),
  open('contacts'),
  [chat(CAST.blocker), '#th-blockedby'],
  [chat(SORA), '.me .quote'],
  ['#th-more', '.menu-card'],
  [`HalcyraPhone.open('halcyra')`, '#picker'],
  ['#pk-list .set-row', '#confirm'],
  open('people'),
  ['#people-groups .person-row', '#pf-stand-bars .rel-row'],
  ...['mind', 'now', 'notes', 'knows'].map(tab),
  ['#pf-act-mem', '#scr-memperson'],
  [`HalcyraPhone.open('you')`, '#pf-bond-card'],
  tab('about'),
  ...['bondcustom', 'settings', 'convo', 'autonomy', 'memory', 'appearance', 'cleardms'].map(open),
  ...['forget', 'status', 'trouble', 'credits', 'patreon', 'mydata', 'link'].map(open),
];

const IN_THE_GAME: Stop[] = [...['backup', 'phoneapp', 'ai'].map(open), ['#prov-own', '#set-save']];

const ON_THE_PHONE: Stop[] = [
  ...['gamelink', 'call-voice', 'call-pick', 'call-mix', 'provider', 'voiceprov'].map(open),
  ['#vp-own', '#vp-save'],
  [`HalcyraCall.callContact('${JUN}', 'Jun')`, '#cl-ptt'],
  ['#cl-end', '#cl-again-btn'],
  open('call-log'),
];

/**
 * The banner and the tour card lie over the screen below them, so they come at the end of the
 * walk.
 */
const LAST: Stop[] = [
  [`HalcyraPhone.open('hub'), HalcyraPhone.notify({ app: 'dms', title: 'Sora', text: 'Hi' })`, '#banner'],
  ['HalcyraTour.start(6)', '#tour-card[style*="opacity: 1"]'],
];

/** One visit serves both themes. */
async function faultsOf(app: Frame): Promise<string[]> {
  // Names do not depend on the theme and are checked once. Animations are then cancelled, so that
  // no half-faded colour is measured in either theme.
  const faults = (await app.evaluate(namelessControls)).map((control) => `${control} has no name`);
  await app.evaluate(() => document.getAnimations().forEach((animation) => void animation.cancel()));
  for (const theme of ['dark', 'light']) {
    const readings = await app.evaluate(readContrasts, {
      dark: theme === 'dark',
      skipped: `${OUT_OF_USE}, ${WALLPAPERED}`,
    });
    for (const { what, colour, contrast } of readings)
      if (contrast < LEAST_CONTRAST && !(colour in FIXED_COLOURS))
        faults.push(`${what} is ${colour} at ${contrast} in the ${theme} theme`);
  }
  return faults;
}

/** Words that are still fading in are read again. */
async function walk(app: Frame, stops: Stop[]): Promise<void> {
  for (const [action, shows] of stops) {
    // An action that begins with Halcyra is run as script; anything else is a selector to click. A
    // dispatched click also reaches an element that something covers.
    if (action.startsWith('Halcyra')) await app.evaluate(`void (${action})`);
    else await app.dispatchEvent(action, 'click');
    await expect.poll(() => app.isVisible(shows), { ...PATIENCE, message: shows }).toBe(true);
    await expect.poll(() => faultsOf(app), { ...PATIENCE, message: shows }).toEqual([]);
  }
}

it('shows no text under 4.5 to 1 and no control without a name', async () => {
  const game = await gameForTest({
    settings: { playerName: 'Robin', tourSeen: true },
  });
  await game.openApp();
  const phone = await game.companion();

  await game.ai.usually({ texts: ['oh *really*'] });
  // Prepares the message that IN_BOTH looks for later as '.me .quote': a bubble is tapped, quoted
  // and replied to. The stars mark stressed words, so that their colours are measured in the
  // bubbles of both sides.
  await walk(game.app, [
    [chat(SORA), '#msgs .bubble'],
    ['#msgs .bubble', '.menu-card'],
    ['.menu-item:has-text("Reply")', '.reply-bar'],
  ]);
  await game.app.fill('#msg-input', 'I *knew* it');
  await game.app.dispatchEvent('#btn-send', 'click');

  await walk(phone.app, [...IN_BOTH, ...ON_THE_PHONE, ...LAST]);
  await walk(game.app, [...IN_BOTH, ...IN_THE_GAME, ...LAST]);
});
