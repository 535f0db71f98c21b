/*
 * Decides which parts of the profile card are on the page, one tab at a time. The open tab and its
 * card sit in `chosen`, and both the bar and the list of visible parts are worked out from it.
 * Drawing the card goes through `pfApplyTabs`; a tap changes `chosen`, fades the old parts out,
 * and only then goes the same way before the new ones fade in.
 */
import { fitAll } from '../../../chrome/growing-fields';
import { classes } from '../../../chrome/kit/page';
import { dotSections } from '../../../chrome/kit/sections';
import { route } from '../../../chrome/screens';
import { tour } from '../../../chrome/tour';
import { $, el } from '../../../core/basics/dom';
import { devOn } from '../../../core/build';
import { services } from '../../../core/services';
import { changedFor } from '../rows/scope';
import { type Fade, pfFadeEnd, pfFadeRun } from './fade';
import { drawProfileNow } from './now/now';
import { openCard, pfKind } from './open-card';
import { FIRST_TAB, PF_ALL, pfTabsFor, type Tab } from './tab-table';

const FADE_OUT: Fade = { from: 1, to: 0, ms: 110 };
const FADE_IN: Fade = { from: 0, to: 1, ms: 240, rise: 8 };
const ROOMY_TABS = 4;

/** The open tab, and the card that it was chosen on. */
const chosen = { pfTab: FIRST_TAB, pfTabFor: null as string | null };

export const openTab = (): string => chosen.pfTab;

const tabs = (): readonly Tab[] => pfTabsFor(pfKind(), devOn() || services.HalcyraNews !== undefined);

/**
 * Empty when the open tab is missing from this card's list, which sends `pfApplyTabs` back to the
 * first tab.
 */
const partsShown = (): readonly string[] => tabs().find(({ id }) => id === chosen.pfTab)?.parts ?? [];

function tabButton({ id, title }: Tab): HTMLElement {
  const button = el('button', classes('segment pf-tab', id === chosen.pfTab && 'on'), title);
  button.dataset.tab = id;
  button.setAttribute('role', 'tab');
  button.setAttribute('aria-selected', String(id === chosen.pfTab));
  button.addEventListener('click', () => pfSwitchTab(id));
  return button;
}

function pfDrawBar(list: readonly Tab[]): void {
  const bar = $('pf-tabs');
  if (!changedFor(bar, list, chosen.pfTab)) return;
  const open = list.findIndex(({ id }) => id === chosen.pfTab);
  bar.textContent = '';
  bar.classList.toggle('five', list.length > ROOMY_TABS);
  for (const [place, tab] of list.entries()) {
    // The separators on both sides of the open tab are hidden: with tab 1 open, those before
    // places 1 and 2 get `unseen`.
    if (place > 0)
      bar.append(el('span', classes('pf-tab-sep', [place - 1, place].includes(open) && 'unseen')));
    bar.append(tabButton(tab));
  }
}

/** Another card starts on its first tab; the same card drawn again keeps the one it has, except for the tour. */
export function pfApplyTabs(): void {
  pfFadeEnd();
  const keepsTab = chosen.pfTabFor === route.profileId && partsShown().length > 0 && !tour.active();
  if (!keepsTab) chosen.pfTab = FIRST_TAB;
  chosen.pfTabFor = route.profileId;
  pfDrawBar(tabs());
  // Read again, because the tab may just have been reset.
  const shown = partsShown();
  for (const id of PF_ALL) $(id).classList.toggle('tabhide', !shown.includes(id));
  dotSections($('scr-profile'));
  for (const id of shown) fitAll($(id));
}

function pfSwitchTab(id: string): void {
  if (id === chosen.pfTab) return;
  // Taken before `chosen` changes, since `partsShown` would then give the new tab's parts.
  const leaving = partsShown();
  chosen.pfTab = id;
  pfDrawBar(tabs());
  if (id === 'now') drawProfileNow(openCard(), true);
  pfFadeRun(leaving, FADE_OUT, () => {
    pfApplyTabs();
    $('pf-scroll').scrollTop = 0;
    pfFadeRun(partsShown(), FADE_IN);
  });
}
