import { fresh, sameLoad } from '../../core/async';
import { msSince } from '../../core/basics/numbers';
import { errorText } from '../../core/basics/text';
import { forgetDay, newClock } from '../../core/clock';
import { call } from '../../core/command';
import { gate } from '../../core/gate';
import { gameLoadSeq, PREVIEW, takeEmptyRecord } from '../../core/host-env';
import { ownerChange, type Swap, saveLoaded } from '../../core/lifecycle';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { forgetNames, PREVIEW_OWNER, session, UNNAMED } from '../../core/session';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { bootCap, bootGoing, bootHas, bootStep } from '../boot-steps';
import { askFeed } from '../live-feed';
import { refreshContacts, resolveOwnerName } from '../town/contacts';

const OWNER_POLL_MS = 2000;
const OWNER_VERIFY_MS = 15_000;
const SWAP_FRONT_MS = 4000;
const CONTACTS_ROW_MS = 8000;
/** A save's data comes with its people, or at the latest so long after them. */
const DATA_LATE_MS = 60_000;

const checks = {
  /** The check under way, until it has set the owner. */
  running: null as object | null,
  startedAt: 0,
  answeredAt: 0,
  /** When the game itself last named a Zoi. */
  namedAt: 0,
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
  if (!isSwap) setTimeout(takeEmptyRecord, DATA_LATE_MS);
  if (!isSwap || view.coverReload) beginContactsRow();
  if (bootHas('zoi')) bootStep('done', 'zoi');
}

const readContacts = ({ to }: Swap) =>
  withContactsRow(async () => {
    await refreshContacts();
    await resolveOwnerName(to);
  });

/** For the same id under another save: no swap, but the name and the contacts are another person's. */
const SECOND_MEETING: typeof ownerChange.order = [
  // One that is up still shows the other person.
  'raise the lock',
  'fold the legacy threads',
  'read the contacts',
  'hide the icon from a child',
  'say ready',
  'close for a child',
  'fill the lock',
];

/** Takes the steps until another swap or load has come, whose own steps then follow. */
async function meet(steps: typeof ownerChange.order, swap: Swap): Promise<void> {
  const current = fresh(() => [session.zoiSwitches, gameLoadSeq()]);
  try {
    for (const name of steps) {
      // The reads can take a minute, in which the next swap must be seen.
      if (name === 'read the contacts') checks.running = null;
      const step = ownerChange.runStep(name, swap);
      if (step instanceof Promise) await step;
      if (!current()) return;
    }
  } catch (error) {
    // The icon's loading ring must not turn for ever. The lock opens by its own guard.
    if (current()) ownerChange.runStep('say ready', swap);
    throw error;
  }
}

const noSwap = (id: string): Swap => ({ from: id, to: id, isSwap: false, locked: false });

async function askWhoIsPlayed(): Promise<string | null> {
  const current = sameLoad();
  const id = (await call('entity.get_possessed'))?.entity_id ?? -1;
  checks.answeredAt = Date.now();
  if (String(id) === '-1' || !current()) return PREVIEW ? PREVIEW_OWNER : null;
  // What waits for the owner may write at once.
  await newClock();
  if (!current()) return null;
  checks.namedAt = checks.answeredAt;
  return String(id);
}

async function checkOwnerNow(): Promise<boolean> {
  const askedAt = Date.now();
  const quietMs = checks.answeredAt ? askedAt - checks.answeredAt : -1;
  const to = await askWhoIsPlayed();
  if (!to) return false;
  const doubted = session.ownerDoubted;
  session.ownerDoubted = false;
  const from = session.ownerId;
  if (to === from) {
    if (bootGoing('zoi')) bootStep('done', 'zoi');
    if (doubted) await meet(SECOND_MEETING, { ...noSwap(to), locked: view.lockShown });
    return false;
  }
  const isSwap = from !== null;
  if (isSwap) {
    session.zoiSwitches++;
    gate.front(SWAP_FRONT_MS);
  }
  const timing = { answer_ms: Date.now() - askedAt, quiet_before_ms: quietMs };
  log.info('owner', isSwap ? 'possessed Zoi changed' : 'possessed Zoi', { from, to, ...timing });
  await meet(ownerChange.order, { from, to, isSwap, locked: isSwap && view.panelOpen });
  return true;
}

/** The report file may only confirm the owner, and only for a while; a swap is the game's word alone. */
async function ownerSameByFeed(): Promise<boolean> {
  if (!session.ownerId || msSince(checks.namedAt) >= OWNER_VERIFY_MS) return false;
  if (String(await askFeed((feed) => feed.played())) !== session.ownerId) return false;
  checks.answeredAt = Date.now();
  return true;
}

/**
 * The game has no event for a change of possession, so it is asked. True when this check set an owner, whose
 * contacts have then been read. One check runs at a time, until the owner is set. Never rejects.
 */
export async function checkOwner(viaFeed = false): Promise<boolean> {
  if (checks.running) return false;
  const check = {};
  checks.running = check;
  checks.startedAt = Date.now();
  try {
    return viaFeed && (await ownerSameByFeed()) ? false : await checkOwnerNow();
  } catch (error) {
    log.warn('owner', 'could not check who is played', { error: errorText(error) });
    return false;
  } finally {
    if (checks.running === check) checks.running = null;
  }
}

/** In another save the same ids are other people. Only the owner's stays, until the game names somebody. */
function doubtOwner(): void {
  Object.assign(checks, { running: null, namedAt: 0 });
  session.ownerDoubted = true;
  session.ownerName = UNNAMED;
  session.contacts = [];
  session.known = {};
  forgetNames();
  forgetDay();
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
    if (id && !session.ownerDoubted) ownerChange.runStep('fold the legacy threads', noSwap(id));
  });
  onTimer(
    'possession check',
    () => checkOwner(true),
    () => view.panelOpen || msSince(checks.startedAt) >= OWNER_POLL_MS,
  );
}
