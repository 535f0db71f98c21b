/** What the tour shows and says, in its order. */
import { MAKER_DOMAIN } from '../../ai/providers/hosts';
import type { ScreenName } from '../../chrome/screens';
import { QB } from '../../core/build';
import type { HostName } from '../../core/wiring';
import type { DemoKind } from './demo';

/**
 * One stop of the tour, as plain data that the machine walks by index. The machine goes to
 * `screen`, shows `demo` if there is one, and only then has the stage fill the card and measure
 * `target`. The id is more than a label: `createMachine` drops `stand` by it when no Zoi is
 * played, and `createSides` matches it against its patterns, so renaming `ai-key` would stop the
 * own provider's side from being drawn for that step.
 */
export interface Step {
  /** One that begins with `ai-`, `pv-` or `vp-` belongs to that choice of provider: see sides.ts. */
  id: string;
  /**
   * Where the hosts need other words or another screen, there are two rows with ids of their own:
   * `ai-key` on the screen `ai` for the game, `pv-key` on `provider` for the phone. An environment
   * that names no host gets the game's steps.
   */
  where: HostName | 'both';
  /**
   * Must be the name that `env.screen()` reports after the jump. The machine compares the two
   * every 350 ms once the step has settled, and after three misses in a row, about a second, it
   * takes the player for gone and ends the tour quietly. It also sets the wait before measuring:
   * 40 ms if the app is already on this screen, 380 ms if it has to slide in, so neighbouring rows
   * on one screen change faster.
   */
  screen: ScreenName;
  /** Selectors. The first element that has a size is lit. */
  target: string;
  /** Light all of the target, however tall. */
  whole?: boolean;
  /** The example that covers the screen meanwhile. */
  demo?: DemoKind;
  /**
   * Not unique: `zoi` and `zoi-phone` share theirs, as do `ai-key` and `pv-key`. Tell steps apart
   * by `id`.
   */
  title: string;
  /**
   * Some texts lean on the order of the rows: `settings` promises that the parts needed first come
   * next, which holds because the provider rows follow it. Read the neighbours again after moving
   * a row.
   */
  text: string;
}

/**
 * Shared by `ai-pick` in the game and `pv-pick` on the phone, so a change shows in both hosts. It
 * is used only when `QB` is false, the same condition under which the `patreon` row exists; with
 * `QB` set, both rows speak of a key from `MAKER_DOMAIN` instead.
 */
const LINK_FIRST =
  'Nimbla AI is ready-made, but needs a Patreon follow and a link first (Settings > Patreon). Or use your own key with a custom provider.';

/**
 * The order here is the order of the tour. A row behind `QB` or `!QB` becomes `false` in the other
 * build and is filtered out below. In the game the count stays at 20 either way, since `patreon`
 * leaves when `ai-cloud` comes; the phone has 20 steps without `QB` and 19 with it. Starting
 * points are positions, not ids, so a row added or moved shifts every later one, including those
 * that the tests start from. Next on the last row finishes the tour, and Back on the first stays
 * there.
 */
