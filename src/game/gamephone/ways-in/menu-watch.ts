import { msSince } from '../../../core/basics/numbers';
import { asText } from '../../../core/basics/text';
import { call } from '../../../core/command';
import { log } from '../../../core/log';
import { session } from '../../../core/session';
import { view } from '../../../core/view';
import { askFeed, hasFeed } from '../../live-feed';
import { unlessFailed } from '../answers';
import { openFrom } from './open-from';

/** The interaction behind the app's entry in the Zoi's Smartphone menu. */
const MENU_BAG = 'Self_Nimbla_Open';
const MENU_VERIFY_MS = 15_000;
const MENU_SEEN_MS = 3000;
const MENU_SLOWEST_MS = 30_000;

interface Watch {
  /** "playing" has opened the app or found it open; "shown" once the panel has been seen open meanwhile. */
  entry: 'idle' | 'playing' | 'shown';
  askedAt: number;
  panelWasOpen: boolean;
  /** Failed asks in a row. */
  failures: number;
}

const watch: Watch = { entry: 'idle', askedAt: 0, panelWasOpen: false, failures: 0 };
let checking = false;

/** The last two let the Lua half's report file spare the game a command. */
type Plan = 'wait' | 'ask' | 'ask unless at the entry' | 'ask unless away';

function menuPlan(panelOpen: boolean, hasFile: boolean, now: number): Plan {
  const waited = msSince(watch.askedAt, now);
  if (watch.entry === 'idle') return hasFile && waited < MENU_VERIFY_MS ? 'ask unless away' : 'ask';
  const backOff = Math.min(MENU_SEEN_MS * 2 ** watch.failures, MENU_SLOWEST_MS);
  if (panelOpen !== watch.panelWasOpen || waited >= backOff) return 'ask';
  return hasFile && watch.failures === 0 ? 'ask unless at the entry' : 'wait';
}

async function worthAsking(): Promise<boolean> {
  const plan = menuPlan(view.panelOpen, hasFeed(), Date.now());
  if (plan === 'ask' || plan === 'wait') return plan === 'ask';
  return (await askFeed((feed) => feed.menu())) !== (plan === 'ask unless at the entry');
}

/** The game's cancel wipes the Zoi's whole queue, so it is sent only when two fresh reads show nothing else. */
async function menuRelease(): Promise<void> {
  const current = unlessFailed(await call('interaction.get_current'));
  if (current?.interaction_bag_id !== MENU_BAG || current.playing === false) return;
  const queue = unlessFailed(await call('interaction.get_queue'));
  if (queue?.current?.interaction_bag_id === MENU_BAG && queue.queue_count === 0)
    await call('interaction.cancel');
}

async function menuAsk(): Promise<void> {
  Object.assign(watch, { askedAt: Date.now(), panelWasOpen: view.panelOpen });
  const answer = unlessFailed(await call('interaction.get_current'));
  watch.failures = answer ? 0 : watch.failures + 1;
  if (!answer) return;
  const before = watch.entry;
  if (!asText(answer).includes(MENU_BAG)) {
    watch.entry = 'idle';
    return;
  }
  watch.entry = view.panelOpen ? 'shown' : 'playing';
  if (before === 'idle') log.info('phone', 'Open Nimbla picked from the Smartphone menu');
  if (view.panelOpen) return;
  if (before === 'idle') openFrom({ app: 'hub', zoi: session.ownerId });
  if (before === 'shown') await menuRelease();
}

/** Opens the app when its entry is picked, and has the Zoi put the phone down when the app is closed. */
export async function menuCheck(): Promise<void> {
  if (checking || !session.ownerId || view.gameBlocked) return;
  checking = true;
  try {
    if (await worthAsking()) await menuAsk();
  } finally {
    checking = false;
  }
}
