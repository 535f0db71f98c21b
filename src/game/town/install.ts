/*
 * Ties the town's reads to loads, to the game's return and to timers. A loaded save resets the
 * world and, in the game, starts a world read; contacts are read by timer whenever a screen, the
 * phone app or a missing first list calls for it.
 */
import { route, type ScreenName } from '../../chrome/screens';
import { msSince } from '../../core/basics/numbers';
import { door } from '../../core/door';
import { IN_GAME } from '../../core/host-env';
import { gameBack, saveLoaded } from '../../core/lifecycle';
import { phoneLinkState } from '../../core/phone-link';
import { session } from '../../core/session';
import { onTimer } from '../../core/timers';
import { view } from '../../core/view';
import { forgetLostNumbers, ownerKnown, refreshContacts } from './contacts';
import { watchDeathsAndJail } from './deaths-jail';
import { forgetTies } from './ties';
import { goneSet, onWorldReset, world, worldReset } from './world';

const WORLD_RETRY_MS = 5000;
const FOR_THE_PHONE_MS = 60_000;
const PEOPLE_SCREENS: readonly ScreenName[] = ['contacts', 'list', 'thread', 'people', 'profile'];

function watchContacts(): void {
  let reading = false;
  const last = { at: 0, saved: '' };
  const savedNumbers = () => String(door.memory.savedContacts(session.ownerId ?? ''));
  const read = async () => {
    reading = true;
    // Noted before the read starts, so a number saved while it runs still differs from
    // `last.saved` and makes another read due for the phone.
    Object.assign(last, { at: Date.now(), saved: savedNumbers() });
    await refreshContacts(true, true).finally(() => {
      reading = false;
    });
  };
  const shown = () => view.panelOpen && !view.gameBlocked && PEOPLE_SCREENS.includes(route.screen);
  // The phone app says where they are as well, mostly with the panel shut.
  const dueOnThePhone = () =>
    phoneLinkState() === 'connected' &&
    (msSince(last.at) >= FOR_THE_PHONE_MS || savedNumbers() !== last.saved);
  // What writes by itself waits for the first list, which the game may have refused.
  const due = () => shown() || !ownerKnown() || dueOnThePhone();
  // One timed read at a time; `reading` is cleared even when a read fails, or no later one would
  // start.
  onTimer('contacts', read, () => !reading && session.ownerId && due());
}

async function readContactsAnew(): Promise<void> {
  // Must come before the read, which would otherwise skip lost numbers until their ten minutes are
  // over.
  forgetLostNumbers();
  if (session.ownerId) await refreshContacts();
}

function readNewWorld(): void {
  worldReset();
  if (!IN_GAME) return;
  void goneSet();
  // Asks a second time only if no world read has landed by then.
  setTimeout(() => world.landed || goneSet(), WORLD_RETRY_MS);
}

export function installTown(): void {
  saveLoaded.on('forget the world', readNewWorld);
  saveLoaded.on('forget the lost numbers', ({ real }) => real && forgetLostNumbers());
  gameBack.on('read the contacts', readContactsAnew);
  // Who has died is known before the first text.
  onTimer('world read', () => goneSet());
  onWorldReset(forgetTies);
  watchContacts();
  watchDeathsAndJail();
}
