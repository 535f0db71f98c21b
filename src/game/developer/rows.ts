/** The rows of Developer tools that act on the game. */
import { openPicker } from '../../chrome/dialogs/picker';
import { brief, fullName, isRecord, isZoi } from '../../core/basics/text';
import { call } from '../../core/command';
import type { BlockingReport } from '../../core/commands/ui';
import { door } from '../../core/door';
import { IN_GAME } from '../../core/host-env';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { session } from '../../core/session';
import { phoneLinked, sharedCfg } from '../../core/settings';
import {
  type BlockTool,
  blockSentence,
  devStatus,
  drawDevPrompt,
  NEEDS_ZOI,
  NO_ANSWER,
  NOBODY_DIED,
  type Rows,
} from '../../screens/developer/rows';
import { openThread } from '../../screens/messages/open-thread';
import { proForce, proPlan } from '../autonomy/first-texts/views';
import { newsModules } from '../autonomy/news/modules';
import { devRemount } from '../gamephone/diagnostics/lua-mount';
import { blockLook } from '../gamephone/ways-in/blocking';
import { blockerKind, hidesApp } from '../gamephone/window/blocking-rules';
import { incoming, ringIncoming } from '../social/rings/ring';
import { getConv } from '../store/records';
import { goneSet, outdateWorld, tooYoung } from '../town/world';

/**
 * Cycle order for nextPromptStyle. The empty entry is shown to the player as automatic.
 */
const PROMPT_STEPS = ['', 'classic', 'cydonia', 'claude'] as const;
const SEARCH_ABOVE = 8;
const WINDOWS_LOGGED = 8;
/**
 * Serves both as the limit and as the value assumed for a tie with no friendship stat; the test is
 * strictly below, so such a tie is passed over.
 */
const LOW_FRIENDSHIP = 60;
const RAISE = 40;

/**
 * Serves three rows. The guard asks only for devTalkBlock, so devTalkReconsider may still be
 * absent; done is then undefined and blockSentence has to word that. For the other two tools the
 * flag is true to block and false to unblock.
 */
function devBlock(tool: BlockTool): string {
  const [chat, me] = [services.HalcyraChat, session.ownerId];
  if (!me || !chat?.devTalkBlock) return blockSentence(tool, { needs: true });
  const done = tool === 'rethink' ? chat.devTalkReconsider?.(me) : chat.devTalkBlock(me, tool === 'block');
  return blockSentence(tool, { done });
}

/**
 * Rings the player from a random contact through ringIncoming. Each check that fails returns its
 * own sentence, and the cheap ones come before the wait for goneSet.
 */
async function ringMe(): Promise<string> {
  const me = session.ownerId;
  if (!IN_GAME || !me) return NEEDS_ZOI;
  if (!phoneLinked()) return 'Link the phone app first (Settings > Phone app).';
  if (incoming()) return 'Someone is already calling.';
  const gone = await goneSet();
  // Leaves out contacts that are not Zois, the played Zoi, those too young and those who have
  // died. The id is turned into a string before it is compared with me, since a number would never
  // equal it.
  const pool = session.contacts.filter(
    ({ entity_id: id }) => isZoi(id) && String(id) !== me && !tooYoung(id) && !(id in gone),
  );
  // With 3 contacts a draw of 0.9 gives index 2. An empty pool gives index 0 and so undefined,
  // which the check on caller below turns into a sentence.
  const caller = pool[Math.floor(Math.random() * pool.length)];
  const conv = caller && getConv(caller.entity_id, true, me);
  if (!caller || !conv) return 'No one in their phone can call.';
  ringIncoming(conv, String(caller.entity_id), me);
  // The result of ringIncoming is not used; whether the call went through is read from incoming()
  // afterwards.
  if (!incoming())
    return `${fullName(caller)} did not ring: a block, a switch or a limit on calls is in the way.`;
  return `${fullName(caller)} is calling. Pick up in the phone app.`;
}

/**
 * The name from the picker is written into the chat before the thread opens, so the screen has it
 * from the start.
 */
function textTheDead(id: string, name: string): void {
  const conv = door.threads.open(id);
  if (conv) conv.names[id] = name;
  log.info('dev', 'opened a DM with a Zoi who has died', { id });
  openThread(id);
}

/**
 * Returns a sentence only when nobody has died. With no played Zoi, or once the picker is open, it
 * returns nothing.
 */
async function pickTheDead(): Promise<string | undefined> {
  if (!session.ownerId) return;
  // Has to come before goneSet, so that the dead are read after the world data was outdated.
  outdateWorld();
  const dead = Object.entries(await goneSet());
  if (dead.length === 0) return NOBODY_DIED;
  openPicker({
    title: 'Text a Zoi who has died',
    // The search box appears from 9 entries on; a list of 8 goes without.
    note: () => "Opens a ORRADM chat with them to see how undelivered texts look. Nobody's contacts change.",
    search: dead.length > SEARCH_ABOVE,
    items: dead.map(([id, name]) => ({ title: name, sub: `Zoi ${id}`, onPick: () => textTheDead(id, name) })),
  });
}

/**
 * Takes the first of name, window and id that is not null or undefined. An entry that is no record
 * yields none of them, so the entry itself is printed.
 */
