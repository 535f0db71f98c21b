/*
 * Connects the chat box, its reply bar and the send button to the exchange. Enter and the button
 * both end in `submit`, which checks the draft and the player's name, runs `beforeSending` and
 * hands the words to `send`. The draft is cleared only once `send` has taken it.
 */
import type { ReplyBar } from '../../../src/chatkit/thread/composer/reply-bar';
import type { Services } from '../../../src/core/services';
import { byId } from '../../page/dom';
import { settings } from '../settings/record';
import { globals } from '../surroundings';
import { holdBurst, send } from './exchange';

export interface Composer {
  replyTo: ReplyBar['set'];
  /** Drops the draft and the text it was answering. */
  clear(): void;
}

export function wireComposer(kit: Services['HalcyraChatKit'], beforeSending: () => void): Composer {
  const box = byId<HTMLTextAreaElement>('chat-input');
  const bar = kit.replyBar(byId('input-area'));

  function clear(): void {
    box.value = '';
    // The screen sizes the box to its text.
    box.dispatchEvent(new Event('input'));
    bar.clear();
  }

  function submit(): void {
    if (!box.value.trim()) return;
    if (!settings.getCfg().playerName?.trim()) return globals.HalcyraPhone?.needProfile();
    beforeSending();
    if (!send(box.value, bar.get())) return;
    clear();
    globals.HalcyraKeepBox?.(box);
  }

  box.addEventListener('keydown', (event) => {
    // While an input method is composing, Enter confirms its suggestion and must not send.
    if (event.key !== 'Enter' || event.shiftKey || event.isComposing || !globals.HalcyraEnterSends?.())
      return;
    event.preventDefault();
    submit();
  });
  kit.typingWatch(box, holdBurst);
  // Cancelling the press keeps the focus in the box; the click still follows and sends.
  byId('send-btn').addEventListener('mousedown', (event) => event.preventDefault());
  byId('send-btn').addEventListener('click', submit);

  return {
    clear,
    replyTo(...answered) {
      bar.set(...answered);
      globals.HalcyraFocusField?.(box);
    },
  };
}
