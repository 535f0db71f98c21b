import { nearCopies } from '../../../chatkit/repeats/copies';
import { isBlockNote } from '../../../conversations/blocks';
import { since, textsOf } from '../../../conversations/texts';
import { DAY_MINUTES } from '../../../core/basics/numbers';
import type { CodeRead } from '../../../core/brain/social';
import type { TreatFindings, TreatItem } from '../../../core/brain/treat';
import type { TurnPlan } from '../../../core/brain/voice';
import { gameMinute } from '../../../core/clock';
import { log } from '../../../core/log';
import type { Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { neverArrived } from '../../store/receipts';
import { excused } from './excuses';
import { standingOf, stateFact, type Treated } from './fact';
import { treatNudge } from './nudge';
import { type Counting, counting, TALK, treatOk, treatRec } from './records';

/** A silence is dated a little early, so that a take-over at its very start excuses it. */
const SILENCE_MARGIN = 5;

const treatNear = (names: string[]) => (texts: string[], earlier: string[]) =>
  nearCopies(texts, earlier, names);

interface Texters {
  /** Who has been treated so, and by whom. */
  me: string;
  other: string;
  /** None in Talk, where no silence is excused. */
  conv?: Conversation;
}

/** A block or a cell stood between the two, so nobody has gone quiet of their own accord. */
const wereCutOff = ({ msgs }: Conversation, me: string): boolean =>
  since(msgs, ({ k, from }) => k === 'text' && from === me).some(
    (message) => neverArrived(message) || isBlockNote(message),
  );

/** Only silences are ever excused: a repeat or a burst is something done. */
function excuseSilences(found: TreatFindings, texters: Texters, { now, pair }: Counting): void {
  const { me, other: sender, conv } = texters;
  if (!conv) return;
  if (wereCutOff(conv, me)) {
    delete found.quiet;
    delete found.leftRead;
  }
  const isExcused = (minutes: number) => excused(sender, now - minutes - SILENCE_MARGIN);
  if (found.leftRead && isExcused(found.leftRead.minutes)) {
    delete found.leftRead;
    log.info('treat', 'a late answer from a household Zoi nobody was playing: not held against them', {
      pair,
    });
  }
  if (found.quiet?.by === 'me' && isExcused(found.quiet.days * DAY_MINUTES)) delete found.quiet;
}

/** Gives the kinds that were newly counted. */
function countTexts(counted: Counting, items: TreatItem[], names: string[], texters: Texters): string[] {
  const { rules, record, now, pair } = counted;
  const found = rules.read(items, now, { near: treatNear(names) });
  excuseSilences(found, texters, counted);
  const kinds = rules.apply(record, found, { now, me: texters.me, other: texters.other });
  if (kinds.length > 0) log.info('treat', `counted: ${kinds.join(', ')}`, { pair });
  return kinds;
}

function addBlockTerm({ rules, record, now }: Counting, { codeRead }: Treated): void {
  if (codeRead) codeRead.extra = rules.blockTerm(record, now);
}

/** Counts what the newest texts show, and states at most one fact in the responder's reply. */
export function treatRead(
  conv: Conversation,
  responder: string,
  sender: string,
  reply: Treated & { name: string; initiate: string },
  friendship?: number,
): void {
  const counted = !conv.block && counting(responder, sender);
  if (!counted) return;
  // In a text that the Zoi starts no fact is stated or used up: it waits for their next answer.
  if (reply.initiate) return addBlockTerm(counted, reply);

  const items = textsOf(conv.msgs)
    .filter((text) => !neverArrived(text))
    .map(({ from, id, t, time, day }) => ({ mine: from === responder, id, t, time, day }));
  const texters = { me: responder, other: sender, conv };
  for (const kind of countTexts(counted, items, [reply.name, reply.other], texters))
    treatNudge(counted, { kind, zoi: responder, other: sender, conv, ...standingOf(reply, friendship) });
  addBlockTerm(counted, reply);
  stateFact(counted, reply, { me: responder, other: sender, friendship });
}

interface TalkEntry extends Omit<TreatItem, 'mine' | 't'> {
  role: string;
  content?: unknown;
  rc?: string;
}

interface TalkOptions {
  /** A text that the Zoi starts, or a test prompt: nothing is counted. */
  first?: boolean;
  probe?: boolean;
  /** The player's name. */
  other?: string;
  friendship?: number;
  read?: Partial<CodeRead>;
  turn?: TurnPlan | null;
}

const wasSaid = ({ role, rc }: TalkEntry): boolean =>
  (role === 'user' || role === 'assistant') && rc !== 'blocked' && rc !== 'jailed';

/** The same for a reply in Talk. Gives the fact's line, or the empty text. */
export function treatTalk(
  who: string | number,
  history: readonly TalkEntry[],
  options: TalkOptions = {},
): string {
  const { first, probe, friendship, read, turn } = options;
  const me = String(who);
  const counted = counting(me, TALK);
  if (!counted) return '';
  const reply: Treated = { other: options.other || 'the player', tier: '', codeRead: read, turn };
  if (!first && !probe) {
    const items = history.filter(wasSaid).map(({ role, id, content, time, day }) => ({
      mine: role === 'assistant',
      id,
      t: String(content ?? ''),
      time,
      day,
    }));
    countTexts(counted, items, [reply.other], { me, other: TALK });
  }
  addBlockTerm(counted, reply);
  stateFact(counted, reply, { me, other: TALK, friendship, probe });
  return reply.treatNote ?? '';
}

/** A reply ended without words. "unread" means asleep or busy, and never counts. */
export function treatStatus(zoi: string | number, other: string, status: string): void {
  const counted = status === 'read' && counting(String(zoi), other);
  if (counted) counted.rules.count(counted.record, 'leftRead', { now: counted.now, by: String(zoi), n: 1 });
}

/** A true reason for `zoi` to text first. `mine` stands in its text where the other's name goes. */
export function treatReason(zoi: string, other: string, mine: string): { id: string; text: string } | null {
  const [record, now] = [treatOk(zoi, other) && treatRec(zoi, other), gameMinute()];
  if (!record || now === null) return null;
  return services.HalcyraTreat?.reason(record, { now, me: zoi, other, mine }) ?? null;
}