const ROWS: readonly (Step | false)[] = [
  {
    id: 'hub',
    where: 'both',
    screen: 'hub',
    target: '#scr-hub .hub2-body',
    whole: true,
    title: 'Welcome to NIMBLA',
    text: 'This is your hub. Every app opens from here. A quick look at the important parts comes first.',
  },
  {
    id: 'zoi',
    where: 'game',
    screen: 'hub',
    target: '#hub-ring',
    title: 'Your Zoi’s card',
    text: 'Tap your Zoi for who they are and what they know. The Knows tab holds the news and gossip they picked up, and you can fix it.',
  },
  {
    id: 'zoi-phone',
    where: 'phone',
    screen: 'hub',
    target: '#hub-ring',
    title: 'Your Zoi’s card',
    text: 'Tap your Zoi for who they are and what they know, gossip included. Call is there too, to talk with them out loud.',
  },
  {
    id: 'you',
    where: 'both',
    screen: 'hub',
    target: '#scr-hub [data-app="you"]',
    title: 'Your profile',
    text: 'Set your name here first: you need one before you can text a Zoi. Your photo and where you stand live here too.',
  },
  {
    id: 'stand',
    where: 'both',
    screen: 'profile',
    target: '#pf-bond-card',
    title: 'Where you stand',
    text: 'These bars move with how you and your Zoi treat each other. The first time you open VELLADM you choose where they start, or write your own.',
  },
  {
    id: 'velladm',
    where: 'both',
    screen: 'hub',
    target: '#scr-hub [data-app="halcyra"]',
    title: 'VELLADM',
    text: 'Text the Zoi you play and get their replies. A badge shows unread texts.',
  },
  {
    id: 'vl-menu',
    where: 'both',
    screen: 'hub',
    target: '#tour-demo .t-tapmenu',
    demo: 'tapback',
    title: 'Tap a message',
    text: 'Tap a text to react, or pick Reply, Remember or Copy. Your own texts can be edited, and your Zoi’s newest reply can be tried again.',
  },
  {
    id: 'vl-typing',
    where: 'both',
    screen: 'hub',
    target: '#tour-demo .t-typing',
    demo: 'typing',
    title: 'Texting rhythm',
    text: 'Ruza text at their own pace, and the dots come and go while they type. Asleep, busy or upset, they may answer later or leave you on read.',
  },
  {
    id: 'orradm',
    where: 'both',
    screen: 'hub',
    target: '#scr-hub [data-app="list"]',
    title: 'ORRADM',
    text: 'You text as your Zoi here: what you send comes from them, and the other Zoi answers on their own.',
  },
  {
    id: 'contacts',
    where: 'both',
    screen: 'hub',
    target: '#scr-hub [data-app="people"]',
    title: 'Contacts',
    text: 'Everyone your Zoi knows, by group. To text someone, your Zoi needs their number: ask for their contact info in the game.',
  },
  {
    id: 'today',
    where: 'both',
    screen: 'hub',
    target: '#scr-hub .hub3-today-wrap',
    title: 'Today and plans',
    text: 'Your Zoi’s week from the game’s calendar. Plans made in a text, like a date or a meet-up, show here and on the game’s schedule.',
  },
  {
    id: 'settings',
    where: 'both',
    screen: 'hub',
    target: '#scr-hub [data-app="settings"]',
    title: 'Settings',
    text: 'Your AI provider, memory, the look and the rest live here. The parts you need first come next.',
  },
  !QB && {
    id: 'patreon',
    where: 'both',
    screen: 'settings',
    target: '#set-patreon-row',
    title: 'Patreon',
    text: 'Follow Nimbla on Patreon and link here to get your Nimbla AI key; limits show here, and paid tiers pick a model. Own AI provider? Skip it.',
  },
  {
    id: 'provider',
    where: 'both',
    screen: 'settings',
    target: '#set-provider-row, #scr-settings [data-go="ai"]',
    title: 'AI text provider',
    text: QB
      ? 'Choose who writes your Zoi’s replies, your own provider or Nimbla AI. You need one before you can text.'
      : 'Choose who writes your Zoi’s replies, Nimbla AI or your own provider. You need one before you can text.',
  },
  {
    id: 'ai-pick',
    where: 'game',
    screen: 'ai',
    target: '#ai-top-card',
    title: QB ? 'Your own or Nimbla AI' : 'Nimbla AI or your own',
    text: QB
      ? `Custom provider uses your own key from OpenAI, Gemini or a model on your PC. Nimbla AI is ready-made with a key from ${MAKER_DOMAIN}.`
      : LINK_FIRST,
  },
  {
    id: 'ai-key',
    where: 'game',
    screen: 'ai',
    target: '#ai-key-row',
    title: 'API key',
    text: 'With your own provider, paste your key here. It is stored encrypted on this PC, with an encrypted copy by your backups so updates keep it.',
  },
  QB && {
    id: 'ai-cloud',
    where: 'game',
    screen: 'ai',
    target: '#qb-key-card',
    title: 'Nimbla AI key',
    text: `Paste the key from ${MAKER_DOMAIN} and tap Connect. Messages used today and when they reset show here.`,
  },
  {
    id: 'pv-pick',
    where: 'phone',
    screen: 'provider',
    target: '#pv-top-card',
    title: 'Nimbla AI or your own',
    text: QB
      ? `Nimbla AI is ready-made: paste a key from ${MAKER_DOMAIN}. Or use your own key with a custom provider.`
      : LINK_FIRST,
  },
  {
    id: 'pv-key',
    where: 'phone',
    screen: 'provider',
    target: '#pv-key-row',
    title: 'API key',
    text: 'With your own provider, paste your key here. It goes to your game, which stores it encrypted on your PC.',
  },
  {
    id: 'link-game',
    where: 'game',
    screen: 'settings',
    target: '#set-phoneapp-row',
    title: 'Phone app',
    text: QB
      ? `Get the Nimbla phone app for Android at ${MAKER_DOMAIN}, then link it to text and call your Zoi away from the game. Voice calls work there.`
      : 'Link the Nimbla phone app on Android to text and call your Zoi away from the game. Voice calls work there, not in the game.',
  },
  {
    id: 'link-phone',
    where: 'phone',
    screen: 'settings',
    target: '#set-gamelink-row',
    title: 'Game link',
    text: 'This app shows a code. Type it into the game on your PC, under Settings > Phone app.',
  },
  {
    id: 'autonomy',
    where: 'both',
    screen: 'settings',
    target: '#set-autonomy-row',
    title: 'Autonomy',
    text: 'What Ruza may do on their own, like texting you first or heading to plans. Life changes and danger stay off until you turn them on.',
  },
  {
    id: 'appearance',
    where: 'game',
    screen: 'settings',
    target: '#set-appearance-row',
    title: 'Appearance',
    text: 'Switch the whole app between Light and Dark, and move Nimbla’s icon on the game’s phone when another mod sits in its place.',
  },
  {
    id: 'appearance-phone',
    where: 'phone',
    screen: 'settings',
    target: '#set-appearance-row',
    title: 'Appearance',
    text: 'Switch the whole app between Light and Dark.',
  },
  {
    id: 'trouble',
    where: 'both',
    screen: 'settings',
    target: '#scr-settings [data-go="trouble"]',
    title: 'Troubleshooting',
    text: 'What is wrong, short fixes for no replies, and the log to send if you are stuck.',
  },
  {
    id: 'replay',
    where: 'both',
    screen: 'settings',
    target: '#set-replay-row',
    title: 'Replay the tutorial',
    text: 'You can replay this tour any time from here.',
  },
];

/**
 * Runs once, when the module loads, so the choice by `QB` is fixed from then on. The type guard is
 * what turns `Step | false` into `Step` for the code that follows.
 */
export const STEPS = ROWS.filter((row): row is Step => row !== false);

/**
 * Keeps the order and returns a new array each time, though the step objects in it are shared with
 * `STEPS`. A position counts within this list and not within `STEPS`: without `QB`, position 14 is
 * `ai-key` for the game and `pv-key` for the phone, because each skips the other's rows. The
 * machine asks again at every start and then may drop `stand`, which moves all later positions
 * down by one.
 */
export const stepsFor = (host: HostName): Step[] =>
  STEPS.filter(({ where }) => where === 'both' || where === host);
