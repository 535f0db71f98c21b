/*
 * Shows the people saved in the played Zoi's phone, in groups that fold and can be searched.
 * Entering the screen and typing both end in `renderPeople`, which draws the header and the Zoi's
 * own card at once, waits for the people, and then draws the groups if the screen, the Zoi and the
 * load are still the same. `list` keeps between draws what the page can't tell: chosen folds, the
 * count, and whose people are shown.
 */
import { onTap } from '../../../chrome/kit/buttons';
import { onTyped } from '../../../chrome/kit/fields';
import { foldCard, isFolded } from '../../../chrome/kit/fold';
import { box, card, fill } from '../../../chrome/kit/page';
import { chevron, infoRow } from '../../../chrome/kit/rows';
import { defineScreen, route } from '../../../chrome/screens';
import { fresh } from '../../../core/async';
import { $, el, setHidden, setNote, setText } from '../../../core/basics/dom';
import { fullNames, plainName } from '../../../core/basics/text';
import { door } from '../../../core/door';
import { gameLoadSeq, PREVIEW } from '../../../core/host-env';
import { saveLoaded } from '../../../core/lifecycle';
import { contactById, knownOwnerName, ownerFirst, session } from '../../../core/session';
import { contactsUnreadWords, noAnswerWords } from '../../../world/contacts';
import { GROUPS, type Group } from '../../../world/tie-groups';
import { loadPeople, type People } from '../people-read';
import { changedFor, forgetShown } from '../rows/scope';
import { ownInfo, type PersonInfo, personInfo, personRow } from './person-row';

/**
 * A group of 8 starts open, one of 9 starts folded.
 */
const PEOPLE_FOLD_AT = 8;

const list = {
  /** The folds that the player chose, by group and played Zoi. */
  peopleOpen: new Map<string, boolean>(),
  peopleTotal: null as number | null,
  /** The screen has just been entered, so the next draw asks the game again. */
  peopleFresh: false,
  /** Whose people the groups show. */
  drawnFor: null as string | null,
};

const searchBox = () => $<HTMLInputElement>('people-search');
const searched = (): string => plainName(searchBox().value);
const ownName = (): string => knownOwnerName() || 'Your Zoi';
/**
 * With an empty search this is true, as any text includes the empty one.
 */
const ownCardMatches = (): boolean => plainName(ownName()).includes(searched());

/**
 * A null total means that nobody has been counted yet, so the count is left out instead of showing
 * 0.
 */
function drawHeader(): void {
  const total = list.peopleTotal;
  const count = total === null ? '' : ` · ${total} ${total === 1 ? 'person' : 'people'}`;
  setText($('people-owner'), knownOwnerName() && `${ownerFirst()}'s phone${count}`);
}

function drawOwnCard(): void {
  const id = session.ownerId;
  fill($('people-me'), [id && personRow(ownInfo(id, ownName()))]);
  $('people-me').classList.toggle('collapsed', !id || !ownCardMatches());
}

/** A folded group makes its rows only when it is opened. */
function groupParts(key: Group, title: string, people: PersonInfo[]): HTMLElement[] {
  // Holds the Zoi's id too, so a fold chosen for one Zoi doesn't carry over to the next.
  const foldKey = `${key}:${session.ownerId}`;
  const [word, arrow, rows] = [el('span', 'section-end'), chevron(), card()];
  const count = el('span', 'section-count', String(people.length));
  const head = box('button', 'pf-section people-head', [el('span', '', title), count, word, arrow]);
  function mark(open: boolean): void {
    // The rows are made once, on the first opening. `map` also hands `personRow` each place in the
    // group, which staggers the portraits: place 30 is in turn 1 and waits 150 ms.
    if (open && !rows.firstChild) rows.append(...people.map(personRow));
    word.textContent = open ? 'Hide' : 'Show';
    head.classList.toggle('open', open);
    head.setAttribute('aria-expanded', String(open));
  }
  // A search opens the groups it finds whatever was chosen before; otherwise the player's choice
  // goes before the size of the group.
  const startsOpen = searched() !== '' || (list.peopleOpen.get(foldKey) ?? people.length <= PEOPLE_FOLD_AT);
  mark(startsOpen);
  setHidden(rows, !startsOpen);
  onTap(head, () => {
    const open = isFolded(rows);
    list.peopleOpen.set(foldKey, open);
    // Comes before `foldCard`, so that a group opened for the first time has rows to unfold.
    mark(open);
    foldCard(rows, arrow, open);
  });
  return [head, rows];
}

