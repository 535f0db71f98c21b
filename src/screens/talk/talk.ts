import { autoGrow } from '../../chrome/keyboard/composer-size';
import { defineScreen } from '../../chrome/screens';
import { $, setHidden } from '../../core/basics/dom';
import { door } from '../../core/door';
import { publish, services } from '../../core/services';
import { session } from '../../core/session';
import { focusOnArrival } from '../chat/focus-box';
import { openProfile } from '../open-profile';
import { askBondOnce } from '../people/bond/start';
import { talkView } from './view';

declare module '../../core/services' {
  interface Services {
    /** For a brain that leaves the drawing of Talk to the screens. */
    HalcyraTalkScreen: typeof talkView;
  }
}

function onShow(): void {
  const drawn = door.has('chat', 'onShow');
  setHidden($('no-cfg'), drawn);
  for (const id of ['talk-wrap', 'input-area']) setHidden($(id), !drawn);
  services.HalcyraChat?.onShow?.();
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
    onShow,
    onShown,
    redraw: () => services.HalcyraChat?.redraw?.(),
  });
  publish('HalcyraTalkScreen', talkView);
  const box = $<HTMLTextAreaElement>('chat-input');
  for (const type of ['input', 'keyup']) box.addEventListener(type, () => autoGrow(box));
  for (const id of ['hc-avatar', 'hc-names']) {
    $(id).addEventListener('click', () => session.ownerId && openProfile(session.ownerId));
  }
}
