/*
 * Assembles the drawer of levers and keeps its open section up to date. Sections are kept by title
 * in one map, which refresh walks, skipping closed ones and doing nothing while the drawer is
 * hidden. The refresh runs on a timer while the drawer is open, after any change in it, and on the
 * game's own signal. The foot must exist before a section is added, so installDrawer has to run
 * before outside callers of addSection.
 */
import type { Game } from '../../game/game';
import { byId, make } from '../dom';
import { glyph } from '../glyphs';
import { aiSection } from './ai';
import { type Drawn, drawControl, type Section } from './controls';
import { makerSection } from './maker';
import { gameSections } from './sections';
import { troubleSections } from './trouble';

/** Commands and the brain's controls change without a word to the page. */
const REFRESH_MS = 500;

const sections = new Map<string, { element: HTMLDetailsElement; controls: Drawn[] }>();

function refresh(): void {
  if (byId('drawer').hidden) return;
  for (const { element, controls } of sections.values()) {
    if (element.open) for (const control of controls) control.refresh();
  }
}

/** A new section goes above the drawer's foot; one section is open at a time. */
export function addSection({ title, controls }: Section): void {
  const drawn = controls.map(drawControl);
  const body = make('div', {}, ...drawn.map(({ element }) => element));
  const element = make('details', { name: 'levers' }, make('summary', {}, title), body);
  // Closed sections are not refreshed, so one that opens may be stale and is brought up to date
  // here.
  element.ontoggle = () => {
    refresh();
    if (element.open) element.scrollIntoView({ block: 'nearest' });
  };
  // A title seen before replaces its old section in the same place.
  const replaced = sections.get(title)?.element;
  if (replaced) replaced.replaceWith(element);
  else byId('drawer-foot').before(element);
  // A replacement stays as open as the old one. Otherwise only the first section starts open,
  // which is why the size is read before the new entry is stored.
  element.open = replaced?.open ?? sections.size === 0;
  sections.set(title, { element, controls: drawn });
}

function confirmReset(): void {
  if (confirm('Forget every chat, save and setting of the sandbox?')) sandbox.reset();
}

export function installDrawer(game: Game): void {
  const [drawer, button] = [byId('drawer'), byId('levers-button')];
  const reset = make('button', { className: 'lever danger', onclick: confirmReset }, 'Reset the sandbox');
  drawer.append(make('footer', { id: 'drawer-foot' }, reset));
  for (const section of [...gameSections(game), aiSection(), makerSection(), ...troubleSections(game)])
    addSection(section);

  let refreshing = 0;
  button.prepend(glyph('sliders'));
  button.onclick = () => {
    drawer.hidden = !drawer.hidden;
    button.ariaExpanded = String(!drawer.hidden);
    // Stops the old timer first, so two never run together; clearing 0 does nothing.
    clearInterval(refreshing);
    if (!drawer.hidden) refreshing = window.setInterval(refresh, REFRESH_MS);
    refresh();
  };
  // Change events bubble, so the control's own handler has already stored the new value when this
  // reads it.
  drawer.addEventListener('change', refresh);
  game.signals.changed.on(refresh);
}
