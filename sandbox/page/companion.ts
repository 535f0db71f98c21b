/** The player's own phone, with the companion app on it, beside the town. */
import { HANDSET_PAGE, OWN_WINDOW } from '../handset/address';
import { sayBox } from '../handset/say-box';
import { relayLevers } from '../relay/remote';
import { byId, make } from './dom';
import { buttons, note, type Section } from './drawer/controls';
import { addSection } from './drawer/drawer';
import { glyph } from './glyphs';

function relaySection(): Section {
  const relay = relayLevers(location.origin);
  return {
    title: 'The phone link',
    controls: [
      note(
        '"Your phone" shows a code under Settings > Game link. Type it into Settings > Phone app in the game.',
      ),
      buttons(['Cut the sockets', () => relay.cut()], ['Let the code run out', relay.expireCodes]),
      buttons(['Stop the relay', () => relay.down(true)], ['Start it', () => relay.down(false)]),
    ],
  };
}

/** A phone that is put away goes on running. */
function show(on: boolean): void {
  const frame = { id: 'handset', name: 'handset', title: 'Your phone', src: HANDSET_PAGE };
  // The frame is made on the first show and afterwards only its container's class changes, because
  // taking an iframe out of the page and putting it back would reload it.
  if (on && !document.getElementById(frame.id))
    byId('companion').prepend(make('iframe', { ...frame, allow: 'clipboard-write; microphone' }));
  byId('companion').classList.toggle('away', !on);
  // This attribute is also the state that the button's click reads to decide between showing and
  // hiding.
  byId('companion-button').ariaExpanded = String(on);
}

function moveToWindow(): void {
  // A blocked popup gives null, and the frame in the page then stays as it was.
  if (!window.open(HANDSET_PAGE, OWN_WINDOW, 'popup,width=390,height=880')) return;
  // Ends the copy in the page so the app does not run twice. The next show builds a new frame.
  document.getElementById('handset')?.remove();
  show(false);
}

export function installCompanion(): void {
  const button = byId('companion-button');
  button.prepend(glyph('smartphone'));
  button.onclick = () => show(button.ariaExpanded !== 'true');
  byId('companion-window').onclick = moveToWindow;
  // Passed as a function because the frame may not exist yet and may be replaced later; without
  // one it gives undefined.
  byId('companion-window').before(
    sayBox(() => document.querySelector<HTMLIFrameElement>('#handset')?.contentWindow),
  );
  addSection(relaySection());
}
