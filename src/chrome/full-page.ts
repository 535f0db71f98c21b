import { $, setHidden } from '../core/basics/dom';
import { view } from '../core/view';

/** The phone app and a plain browser have no game phone: the panel is the page, within its margins. */
export function layoutFullPage(): void {
  view.panelOpen = true;
  view.mode = 'panel';
  $('app-root').classList.toggle('full-page', true);
  setHidden($('panel'), false);
}
