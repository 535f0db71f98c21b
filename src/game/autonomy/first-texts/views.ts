/*
 * Gives a way to make somebody text on demand, and a readable account of why texts do or don't
 * come. Both go through proCandidates, so they judge contacts by the same rules as the minute's
 * roll. The forced start lifts the gaps for each Zoi and goes straight to proStart, while the
 * report only reads the ledger, rates and clock and logs what it returns.
 */
import { pickOf } from '../../../chatkit/style/random';
import { fullName } from '../../../core/basics/text';
import { devOn } from '../../../core/build';
import { gameMinute } from '../../../core/clock';
import { IN_GAME } from '../../../core/host-env';
import { log } from '../../../core/log';
import { isOn } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import { type Contact, clock, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { lines } from '../../prompt-text';
import { proKindOf, proTiesRead } from '../../town/ties';
import { tooYoung } from '../../town/world';
import { ledger, startedOn } from './ledger';
import { PRO_FROM_HOUR, PRO_PERSON_REAL_MS, PRO_REAL_GAP_MS, proRate } from './rates';
import { proCandidates } from './roll';
import { proStart } from './start';

const minutes = (ms: number): number => Math.round(ms / 60_000);

/** Has somebody, of this kind of tie if one is named, text first whatever the dice, the hour and the gaps say. */
export function proForce(kind = ''): string {
  if (!IN_GAME || !session.ownerId) return 'Needs the game and a Zoi.';
  if (tooYoung(session.ownerId)) return 'The Zoi you play is too young for a phone.';
  proTiesRead();
  const now = gameMinute() ?? 0;
  // Contacts who are blocked, in a running chat or still waiting for an answer stay out even here.
  const pool = proCandidates(now, true).filter((contact) => !kind || proKindOf(contact) === kind);
  if (pool.length === 0) {
    return kind
      ? `No one in their phone fits "${kind}".`
      : 'No one in their phone can text first (nobody with a friend, family or partner tie who is old enough).';
  }
  const contact = pickOf(pool, Math.random());
  // `night` is left at false, so a forced start goes into the day's count at any hour.
  if (!proStart(contact, now)) return 'No reason fits that tie.';
  return `${fullName(contact)} may text now (see the log: "a Zoi may text first" and "proactive: picked"). If the AI says skip, nothing arrives.`;
}

function rateLine(): string {
  const [cfg, { gap, cap, person, partnerMs }] = [sharedCfg(), proRate()];
  // Dividing by 6 and then by 10 keeps one decimal: a gap of 90 game minutes gives 15, shown as
  // 1.5 h.
  const gameTime = `a text at most every ${Math.round(gap / 6) / 10} h, ${cap} a game day, the same person every ${Math.round(person / 60)} h`;
  const partner = partnerMs ? `, ${minutes(partnerMs)} for a partner` : '';
  const realTime = `${minutes(PRO_REAL_GAP_MS)} min between any two${partner}, ${minutes(PRO_PERSON_REAL_MS)} for the same person`;
  return `Switch: ${isOn(cfg, 'textFirst') ? 'on' : 'OFF'}, rate ${cfg.textFirstRate || 'normal'} (game time: ${gameTime}; real time: ${realTime}).`;
}

function contactEntry(contact: Contact): string {
  const young = tooYoung(contact.entity_id) ? ', too young' : '';
  return `${fullName(contact)} [${contact.relationship_label || 'no label'} -> ${proKindOf(contact) || 'not used'}${young}]`;
}

/** Who may text first, and why not. Names and ties only, since it goes into every copied log. */
export function proPlan(): string {
  proTiesRead();
  const now = gameMinute() ?? 0;
  // Covers the shared game-time gap alone, not the cap or the real-time gaps. At the normal rate,
  // a start at minute 1000 seen at 1100 leaves 180 - 100 = 80.
  const wait = ledger.at === undefined ? 0 : Math.max(0, proRate().gap - (now - ledger.at));
  const { asked, skipped, first } = ledger.stats;
  const hub = devOn() && services.HalcyraReactions?.hub;
  const plan = lines(
    rateLine(),
    `Today: ${startedOn(clock.dayNum)} started; next allowed in ${wait} game min; hour ${clock.hour ?? '?'} (from ${PRO_FROM_HOUR}).`,
    `AI set up: ${sharedCfg().url ? 'yes' : 'NO'}. Asked so far: ${asked}, skipped ${skipped}, first on the list ${first}.`,
    `Contacts: ${session.contacts.map(contactEntry).join('; ') || 'none'}`,
    hub && `Reactions to news: ${hub.describe?.() ?? ''}`,
    `Could text now: ${proCandidates(now).map(fullName).join(', ') || 'nobody'}`,
  );
  log.info('dm', 'proactive plan', plan.split('\n'));
  return plan;
}
