/*
 * Decides once a minute whether a contact texts the played Zoi first, and which one. The tick
 * checks that texting is possible, then the real-time gap, the day's cap and the game-time gap,
 * and only then rolls the dice. Contacts that pass the filter enter a weighted draw, and the
 * winner goes to proStart. That books the start in the shared ledger, whose marks hold back the
 * ticks that follow.
 */
import { convKey } from '../../../conversations/pair';
import { lastText, textsOf } from '../../../conversations/texts';
import { msSince } from '../../../core/basics/numbers';
import { gameMinute } from '../../../core/clock';
import { IN_GAME } from '../../../core/host-env';
import type { Conversation } from '../../../core/records/conversation';
import { isOn } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import { type Contact, clock, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { isRecent } from '../../social/rings/limits';
import { mayDisturb } from '../../social/rings/ring';
import { chatOf } from '../../store/chat-state';
import { getConv } from '../../store/records';
import type { TieKind } from '../../town/tie-kinds';
import { proKindOf, proTies, proTiesRead } from '../../town/ties';
import { tooYoung } from '../../town/world';
import { pickWeighted, proContactWeight } from '../draw';
import { ledger, startedOn } from './ledger';
import { PRO_FROM_HOUR, PRO_PERSON_REAL_MS, PRO_REAL_GAP_MS, proRate } from './rates';
import { proRomance } from './romance';
import { proStart } from './start';

/** Who may text at night, and how much less likely that is. */
const PRO_NIGHT: readonly TieKind[] = ['partner', 'best'];
const PRO_NIGHT_CHANCE = 0.25;
const PARTNERS_WARMED = 4;

/** Their own first text is still unanswered. */
function isHeld(conv: Conversation, zoi: string, now: number, wait: number): boolean {
  const texts = textsOf(conv.msgs).map(({ from, first, time, day }) => ({
    mine: from === zoi,
    first: first === true,
    time,
    day,
  }));
  // A plain false from the hold rule stands; only null or undefined falls back to asking whether
  // the last text is theirs.
  return services.HalcyraTreat?.firstHold?.(texts, { now, wait }) ?? lastText(conv)?.from === zoi;
}

/**
 * Stands in for a contact without a conversation. It is compared by identity below, so the running
 * check is skipped for it.
 */
const NO_CHAT: Conversation = { ids: ['', ''], names: {}, portraits: {}, msgs: [], unread: {}, last: 0 };

/** The contacts who may text first now. `ignoreRecent` leaves out the gaps for each Zoi. */
export function proCandidates(now: number, ignoreRecent = false): Contact[] {
  const me = session.ownerId;
  if (!me || tooYoung(me)) return [];
  const { person } = proRate();
  // A first text never lands on top of a chat just had.
  const isRested = (zoi: string, { last }: Conversation) =>
    !isRecent(ledger.by[zoi], person, now) &&
    [ledger.realBy[zoi] ?? 0, last].every((mark) => msSince(mark) >= PRO_PERSON_REAL_MS);

  return session.contacts.filter((contact) => {
    const [zoi, kind] = [String(contact.entity_id), proKindOf(contact)];
    if (!kind || kind === 'stranger' || tooYoung(zoi)) return false;
    const conv = getConv(zoi) ?? NO_CHAT;
    if (conv.block || (conv !== NO_CHAT && chatOf(convKey(me, zoi)).running)) return false;
    // `ignoreRecent` lifts the rest period only. Age, tie, block, a running chat and an unanswered
    // first text still rule a contact out.
    return (ignoreRecent || isRested(zoi, conv)) && !isHeld(conv, zoi, now, person);
  });
}

/** So that a partner's answer is in hand before their turn comes. */
function warmRomance(me: string): void {
  const partners = session.contacts.filter((contact) => proKindOf(contact) === 'partner');
  for (const { entity_id } of partners.slice(0, PARTNERS_WARMED)) proRomance(me, String(entity_id));
}

/** One minute's roll: whether anybody texts first, and who. */
export function proTick(): void {
  const [me, cfg, now, rate] = [session.ownerId, sharedCfg(), gameMinute(), proRate()];
  if (!IN_GAME || !me || session.contacts.length === 0 || !mayDisturb(me)) return;
  if (!isOn(cfg, 'textFirst') || !cfg.url || now === null) return;
  proTiesRead();
  if (!proTies()) return;

  // At the high rate the tick goes on from 15 real minutes, but until 30 have passed `mayStart`
  // lets only partners through. The other rates stop here until 30.
  const since = msSince(ledger.realAt);
  if (since < (rate.partnerMs ?? PRO_REAL_GAP_MS)) return;
  // Comes before the cap and the dice, so the answers are fetched even in minutes when nobody
  // texts.
  warmRomance(me);
  if (startedOn(clock.dayNum) >= rate.cap || isRecent(ledger.at, rate.gap, now)) return;
  const night = clock.hour !== null && clock.hour < PRO_FROM_HOUR;
  // At the normal rate this passes with a chance of 0.08 by day and 0.08 * 0.25 = 0.02 before
  // seven. An unknown hour counts as day.
  if (Math.random() > rate.chance * (night ? PRO_NIGHT_CHANCE : 1)) return;

  const mayStart = (kind: TieKind) =>
    (since >= PRO_REAL_GAP_MS || kind === 'partner') && (!night || PRO_NIGHT.includes(kind));
  const pool = proCandidates(now).filter((contact) => mayStart(proKindOf(contact)));
  const picked = pickWeighted(pool, (contact) => proContactWeight(contact, now, rate));
  if (picked) proStart(picked, now, night);
}
