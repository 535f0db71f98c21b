/*
 * Connects the brain's reactions hub to the game: it supplies facts about contacts, ties, ages and
 * deaths, and delivers a reaction as a text. reactWire registers both sides; the hub can ask
 * reactDmReady for "go", "wait" or a "drop" with its reason, and have reactDmSend write the text.
 * Ties are kept for a minute in a shared map that is emptied when the world resets.
 */
import { convKey } from '../../conversations/pair';
import { lastText } from '../../conversations/texts';
import { sameLoad } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { fullName, isZoi } from '../../core/basics/text';
import type { Reaction } from '../../core/brain/town/news';
import { devOn } from '../../core/build';
import { gameMinute } from '../../core/clock';
import { bgCall } from '../../core/command';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { contactById, session } from '../../core/session';
import { present, T } from '../prompt-text';
import { mayDisturb } from '../social/rings/ring';
import { type ExchangeOutcome, isBusy } from '../store/chat-state';
import { getConv } from '../store/records';
import { proKindOf } from '../town/ties';
import { knownGone, onWorldReset, tooYoung } from '../town/world';
import { deathsOf, deathTiesOf } from './news/grief';
import { age } from './news/hooks';
import { chatFor, textUnasked } from './unasked';

const TIE_KEPT_MS = 60_000;
const WATCHED_KINDS = ['partner', 'best', 'family', 'friend'];
const TIE_BY_TIER: Record<string, string> = { family: 'family', romance: 'partner', close: 'best' };
const DROPPED: ExchangeOutcome = { status: 'dropped', shown: 0 };

/** By the reader's id, ">" and the other's. */
const reactTies = new Map<string, { at: number; tie: Promise<string> }>();

async function nameById(id: string): Promise<string> {
  const contact = contactById(id);
  if (contact) return fullName(contact);
  const info = await bgCall('entity.get_character_info', { entity_id: Number(id) });
  // Falls from the full name to the plain name and then to "someone", so a prompt never gets an
  // empty name.
  return fullName(info ?? {}) || info?.name || 'someone';
}

/** A failed read rejects: the rules about family must be able to tell "no tie" from "not known". */
async function readTie(reader: string, other: string): Promise<string> {
  const all = (await bgCall('relationships.list', { owner_id: Number(reader) }))?.relationships;
  if (!Array.isArray(all)) throw new Error('the tie could not be read');
  const found = all.find(({ target_id }) => String(target_id) === String(other));
  // An empty string means the list was read and holds no such person, which differs from the error
  // above.
  if (!found) return '';
  return found.is_family
    ? 'family'
    : (TIE_BY_TIER[services.HalcyraVoice?.closeness?.(found.stats) ?? ''] ?? '');
}

function reactTie(reader: string, other: string): Promise<string> {
  // The direction matters: "1>2" and "2>1" are separate entries, since each is read from the list
  // of its own reader.
  const key = `${reader}>${other}`;
  const kept = reactTies.get(key);
  if (kept && msSince(kept.at) < TIE_KEPT_MS) return kept.tie;
  // The promise is stored and not its result, so callers that ask while the read is still running
  // share it.
  const read = { at: Date.now(), tie: readTie(reader, other) };
  reactTies.set(key, read);
  // A failed read is removed so that the next call tries again. The comparison protects a newer
  // entry under the same key from a late failure of an old read. The caller still sees the
  // rejection, as the original promise is returned.
  read.tie.catch(() => reactTies.get(key) === read && reactTies.delete(key));
  return read.tie;
}

/** Empty unless it can only be one person. */
async function whoDied(zoi: string): Promise<string> {
  const grieved = await deathsOf(zoi);
  // The ties are only consulted when no deaths were found. Taking two entries is enough to tell
  // one from several: one gives its id, none or two give an empty string.
  const [one, another] = grieved.length > 0 ? grieved : await deathTiesOf(zoi);
  return one && !another ? one.id : '';
}

function reactDmReady(plan: Reaction): string {
  const [me, speaker] = [String(plan.me), String(plan.speaker)];
  if (!isZoi(me) || me === speaker) return 'drop:no one to text';
  // Only the played Zoi's contacts are known.
  if (me === session.ownerId && !contactById(speaker)) return 'drop:no longer in the phone';
  if (tooYoung(speaker)) return 'drop:too young';
  const conv = getConv(speaker, false, me);
  if (conv?.block) return 'drop:blocked';
  // Both conditions can pass, so the answer is "wait" and not a drop.
  if (isBusy(convKey(me, speaker)) || !mayDisturb(me)) return 'wait';
  // Holds back while the reader has something unread or the last text came from the same speaker,
  // so texts do not pile up unanswered. A pair without a chat yet gets "go".
  return conv && (conv.unread[me] || lastText(conv)?.from === speaker) ? 'wait' : 'go';
}

async function reactDmSend(plan: Reaction): Promise<ExchangeOutcome> {
  const [me, speaker] = [String(plan.me), String(plan.speaker)];
  if (!isZoi(me)) return DROPPED;
  // Has to be taken before the first await, because it marks the load that the later check
  // compares with.
  const inSameLoad = sameLoad();
  const played = me === session.ownerId;
  const [theirs, mine] = await Promise.all([nameById(speaker), played ? session.ownerName : nameById(me)]);
  // Looking up names can take a while, and by then another save may be loaded or the reaction
  // outdated. Nothing has been written so far, so dropping leaves no empty chat behind.
  if (!inSameLoad() || plan.isCurrent?.() === false) return DROPPED;

  const conv = chatFor(me, speaker, { [speaker]: theirs, [me]: mine });
  const { types, scope, big, why, style } = plan;
  const type = types.join('+');
  log.info('dm', 'milestone text', { from: speaker, to: me, type, scope, big: Boolean(big), played });
  // Without a style only the why remains. With "Be brief." the event reads "They got married. The
  // manner of this text: Be brief."
  const event = present(why, style && T('proactive.style', { style })).join(' ');
  return textUnasked(conv, me, speaker, 'milestone', event);
}

const contacts = () =>
  session.contacts.map((contact) => ({
    id: String(contact.entity_id),
    kind: proKindOf(contact),
    label: contact.relationship_label ?? '',
  }));

/** The brain's hub decides who reacts to a milestone and when. It is told what only the screens know, and texts through them. */
export function reactWire(): void {
  const hub = services.HalcyraReactions?.hub;
  if (!hub) return;
  // Without this, a tie read in one world could answer for the same ids in the next for up to a
  // minute.
  onWorldReset(() => reactTies.clear());
  hub.use({
    contacts,
    // flatMap drops contacts of other kinds by returning an empty list for them, so only partners,
    // best friends, family and friends are polled.
    pollIds: () => contacts().flatMap(({ id, kind }) => (WATCHED_KINDS.includes(kind) ? id : [])),
    nameOf: nameById,
    young: tooYoung,
    stage: age,
    gone: knownGone,
    whoDied,
    tie: reactTie,
    stageWord: async (stat, level) => (await services.HalcyraChat?.stageWord?.(stat, level)) ?? '',
    gameMin: gameMinute,
    dev: devOn,
    log,
  });
  // A send that throws is reported as dropped, so the hub gets an outcome and no rejection.
  hub.output('dm', { ready: reactDmReady, send: (plan) => reactDmSend(plan).catch(() => DROPPED) });
}
