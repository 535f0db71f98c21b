import { convKey } from '../../../conversations/pair';
import { lastText } from '../../../conversations/texts';
import { fresh } from '../../../core/async';
import { fullName, isZoi } from '../../../core/basics/text';
import { gameMinute } from '../../../core/clock';
import { saveGame, saveState } from '../../../core/host-env';
import { services } from '../../../core/services';
import { type Contact, clock, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { isRecent } from '../../social/rings/limits';
import { callAllowed, callRate, callRecord } from '../../social/rings/record';
import { callOffer, mayDisturb, ringIncoming, takesCalls } from '../../social/rings/ring';
import { isBusy } from '../../store/chat-state';
import { getConv } from '../../store/records';
import { isGone, isJailed, whyAway } from '../../town/deaths-jail';
import type { TieKind } from '../../town/tie-kinds';
import { proKindOf, proTies, proTiesRead } from '../../town/ties';
import { tooYoung } from '../../town/world';
import { PRO_RETRY_MIN, pickWeighted, proContactWeight } from '../draw';
import { callDecide } from './decide';
import { isAsleep } from './lines';

const FIRST_HOUR = 7;
const LAST_HOUR = 22;
/** A roll whose reads never answer holds the next ones up for no longer. */
const ROLL_DEADLINE_MS = 90_000;

const WHO_RINGS: readonly TieKind[] = ['friend', 'best', 'family', 'partner'];

/** Stands for the roll that is on its way; one that finds another here stops. */
let pending: object | null = null;

export function dropRoll(): void {
  pending = null;
}

/** Asked again after every wait: the player may have done anything meanwhile. */
function isGoodMoment(me: string): boolean {
  const { hour } = clock;
  const daytime = hour !== null && hour >= FIRST_HOUR && hour <= LAST_HOUR;
  return daytime && takesCalls() && Boolean(sharedCfg().url) && mayDisturb(me);
}

const isFree = (id: string, me: string): boolean =>
  !tooYoung(id) && !getConv(id)?.block && !isBusy(convKey(me, id));

function mayRing(contact: Contact, me: string, now: number): boolean {
  const id = String(contact.entity_id);
  if (!isZoi(id) || id === me || !WHO_RINGS.includes(proKindOf(contact))) return false;
  const conv = getConv(id);
  const waitsForAnAnswer = conv && (conv.unread[me] || lastText(conv)?.from === id);
  if (waitsForAnAnswer || isRecent(callRecord().tried[id], PRO_RETRY_MIN, now)) return false;
  return !whyAway(id) && isFree(id, me) && callAllowed(id);
}

/** Who thinks of ringing, by what is known already: it asks the game nothing. */
export function pickCaller(me: string, now: number): Contact | null {
  const rate = callRate();
  const pool = session.contacts.filter((contact) => mayRing(contact, me, now));
  return pickWeighted(pool, (contact) => proContactWeight(contact, now, rate));
}

/** Awake, alive and at large. `whyAway()` alone knows only what was asked before. */
async function areFree(...ids: string[]): Promise<boolean> {
  const against = await Promise.all(ids.flatMap((id) => [isAsleep(id), isGone(id, true), isJailed(id)]));
  return against.every((answer) => answer === false);
}

async function tryCall(contact: Contact, me: string, current: () => boolean): Promise<void> {
  const id = String(contact.entity_id);
  const stillGood = () => current() && isGoodMoment(me) && isFree(id, me) && callOffer(me, id);
  if (!(await areFree(me, id)) || !stillGood()) return;

  const [conv, now] = [getConv(id, true), gameMinute()];
  if (!conv || now === null) return;
  Object.assign(conv.names, { [id]: fullName(contact), [me]: session.ownerName });
  const messages = conv.msgs.length;
  callRecord().tried[id] = now;
  saveGame();

  const plan = await callDecide(conv, me, id);
  if (!plan || !stillGood() || !(await areFree(me, id))) return;
  if (stillGood() && conv.msgs.length === messages) ringIncoming(conv, id, me, plan);
}

/** Once a minute: somebody close may ring. Most minutes end at the dice, before any contact is looked at. */
export async function callAutoTick(): Promise<void> {
  const [me, now] = [session.ownerId, gameMinute()];
  if (!me || now === null || pending || session.contacts.length === 0) return;
  if (!services.HalcyraChat?.context || !isGoodMoment(me)) return;
  proTiesRead();
  const contact = proTies() && Math.random() < callRate().chance && pickCaller(me, now);
  if (!contact) return;

  const roll = {};
  pending = roll;
  const free = () => pending === roll && dropRoll();
  const deadline = setTimeout(free, ROLL_DEADLINE_MS);
  try {
    await tryCall(
      contact,
      me,
      fresh(() => [pending, saveState(), session.ownerId]),
    );
  } finally {
    clearTimeout(deadline);
    free();
  }
}
