import { autoGrow } from '../../chrome/keyboard/composer-size';
import { defineScreen } from '../../chrome/screens';
import { $ } from '../../core/basics/dom';
import { publish, services } from '../../core/services';
import { session } from '../../core/session';
import { focusOnArrival } from '../chat/focus-box';
import { openProfile } from '../open-profile';
import { askBondOnce } from '../people/bond/start';
import { developerNotes } from '../ports';
import { isDrawnHere, talkView } from './view';

declare module '../../core/services' {
  interface Services {
    /** For a brain that leaves the drawing of Talk to the screens. */
    HalcyraTalkScreen: typeof talkView;
    /** The brain calls it in every copy. Only a developer copy shows something. */
    HalcyraFlavorNote: typeof developerNotes.flavorNote;
  }
}

async function onShown(): Promise<void> {
  await askBondOnce();
  focusOnArrival('halcyra', $('chat-input'));
}

/** Talk, the player's chat with the played Zoi. The section is ours; the brain fills it and sends its texts. */
export function installTalk(): void {
  defineScreen({
    name: 'halcyra',
    needs: ['profile', 'ai'],
    onShow: () => services.HalcyraChat?.onShow?.(),
    onShown,
    // A brain that draws the chat by itself also knows when: one drawing more could cost the player's tap.
    redraw: () => isDrawnHere() && services.HalcyraChat?.redraw?.(),
  });
  publish('HalcyraTalkScreen', talkView);
  publish('HalcyraFlavorNote', (chat, id) => developerNotes.flavorNote(chat, id));
  const box = $<HTMLTextAreaElement>('chat-input');
  for (const type of ['input', 'keyup']) box.addEventListener(type, () => autoGrow(box));
  for (const id of ['hc-avatar', 'hc-names']) {
    $(id).addEventListener('click', () => session.ownerId && openProfile(session.ownerId));
  }
}
