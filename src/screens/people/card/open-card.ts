import { route } from '../../../chrome/screens';
import { nameIn } from '../../../conversations/names';
import { fresh } from '../../../core/async';
import { door } from '../../../core/door';
import { type Contact, contactById, knownOwnerName, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { profileUpdate } from '../rows/motion';
import { profileRead, profileScope } from '../rows/scope';
import type { CardKind } from './tab-table';

/** One filling of the card: whose it is, and whether it is still the one that shows. */
export interface Card {
  id: string;
  kind: CardKind;
  /** The real name, never a nickname. */
  name: string;
  contact: Contact | null;
  /** False once another person, played Zoi or save has come, or the card was filled anew. */
  current(): boolean;
}

let loadNumber = 0;

export function pfKind(): CardKind {
  if (route.profileId === 'player') return 'you';
  return route.profileId === session.ownerId ? 'own' : 'zoi';
}

const NAMES: Record<CardKind, (id: string) => string> = {
  you: () => sharedCfg().playerName?.trim() || 'You',
  own: () => knownOwnerName() || 'Your Zoi',
  zoi: (id) => nameIn(door.threads.get(id), id),
};

export function openCard(): Card {
  const id = route.profileId ?? '';
  const kind = pfKind();
  const current = fresh(() => [profileScope(), loadNumber]);
  return { id, kind, name: NAMES[kind](id), contact: contactById(id), current };
}

/** From here on, the answers to every earlier filling are dropped. */
export function nextLoad(): Card {
  loadNumber++;
  return openCard();
}

/** For a change that waits on a question or a timer: true while the card is the one it was asked on. */
export const sameCard = (): (() => boolean) => fresh(() => [profileScope()]);

/** Reads, sharing a pending read of that key, and draws the answer unless the card has moved on meanwhile. */
export function landed<Answer>(
  { current }: Pick<Card, 'current'>,
  key: string,
  read: () => Answer | Promise<Answer>,
  draw: (answer: Answer) => void,
  drawFailure?: () => void,
): void {
  profileRead(key, read).then(
    (answer) => current() && profileUpdate(() => draw(answer)),
    () => current() && drawFailure && profileUpdate(drawFailure),
  );
}

/** Folds a part away but keeps its place: the game's view moves a part that was hidden to the end of the card. */
export function collapse(part: Element, gone: boolean): void {
  part.classList.toggle('pf-gone', gone);
}
