/*
 * Turns a chosen contact into a running exchange. It finds one reason to text, books the start in
 * the ledger, draws a manner line and hands the reason to the exchange as its prompt. A reason
 * from the table is drawn first, and one that is true of the pair may then replace it. The booking
 * is keyed by the pair, which is how the outcome finds it again.
 */
import { pickOf } from '../../../chatkit/style/random';
import { convKey } from '../../../conversations/pair';
import { guarded } from '../../../core/async';
import { fullName } from '../../../core/basics/text';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { type Contact, clock, firstNameIn, knownOwnerName, session } from '../../../core/session';
import { startExchange } from '../../exchange/start';
import { present, T } from '../../prompt-text';
import { treatReason } from '../../social/treat/texts';
import type { TieKind } from '../../town/tie-kinds';
import { proKindOf } from '../../town/ties';
import { proShortlist } from '../draw';
import { withName } from '../reasons';
import { chatFor, YOUR_FRIEND } from '../unasked';
import { bookStart, ledger, proPlanCooling } from './ledger';
import { mayBeRomantic } from './romance';

const PRO_KNOWS_CHANCE = 0.5;
const SKILL_CHANCE = 0.4;

/** One is drawn for each start. It sets the manner of the text, never its topic. */
const PRO_STYLES = [
  'Keep it very short: a few words.',
  'Open with a question instead of a greeting.',
  'Skip the greeting; start straight with what is on your mind.',
  'Make it playful.',
  'Make it low-key, a little sleepy.',
  'Be a bit vague, like you are half-distracted.',
  'Send a passing thought, not a catch-up.',
  'Be warm and direct.',
  'Sound a little dry, a little teasing.',
  'Write it the way you would text in a hurry.',
];

export function drawProStyle(): void {
  ledger.style = pickOf(PRO_STYLES, Math.random());
}

interface Why {
  id: string;
  text: string;
  asksOut?: boolean;
  /** The key of the news that it passes on. */
  heard?: string;
}

function newsToPassOn(zoi: string, me: string, kind: TieKind): Why | null {
  const [rule, news] = [services.HalcyraNewsAct?.current?.(), services.HalcyraNews];
  if (!rule || !news || kind === 'rival' || Math.random() >= PRO_KNOWS_CHANCE) return null;
  const meant = rule.promptOpts?.(zoi, me)?.also ?? {};
  // Takes the first listed news that is no probe and whose key the rule's options name for this
  // pair.
  const item = news.list?.()?.find(({ key, probe }) => !probe && key && key in meant);
  if (!item) return null;
  // `{mine}` is put in as itself, so the placeholder survives until proStart gives the text to
  // withName.
  const text = T('dm.proactive.knows', { what: news.sentenceOf?.(item) ?? '', mine: '{mine}' });
  return { id: 'knows', text, heard: item.key };
}

function skillToShow(zoi: string, _me: string, kind: TieKind): Why | null {
  const hub = services.HalcyraReactions?.hub;
  const skill = kind !== 'rival' && kind !== 'stranger' && hub?.latelySkill?.(zoi);
  if (!skill || Math.random() >= SKILL_CHANCE) return null;
  // Reached only once the draw has succeeded, so a failed draw leaves this call unmade.
  hub?.lately?.(zoi, true);
  const text = `You got really good at ${skill} lately and feel like telling {mine} about it, a little proud.`;
  return { id: 'skill', text };
}

const grievance = (zoi: string, me: string): Why | null => treatReason(zoi, me, '{mine}');

/** Something true of this pair beats a reason from the table. The first that has one gives it. */
const TRUE_REASONS = [newsToPassOn, skillToShow, grievance];

function reasonFor(zoi: string, me: string, kind: TieKind, now: number): Why | null {
  const romanceOk = kind === 'partner' && mayBeRomantic(me, zoi);
  // Without a table reason for the tie there is no start at all, even if a true reason exists.
  const [drawn] = proShortlist(kind, ledger.last[zoi], proPlanCooling(zoi, now), romanceOk);
  if (!drawn) return null;
  // Order matters. For a friend with both news and a skill to tell, news wins half the time and
  // the skill 0.5 * 0.4 = 20%; the other 30% goes on to the grievance, then to the drawn reason.
  for (const find of TRUE_REASONS) {
    const reason = guarded('dm', 'a reason to text first', () => find(zoi, me, kind));
    if (reason?.text) return reason;
  }
  const places = drawn.asksOut ? services.HalcyraPlans?.placesLine?.() : undefined;
  return { ...drawn, text: present(drawn.text, places?.trim()).join(' ') };
}

/** Has this contact text the played Zoi, for one reason. False when none fits their tie. */
export function proStart(contact: Contact, now: number, night = false): boolean {
  const [zoi, me, kind] = [String(contact.entity_id), session.ownerId, proKindOf(contact)];
  const reason = me && reasonFor(zoi, me, kind, now);
  // Leaves before anything is booked, so a contact without a reason uses up no gap and no place in
  // the day's count.
  if (!me || !reason) return false;

  // Everything is booked first: the exchange may report a refusal before it returns.
  const { id: reasonId, heard, asksOut = false } = reason;
  bookStart(convKey(me, zoi), { zoi, reasonId, heard, asksOut, at: now, counted: !night }, clock.dayNum);
  drawProStyle();
  const conv = chatFor(me, zoi, { [zoi]: fullName(contact), [me]: session.ownerName });
  // Read after the booking, so a daytime start is already in the number.
  const today = ledger.today.n;
  log.info('dm', 'a Zoi may text first', { from: zoi, to: me, kind, shortlist: [reasonId], today });
  const why = withName(reason.text, firstNameIn(knownOwnerName()) || YOUR_FRIEND);
  startExchange(conv, me, zoi, 'proactive', why);
  return true;
}
