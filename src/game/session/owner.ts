import { sameLoad } from '../../core/async';
import { errorText } from '../../core/basics/text';
import { refreshClock } from '../../core/clock';
import { call } from '../../core/command';
import { gate } from '../../core/gate';
import { PREVIEW, saveState } from '../../core/host-env';
import { ownerChange, type Swap, saveLoaded } from '../../core/lifecycle';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { PREVIEW_OWNER, session, UNNAMED } from '../../core/session';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { bootCap, bootGoing, bootHas, bootStep } from '../boot-steps';
import { liveFeed } from '../live-feed';
import { refreshContacts, resolveOwnerName } from '../town/contacts';

const OWNER_POLL_MS = 2000;
const OWNER_VERIFY_MS = 15_000;
const SWAP_FRONT_MS = 4000;
const CONTACTS_ROW_MS = 8000;

const checks = {
  running: false,
  startedAt: 0,
  answeredAt: 0,
  /** When the game itself last named a Zoi. */
  namedAt: 0,
  /** Another save was loaded since: the owner's id may be somebody else's there. */
  doubted: false,
};

/** Call it before the "zoi" row ends: with no row going, the start-up cover would leave a half-loaded hub. */
export function beginContactsRow(): void {
  bootStep('begin', 'contacts', 'Reading your contacts');
  bootCap('contacts', CONTACTS_ROW_MS, 'not yet');
}

/** Reads the contacts behind the cover's row, which says so honestly when that fails. */
export async function withContactsRow(read: () => Promise<void>): Promise<void> {
  try {
    await read();
    if (bootGoing('contacts')) bootStep('done', 'contacts');
  } catch (error) {
    if (bootGoing('contacts')) bootStep('skipped', 'contacts', 'not read');
    throw error;
  }
}

function takeOwner({ to, isSwap }: Swap): void {
  session.ownerId = to;
  session.ownerName = session.nameCache[to] ?? UNNAMED;
  session.contacts = [];
  if (!isSwap || view.coverReload) beginContactsRow();
  if (bootHas('zoi')) bootStep('done', 'zoi');
}

const readContacts = ({ to }: Swap) =>
  withContactsRow(async () => {
    await refreshContacts();
    await resolveOwnerName(to);
  });

async function changeOwner(swap: Swap): Promise<void> {
  try {
    for (const name of ownerChange.order) {
      // A save loaded under the lock: its threads wait for the Zoi that this save names.
      if (name === 'fold the legacy threads' && checks.doubted) continue;
      const step = ownerChange.runStep(name, swap);
      if (step instanceof Promise) await step;
    }
  } catch (error) {
    // The icon's loading ring must not turn for ever. The lock opens by its own guard.
    ownerChange.runStep('say ready', swap);
    throw error;
  }
}

const noSwap = (id: string): Swap => ({ from: id, to: id, isSwap: false, locked: false });

/** The same id under another save: no swap, but the name and the contacts are another person's. */
async function meetAgain(id: string): Promise<void> {
  // A lock that is up still shows the other person.
  const meeting = { ...noSwap(id), locked: view.lockShown };
  ownerChange.runStep('fold the legacy threads', meeting);
  await ownerChange.runStep('raise the lock', meeting);
  await refreshContacts();
  await resolveOwnerName(id);
  ownerChange.runStep('hide the icon from a child', meeting);
  ownerChange.runStep('close for a child', meeting);
  ownerChange.runStep('fill the lock', meeting);
}

async function askWhoIsPlayed(): Promise<string | null> {
  const current = sameLoad();
  const id = (await call('entity.get_possessed'))?.entity_id ?? -1;
  checks.answeredAt = Date.now();
  if (String(id) === '-1' || !current()) return PREVIEW ? PREVIEW_OWNER : null;
  checks.namedAt = checks.answeredAt;
  return String(id);
}

async function checkOwnerNow(): Promise<boolean> {
  const askedAt = Date.now();
  const quietMs = checks.answeredAt ? askedAt - checks.answeredAt : -1;
  const to = await askWhoIsPlayed();
  if (!to) return false;
  const { doubted } = checks;
  checks.doubted = false;
  // Until its next read, new texts would be stamped with the previous save's day.
  if (doubted) void refreshClock(true);
  const from = session.ownerId;
  if (to === from) {
    if (bootGoing('zoi')) bootStep('done', 'zoi');
    if (doubted) await meetAgain(to);
    return false;
  }
  const isSwap = from !== null;
  if (isSwap) {
    session.zoiSwitches++;
    gate.front(SWAP_FRONT_MS);
  }
  const timing = { answer_ms: Date.now() - askedAt, quiet_before_ms: quietMs };
  log.info('owner', isSwap ? 'possessed Zoi changed' : 'possessed Zoi', { from, to, ...timing });
  await changeOwner({ from, to, isSwap, locked: isSwap && view.panelOpen });
  // At the load nothing could be answered as the previous save's Zoi, who still counted as played.
  if (doubted) saveLoaded.runStep('resend what was left on sent', { state: saveState(), real: true });
  return true;
}

/** The report file may only confirm the owner, and only for a while; a swap is the game's word alone. */
async function ownerSameByFeed(): Promise<boolean> {
  const feed = liveFeed();
  if (!feed || !session.ownerId || Date.now() - checks.namedAt >= OWNER_VERIFY_MS) return false;
  await feed.read();
  if (String(feed.played()) !== session.ownerId) return false;
  checks.answeredAt = Date.now();
  return true;
}

/**
 * The game has no event for a change of possession, so it is asked. True when this check set an owner.
 * One check runs at a time, until the new owner's contacts are read. Never rejects.
 */
export async function checkOwner(viaFeed = false): Promise<boolean> {
  if (checks.running) return false;
  checks.running = true;
  checks.startedAt = Date.now();
  try {
    return viaFeed && (await ownerSameByFeed()) ? false : await checkOwnerNow();
  } catch (error) {
    log.warn('owner', 'could not check who is played', { error: errorText(error) });
    return false;
  } finally {
    checks.running = false;
  }
}

/** In another save the same ids are other people, with other names. */
function doubtOwner(): void {
  Object.assign(checks, { doubted: true, namedAt: 0 });
  session.ownerName = UNNAMED;
  session.known = {};
  for (const id of Object.keys(session.nameCache)) delete session.nameCache[id];
}

export function installOwner(): void {
  ownerChange.on('take the owner', takeOwner);
  ownerChange.on('tell the brain', ({ to }) => {
    services.HalcyraChat?.setOwner?.(to);
    services.HalcyraActions?.syncMoodName?.(to);
  });
  ownerChange.on('read the contacts', readContacts);
  saveLoaded.on('doubt the owner', ({ real }) => real && doubtOwner());
  saveLoaded.on('fold the legacy threads', () => {
    const id = session.ownerId;
    if (id && !checks.doubted) ownerChange.runStep('fold the legacy threads', noSwap(id));
  });
  onTimer(
    'possession check',
    () => checkOwner(true),
    () => view.panelOpen || Date.now() - checks.startedAt >= OWNER_POLL_MS,
  );
}
