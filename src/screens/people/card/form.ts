import { dotSections } from '../../../chrome/kit/sections';
import { setStatus } from '../../../chrome/kit/states';
import { route } from '../../../chrome/screens';
import { guarded } from '../../../core/async';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { gate } from '../../../core/gate';
import { ownerFirst } from '../../../core/session';
import { calling } from '../../ports';
import { renderBondRow } from '../bond/card';
import { drawRows } from '../rows/edit';
import { profileMotionBegin } from '../rows/motion';
import { changedFor } from '../rows/scope';
import { profileNote } from '../rows/values';
import { drawActions } from './actions';
import { drawProfileFacts, drawWhoTheyAre } from './facts/facts';
import { drawFamily } from './facts/family';
import { drawLooks } from './facts/looks';
import { drawNoRomance } from './facts/no-romance';
import { drawProfilePlans } from './facts/plans';
import { drawProfileStanding } from './facts/standing';
import { drawHeader } from './header';
import { drawProfileKnows } from './knows/knows';
import { drawNotes } from './notes/notes';
import { drawExtras } from './notes/own-sections';
import { drawProfileNow } from './now/now';
import { type Card, nextLoad } from './open-card';
import { openTab, pfApplyTabs } from './tabs';

/** For this long the card's reads go ahead of the game commands that run in the background. */
const FRONT_MS = 4000;

type Section = (card: Card) => unknown;

const ofRuza =
  (draw: Section): Section =>
  (card) =>
    card.kind !== 'you' && draw(card);

/** A card is drawn while its screen is still hidden, and what is hidden cannot be scrolled. */
function scrollToTop({ id }: Card): void {
  const area = $('pf-scroll');
  if (changedFor(area, id)) void Promise.resolve().then(() => (area.scrollTop = 0));
}

function drawBond(): void {
  setText($('pf-bond-title'), `Where you stand with ${ownerFirst()}`);
  void renderBondRow();
}

function drawVoice({ kind }: Card): void {
  const shown = kind === 'own' && calling.available();
  setHidden($('pf-voice-card'), !shown);
  if (shown) calling.profileVoice();
}

function clearNotes({ kind }: Card): void {
  profileNote('');
  if (kind !== 'you') setStatus($('you-status'), '');
}

/** What fills a card, in order. Each writes only its own boxes; the tabs decide which of them show. */
const SECTIONS: Record<string, Section> = {
  'the scroll position': scrollToTop,
  'where you stand': drawBond,
  'the header': drawHeader,
  'No romance': drawNoRomance,
  // Before the Now tab, which reads the mood only when it is the open one.
  'the tabs': pfApplyTabs,
  'the facts': ofRuza(drawProfileFacts),
  'the family': drawFamily,
  'where they stand': ofRuza(drawProfileStanding),
  'the plans': ofRuza(drawProfilePlans),
  'how they are now': ofRuza((card) => drawProfileNow(card, openTab() === 'now')),
  'what they know': ofRuza((card) => drawProfileKnows(card.id)),
  'the own sections': ofRuza(() => drawExtras()),
  'who they are': ofRuza(drawWhoTheyAre),
  'the notes': drawNotes,
  'the actions': drawActions,
  'the editable rows': () => drawRows($('scr-profile')),
  'the voice': drawVoice,
  'the note lines': clearNotes,
  'the looks': drawLooks,
  'the dividers': () => dotSections($('scr-profile')),
};

/** Fills the open card. Nothing blanks: what is shown stays until an answer changes it. */
export function loadProfileForm(): void {
  if (route.profileId === null) return;
  gate.front(FRONT_MS);
  profileMotionBegin();
  const card = nextLoad();
  for (const [name, draw] of Object.entries(SECTIONS))
    guarded('profile', `drawing ${name}`, () => draw(card));
}