function windowName(entry: unknown): string {
  const { name, window, id, occluded } = isRecord(entry) ? entry : ({} as Record<string, unknown>);
  return brief(name ?? window ?? id ?? entry, 40) + (occluded ? ' (covered)' : '');
}

async function logWindows(): Promise<void> {
  const list = await call('ui.list_windows');
  if (!list) return log.info('blocker', 'windows on screen: the game did not answer');
  const names = (list.windows ?? []).slice(0, WINDOWS_LOGGED).map(windowName);
  log.info('blocker', 'windows on screen', names.join(' | ') || 'none');
}

/**
 * A null report means that no answer came, while a report without a kind means that nothing
 * blocks. The two must stay apart, as they tell the player different things.
 */
function blockerSentence(report: BlockingReport | null): string {
  if (!report) return 'The game did not answer (or has no such command).';
  const kind = blockerKind(report);
  if (!kind) return 'Nothing is blocking.';
  const detail = report.primary_detail ? ` (${report.primary_detail})` : '';
  return `The game says: ${kind}${detail}. Nimbla ${hidesApp(kind) ? 'steps aside' : 'stays up'} for this.`;
}

async function askWhatBlocks(): Promise<string> {
  devStatus('Asking the game...');
  const look = await blockLook();
  // A lost look is folded into null, so blockerSentence has one case for a missing answer.
  const report = look === 'lost' ? null : look;
  log.info('blocker', 'asked by hand', report ? brief(report, 400) : 'none');
  // Not awaited: the player gets the sentence without waiting for a second call to the game, and
  // the window list may reach the log later.
  void logWindows();
  return blockerSentence(report);
}

/**
 * Raises the first friendship that qualifies, not the lowest one, and writes it to the game for
 * real.
 */
async function raiseFriendship(): Promise<string> {
  if (!IN_GAME || !session.ownerId) return NEEDS_ZOI;
  const owner_id = Number(session.ownerId);
  devStatus('Looking for a friendship to raise...');
  const listed = await call('relationships.list', { owner_id });
  if (!listed) return NO_ANSWER;
  // Family and those too young are skipped. A missing friendship value counts as 60, which is not
  // below 60, so a tie found here has a real value.
  const tie = listed.relationships?.find(
    ({ is_family, stats, target_id }) =>
      !is_family &&
      (stats?.Friendship?.value ?? LOW_FRIENDSHIP) < LOW_FRIENDSHIP &&
      !tooYoung(String(target_id)),
  );
  if (!tie) return 'No one with a low friendship was found.';
  const from = tie.stats?.Friendship?.value ?? 0;
  // Rounded to two decimals: from 12.346 the sum is 52.346, which is sent as 52.35.
  const to = Math.min(100, Math.round((from + RAISE) * 100) / 100);
  const answer = await call('relationships.set_value_between', {
    owner_id,
    target_id: Number(tie.target_id),
    Value: to,
    relationship_id: 'Friendship',
  });
  // Only for the log: what the game says it set, or else the start of its whole answer.
  const set = (isRecord(answer) && answer.stats_set) || brief(answer, 80);
  log.info('dev', 'friendship raised by hand to show the level-up box', { from, to, set });
  return `Friendship with ${fullName(tie)}: ${Math.round(from)} to ${Math.round(to)}. Watch the game for its level-up box; the log notes what the game says.`;
}

/**
 * Steps from automatic to 'classic', on through the list and back. Past the last entry the lookup
 * is undefined and becomes ''. A stored style that is not in the list has index -1, so the next
 * step is entry 0, automatic.
 */
function nextPromptStyle(): string {
  const promptStyle = PROMPT_STEPS[PROMPT_STEPS.indexOf(sharedCfg().promptStyle ?? '') + 1] ?? '';
  // promptV2 is switched on at each step, also when the style returns to automatic.
  door.cfg.update({ promptStyle, promptV2: true });
  log.info('settings', `prompt style: ${promptStyle || 'automatic'}`);
  drawDevPrompt();
  return `Prompt style is ${promptStyle || 'automatic'} from the next text.`;
}

/**
 * A failed scan becomes a sentence here, so the row does not reject.
 */
async function readOldNews(): Promise<string> {
  const reader = newsModules.newsCatch as { scanNow(): Promise<string> } | undefined;
  if (!reader) return NEEDS_ZOI;
  devStatus('Reading...');
  return reader.scanNow().catch(() => 'Could not read.');
}

/**
 * Keys are row ids. A handler may return its sentence at once, later through a promise, or not at
 * all: devRemount is handed devStatus to report with, and its own result is dropped.
 */
export const gameRows: Rows = {
  'dev-pro-dm': () => proForce(),
  'dev-pro-rival': () => proForce('rival'),
  'dev-pro-stranger': () => proForce('stranger'),
  'dev-pro-talk': () => services.HalcyraChat?.devTalkFirst?.() ?? NEEDS_ZOI,
  'dev-pro-plan': proPlan,
  'dev-block': () => devBlock('block'),
  'dev-unblock': () => devBlock('unblock'),
  'dev-rethink': () => devBlock('rethink'),
  'dev-ring': ringMe,
  'dev-gone': pickTheDead,
  'dev-block-look': askWhatBlocks,
  'dev-relup': raiseFriendship,
  'dev-remount': () => void devRemount(devStatus),
  'dev-pv2': nextPromptStyle,
  'dev-newsread': readOldNews,
};
