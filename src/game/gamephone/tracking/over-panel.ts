import { log } from '../../../core/log';
import { view } from '../../../core/view';
import { onScreenNote } from '../diagnostics/visit';
import { alone } from '../state';
import { closePanel } from '../view/panel';
import { layout } from '../view/place';
import { steppingAside } from '../ways-in/blocking';
import { blockerKind, hidesApp } from '../window/blocking-rules';
import { findWidgets } from '../window/game-ui';
import { HUD, signature, type WindowList, windowOfType, winningWindows } from '../window/windows';

const RELATIONSHIP_PANEL = 'WBP_HUD_RelationshipList';

/** Null until first seen under this opening of the panel: what was open already never closes it. */
const before = {
  windows: null as Map<string, string> | null,
  hudSig: null as string | null,
  relationships: null as boolean | null,
};
let askingHud = false;

function forget(): void {
  Object.assign(before, { windows: null, hudSig: null, relationships: null });
}

const panelAtRest = (): boolean => view.panelOpen && !alone.sliding && alone.state !== 'leaving';

function giveWayTo(name: string): void {
  log.info('phone', `${name} opened over Nimbla; closing Nimbla`);
  forget();
  closePanel();
  layout();
}

/** The relationship panel is no window: it opens inside the HUD, whose counts jump when it does. */
async function hudLook(list: WindowList): Promise<void> {
  const hud = windowOfType(list, HUD);
  const sig = hud ? signature(hud) : '';
  if (askingHud || (sig === before.hudSig && before.relationships !== null)) return;
  before.hudSig = sig;
  askingHud = true;
  const widgets = await findWidgets({ name: 'Relationship', window: HUD, limit: 40 });
  askingHud = false;
  const shows = widgets.some(({ ref }) => typeof ref === 'string' && ref.includes(RELATIONSHIP_PANEL));
  const justOpened = shows && before.relationships === false;
  before.relationships = shows;
  if (justOpened && panelAtRest()) giveWayTo('the relationship panel');
}

/** Closes the panel for a game window that opened over it and must win. True when it has just done so. */
export function overNimbla(list: WindowList): boolean {
  if (!view.panelOpen) forget();
  if (!panelAtRest() || steppingAside()) return false;
  // The blocking check is about to hide the app, which then comes back where it was.
  if (list.blocking?.blocked && hidesApp(blockerKind(list.blocking))) return false;
  onScreenNote(list);
  const windows = winningWindows(list);
  const opened = [...windows].filter(([key]) => before.windows?.has(key) === false);
  if (opened.length > 0) {
    giveWayTo(opened.map(([, name]) => name).join(', '));
    return true;
  }
  before.windows = windows;
  void hudLook(list);
  return false;
}