/**
 * `total` counts people before the search, so 0 means an empty or unread phone and not a search
 * without a match.
 */
function noteFor(total: number, groupsDrawn: boolean): string {
  if (total === 0) {
    return (
      contactsUnreadWords() ||
      `Nobody is saved in ${ownerFirst()}'s phone yet. Have them exchange contact info with someone in the game.`
    );
  }
  return groupsDrawn || ownCardMatches() ? '' : `Nobody matches "${searchBox().value.trim()}".`;
}

function drawGroups(people: People): void {
  const search = searched();
  let total = 0;
  const groups = GROUPS.flatMap(([key, title]) => {
    // Someone the Zoi knows but has no contact for is left out of both the groups and the count.
    const inPhone = (people[key] ?? []).filter(({ id }) => contactById(id));
    // The pill is searched as well, so a relationship's words find people too.
    const found = inPhone
      .map((person) => personInfo(person, key))
      .filter(({ id, name, pill }) =>
        [name, ...fullNames(contactById(id) ?? {}), pill].some((words) => plainName(words).includes(search)),
      );
    total += inPhone.length;
    return found.length > 0 ? [{ key, title, found }] : [];
  });
  // Most redraws change nothing, and must not cut a fold or a tap short.
  if (changedFor($('people-groups'), search !== '', groups)) {
    const parts = groups.flatMap(({ key, title, found }) => groupParts(key, title, found));
    fill($('people-groups'), parts);
  }
  list.peopleTotal = total;
  drawHeader();
  setNote('people-note', noteFor(total, groups.length > 0));
}

function sayInPlaceOfGroups(words: string): void {
  // Without this, groups equal to the last ones drawn would count as unchanged, and these words
  // would stay in their place.
  forgetShown($('people-groups'));
  fill($('people-groups'), [card(infoRow(words))]);
  setNote('people-note', '');
}

async function renderPeople(): Promise<void> {
  // Another Zoi's people go before the wait, not after it.
  if (list.drawnFor !== session.ownerId) {
    Object.assign(list, { drawnFor: session.ownerId, peopleTotal: null });
    sayInPlaceOfGroups(`Reading who ${ownerFirst()} knows...`);
  }
  drawHeader();
  drawOwnCard();
  if (PREVIEW) {
    fill($('people-groups'), []);
    return setNote('people-note', 'Everyone they know shows here in game.');
  }
  const { peopleFresh } = list;
  // Cleared before the wait, so that a draw in the meantime, such as one from typing, can share
  // the read under way instead of forcing a second.
  list.peopleFresh = false;
  // The search is not among these: `drawGroups` reads the box itself, so an answer that comes late
  // still follows the latest text.
  const stillWanted = fresh(() => [route.screen, session.ownerId, gameLoadSeq()]);
  const [people] = await Promise.all([
    loadPeople(peopleFresh),
    // Without a played Zoi there is no list to wait for, and a silent game would leave the screen blank.
    peopleFresh && session.ownerId && door.people.refreshContacts(true),
  ]);
  if (!stillWanted()) return;
  if (people) drawGroups(people);
  else sayInPlaceOfGroups(noAnswerWords());
}

export function installContacts(): void {
  defineScreen({
    name: 'people',
    needs: ['profile', 'ai'],
    onEnter() {
      list.peopleFresh = true;
      searchBox().value = '';
    },
    redraw: renderPeople,
  });
  onTyped(searchBox(), renderPeople);
  saveLoaded.on('forget who is known', ({ real }) => {
    // Makes the next draw start over with the reading note and no count, even if the played Zoi's
    // id is the same.
    if (real) list.drawnFor = null;
  });
}
