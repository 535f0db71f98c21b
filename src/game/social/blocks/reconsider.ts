import { timesBlocked } from '../../../conversations/blocks';
import { firstName } from '../../../conversations/names';
import { keyOf, otherId } from '../../../conversations/pair';
import { guarded } from '../../../core/async';
import { msSince } from '../../../core/basics/numbers';
import type { BlockHoldBrain } from '../../../core/brain/social';
import { saveGame } from '../../../core/host-env';
import { log } from '../../../core/log';
import { port } from '../../../core/port';
import type { Block, Conversation } from '../../../core/records/conversation';
import { clock } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { chatOf, type Waiter } from '../../store/chat-state';
import { convos, sameChat } from '../../store/records';
import { knownGone } from '../../town/world';
import { holdRules, leaningsOf } from './hold';
import { askFor, bringBack, changesSince, isDue, nextLook, type Snapshot } from './rules';
import { blockSnapshot } from './snapshot';
import { unblockPair } from './unblock';

const BLOCK_POLL_MS = 120_000;

export const reconsidering = port('reconsidering a block', 'game', {
  /** Starts the exchange in which the AI decides as the blocker. */
  askBlocker(_conv: Conversation, _other: string, _blocker: string, _event: string, _waiter: Waiter): void {},
});

/** The last look at each chat's block. */
const looks = new WeakMap<Conversation, { at: number; inFlight: boolean }>();

interface Look {
  conv: Conversation;
  block: Block;
  /** After a wait: the block has not been lifted, nor its chat cleared or its save left. */
  stands(): boolean;
}

/** So that neither the same day nor the same change counts twice. The function it gives takes the look back. */
function noteLook(block: Block, { rel, mem }: Snapshot): () => void {
  const before = { checkedDay: block.checkedDay, rel: block.rel, mem: block.mem };
  if (clock.dayNum !== null) block.checkedDay = clock.dayNum;
  if (rel !== undefined) block.rel = rel;
  if (mem) block.mem = mem;
  return () => void Object.assign(block, before);
}

async function roll({ conv, block, stands }: Look, rules: BlockHoldBrain, kind: string, today: number) {
  const { by } = block;
  const dials = await leaningsOf(by);
  if (!stands()) return;
  const blocker = { times: timesBlocked(conv, by), dials };
  if (rules.rollUnblock(kind, blocker)) {
    conv.after = { day: today, kind, times: blocker.times, by };
    unblockPair(conv, `thought it over (${kind}, ${Math.round(rules.unblockChance(kind, blocker) * 100)}%)`);
    return;
  }
  const again = rules.againDays(kind, blocker);
  block.nextDay = nextLook(block, today, again);
  log.info('block', `${firstName(conv, by)} keeps the block, thinks again in ${again} days`, {
    conv: keyOf(conv),
    kind,
  });
  saveGame();
}

function askTheAi({ conv, block, stands }: Look, changes: string[], takeBack: () => void): void {
  const other = otherId(conv, block.by);
  block.ask = askFor(block, changes, clock.dayNum);
  log.info('block', `${firstName(conv, block.by)} is reconsidering the block`, {
    conv: keyOf(conv),
    changes: block.ask?.changes,
  });
  const event = `deciding whether to unblock ${firstName(conv, other)}`;
  reconsidering.askBlocker(conv, other, block.by, event, ({ status, asleep }) => {
    // The day turns while they sleep, so a sleeper is asked again once they are awake.
    if ((asleep || status === 'busy') && stands()) takeBack();
  });
}

async function thinkAgain(look: Look, now: Snapshot): Promise<void> {
  const { block } = look;
  const [today, rules, changes] = [clock.dayNum, holdRules(), changesSince(block, now)];
  if (today !== null) bringBack(block, today);
  if (changes.length === 0 && !isDue(block, today)) return;
  if (!rules || !block.kind) {
    askTheAi(look, changes, noteLook(block, now));
  } else if (today !== null) {
    // A roll counts days from today. Until that is read, the change is left for the next look.
    noteLook(block, now);
    await roll(look, rules, block.kind, today);
  }
}

/** Has a Zoi think their block over when it is time. `soon` skips the gap since the last look. */
export function blockCheck(conv: Conversation, { soon = false, background = false } = {}): void {
  const { block } = conv;
  const last = looks.get(conv);
  if (!block || block.own || knownGone(block.by) || chatOf(keyOf(conv)).running || last?.inFlight) return;
  if (!soon && last && msSince(last.at) < BLOCK_POLL_MS) return;
  const mark = { at: Date.now(), inFlight: false };
  looks.set(conv, mark);
  if (!sharedCfg().url) return;

  const inSameChat = sameChat(conv);
  const stands = () => inSameChat() && conv.block === block;
  mark.inFlight = true;
  guarded('block', 'reconsidering', async () => {
    const now = await blockSnapshot(block.by, otherId(conv, block.by), background).finally(() => {
      mark.inFlight = false;
    });
    if (stands()) await thinkAgain({ conv, block, stands }, now);
  });
}

/** Every pair's, not only the played Zoi's. */
export function blockChecks(): void {
  for (const conv of Object.values(convos())) if (conv.block) blockCheck(conv, { background: true });
}
