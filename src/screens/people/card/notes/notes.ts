/*
 * Fills a profile card with its editable text rows and keeps their surroundings in step with whose
 * card is open. `installNotes` adds the rows with `get` and `set` closures that look up the route
 * and the session when they are called, so the same rows serve each person in turn. `drawNotes`
 * then sets the titles, hints and lock state for the card at hand. Texts that belong to the person
 * go through the profile record, while the nickname and both notes are kept per played Zoi and
 * person through `ownersText`.
 */
import { route } from '../../../../chrome/screens';
import { $, setHidden, setText } from '../../../../core/basics/dom';
import type { ProfileText } from '../../../../core/brain/memory';
import { door } from '../../../../core/door';
import { clock, ownerFirst, session } from '../../../../core/session';
import { reloadCard, TALK } from '../../../open-profile';
import { addRow } from '../../rows/controls';
import { type Edit, setRowHint } from '../../rows/edit';
import { feelingsLocked, forgetFeeling } from '../../rows/feelings';
import { profileSaved } from '../../rows/values';
import { sinceWhen } from '../../when';
import { type Card, collapse, pfKind } from '../open-card';
import { NICKNAME, PRESETS, TEXTS, THEIR_NOTE, theirNoteHint, YOUR_NOTE, yourNoteHint } from './fields';
import { cardRecord, patchRecord, saveSection, sectionOf } from './record';

/**
 * On the player's card the route holds 'player', but notes about the player are stored under
 * `TALK`, so reads and writes must both pass through here.
 */
const notesAbout = (): string => (pfKind() === 'you' ? TALK : (route.profileId ?? ''));

/** A text that the played Zoi alone keeps about the person on the card. */
function ownersText(
  get: (owner: string, about: string) => string | undefined,
  set: (owner: string, about: string, text: string) => unknown,
): Edit {
  return {
    // With no played Zoi or no open profile the row reads as empty, and `set` drops the text, so
    // nothing is stored under an empty id.
    get: () => (session.ownerId && route.profileId && get(session.ownerId, notesAbout())) || '',
    set(text) {
      if (!session.ownerId || !route.profileId) return;
      profileSaved(set(session.ownerId, notesAbout(), text));
    },
  };
}

function saveNickname(owner: string, about: string, nickname: string): void {
  door.memory.setNickname(owner, about, nickname);
  reloadCard();
}

function saveOpinion(owner: string, about: string, text: string): void {
  door.memory.setOpinion(owner, about, text, 'player');
  drawOpinion();
}

/**
 * Runs after a saved opinion as well as on each draw, since the date, the lock and the forget
 * button all depend on what is stored.
 */
function drawOpinion(): void {
  const opinion = session.ownerId ? door.memory.opinion(session.ownerId, notesAbout()) : null;
  const label = $('pf-notes-theirs').querySelector('.pf-label');
  if (label) setText(label, opinion?.when ? `Since ${sinceWhen(opinion.when, clock)}` : '');
  $('pf-notes-theirs').classList.toggle('locked', feelingsLocked());
  // Forgetting is offered only when there is opinion text, feelings are not locked and the card is
  // not the played Zoi's own.
  setHidden($('pf-notes-forget'), feelingsLocked() || pfKind() === 'own' || !opinion?.t);
}

export function drawNotes({ kind }: Card): void {
  collapse($('pf-nick'), kind === 'own');
  setText($('pf-back-title'), kind === 'own' ? 'Backstory' : 'Nickname and backstory');
  setText($('pf-notes-title'), `${ownerFirst()}'s notes`);
  const about = kind === 'you' ? 'you' : 'them';
  // The rows were added with the "them" wording, so both hints are set on every draw, or the
  // player's wording would stay on the next person's card.
  setRowHint('note.zoi', theirNoteHint(about));
  setRowHint('note.you', yourNoteHint(about));
  drawOpinion();
}

export function installNotes(): void {
  const { memory } = door;
  addRow($('pf-nick'), 'nick', NICKNAME, ownersText(memory.nickname, saveNickname));
  for (const [key, look] of Object.entries(TEXTS)) {
    addRow($(look.part), key, look, {
      get: () => cardRecord()[key as ProfileText] ?? '',
      set: (text) => patchRecord({ [key]: text }),
    });
  }
  for (const [id, look] of Object.entries(PRESETS)) {
    addRow($(look.part), `pre.${id}`, look, {
      get: () => sectionOf(id)?.v ?? '',
      // An emptied preset is passed as null, which removes the section instead of keeping a title
      // with no text.
      set: (v) => saveSection(id, v ? { t: look.label, v } : null),
    });
  }
  const opinion = ownersText((owner, about) => memory.opinion(owner, about)?.t, saveOpinion);
  // `feelingsLocked` is handed over uncalled, so the row can ask for the lock as it stands at that
  // moment.
  addRow($('pf-notes-theirs'), 'note.zoi', THEIR_NOTE, { ...opinion, locked: feelingsLocked });
  addRow($('pf-notes'), 'note.you', YOUR_NOTE, ownersText(memory.notes, memory.setNotes));
  $('pf-notes-forget').addEventListener('click', () => forgetFeeling(notesAbout(), reloadCard));
}
