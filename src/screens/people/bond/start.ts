/** Asks once how the player knows the Zoi they play. */
import { askConfirm } from '../../../chrome/dialogs/confirm';
import { openPicker } from '../../../chrome/dialogs/picker';
import { setStatus } from '../../../chrome/kit/states';
import { route } from '../../../chrome/screens';
import { tour } from '../../../chrome/tour';
import { samePlayed } from '../../../core/async';
import { $ } from '../../../core/basics/dom';
import type { Bond, BondStart } from '../../../core/brain/bond';
import { door } from '../../../core/door';
import { gate } from '../../../core/gate';
import { session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { bondAsked, bondWarm } from './asked';
import { coupleAllowed } from './bar';
import { playedFirst, renderBondRow } from './card';
import { openBondCustom, startWarning } from './custom';

/**
 * Handed to gate.front only when no answer was fetched ahead.
 */
const FRONT_MS = 4000;

/**
 * The key goes to the brain, and the title is repeated in the confirm dialog. The order here is
 * the order in the sheet.
 */
const STARTS: readonly (readonly [key: BondStart, title: string, sub: string])[] = [
  ['fresh', 'Just met', 'They treat you as a stranger and get to know you'],
  ['acquaintance', 'Acquaintances', 'They know you a little'],
  ['friends', 'Friends', 'Friends who text easily'],
  ['close', 'Close friends', 'Close friends who tell each other things'],
  ['badterms', 'On bad terms', 'Something went wrong between you'],
  ['together', 'Together', 'A couple (adults only)'],
];

/** The played Zoi, when the sheet may still have to ask about them. */
function unasked(): string | null {
  const me = session.ownerId;
  return me && !bondAsked.has(me) && door.has('chat', 'bondGet') ? me : null;
}

/**
 * Fetches the bond ahead of time so that askBondOnce need not wait. A failed or offline answer is
 * not kept, so a later call tries again.
 */
export async function bondWarmUp(): Promise<void> {
  const me = unasked();
  if (!me || bondWarm.has(me)) return;
  const stillPlayed = samePlayed();
  const bond = await door.chat.bondGet(me).catch(() => null);
  // All of this is checked after the wait: another Zoi may be played by now, or the sheet may have
  // asked already.
  if (bond && !bond.offline && stillPlayed() && !bondAsked.has(me)) bondWarm.set(me, bond);
}

function confirmStart(me: string, key: BondStart, label: string): void {
  // Taken when the dialog opens, so a Yes tapped after the played Zoi has changed sets nothing.
  const stillPlayed = samePlayed();
  async function start(): Promise<void> {
    if (!stillPlayed()) return;
    const { ok, offline } = await door.chat.bondSet(me, key);
    if (!ok && offline)
      setStatus($('you-status'), 'The game is closed. Choose again when it is open.', 'bad');
    else void renderBondRow();
  }
  askConfirm({
    title: `Start as “${label}”?`,
    msg: startWarning(playedFirst(), 'over'),
    yes: 'Start',
    tone: 'primary',
    onYes: start,
  });
}

function openSheet(me: string, bond: Bond): void {
  const first = playedFirst();
  const couple = coupleAllowed(bond.adult, sharedCfg().playerAge);
  // Drops only the couple row, and only when coupleAllowed says no.
  const starts = STARTS.filter(([key]) => couple || key !== 'together');
  openPicker({
    title: `How do you know ${first}?`,
    note: () =>
      `Choose once. It sets how ${first} sees you from the start, and only changes with how you text, unless you turn on Edit feelings and relationships in Settings > Memory. Close this to start as someone they have just met; your first text settles it.`,
    items: [
      ...starts.map(([key, title, sub]) => ({ title, sub, onPick: () => confirmStart(me, key, title) })),
      {
        title: 'Custom...',
        sub: 'Write your own, and set the bars yourself',
        // The custom screen gets the same couple answer as its adult flag, which locks the Romance
        // bar when it is false.
        onPick: () => openBondCustom(me, first, couple),
      },
    ],
    // With the mark gone, a later askBondOnce may ask about this Zoi again.
    onClose: () => bondAsked.delete(me),
  });
}

export async function askBondOnce(): Promise<void> {
  const me = unasked();
  if (!me || tour.active()) return;
  // Marked before the first await, so a second call during the wait ends in unasked() and cannot
  // open a second sheet.
  bondAsked.add(me);
  const warm = bondWarm.get(me);
  // A warmed answer is used once; the next time the bond is read anew.
  bondWarm.delete(me);
  if (!warm) gate.front(FRONT_MS);
  const stillPlayed = samePlayed();
  const bond = await (warm ?? door.chat.bondGet(me).catch(() => null));
  // The question could not be put now, so the mark is taken back. Otherwise the sheet opens only
  // for a bond with no start that is not stale, and only if the same Zoi is still played.
  if (bond?.offline || route.screen !== 'halcyra' || tour.active()) bondAsked.delete(me);
  else if (bond && !bond.start && !bond.stale && stillPlayed()) openSheet(me, bond);
}
