import { render } from '../../../chrome/screens';
import { firstName, nameIn } from '../../../conversations/names';
import type { ActReport } from '../../../core/brain/reply';
import { saveGame } from '../../../core/host-env';
import { log } from '../../../core/log';
import type { Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { push, sameChat } from '../../store/records';

/** The hooks through which the brain tells a chat what became of the action that a reply announced. */
export function dmActReport(conv: Conversation, responder: string, sender: string): ActReport {
  // An action takes its time: another save may have been loaded, or the chat cleared, before it ends.
  const stillThere = sameChat(conv);
  return {
    cause: `${nameIn(conv, sender)}, by text`,
    done(tags, outcome) {
      const words = services.HalcyraChat?.actTexts?.(true, tags, outcome);
      if (words && stillThere()) conv.actNote = { who: responder, text: words.prompt };
    },
    failed(tags, outcome) {
      const words = services.HalcyraChat?.actTexts?.(false, tags, outcome, firstName(conv, responder));
      log.info('dm', "the Zoi decided to act, but it didn't happen", {
        zoi: responder,
        outcome: outcome ? outcome.why : 'error',
        why: words?.why,
      });
      if (!words || !stillThere()) return;
      conv.actNote = { who: responder, text: words.prompt };
      if (words.quiet) return;
      push(conv, responder, 'note', words.note);
      saveGame();
      render();
    },
  };
}

/** Hands a Zoi the note that waits for them, once. The other Zoi's note stays. */
export function takeActNote(conv: Conversation, responder: string): string {
  const note = conv.actNote;
  if (!note || String(note.who) !== responder) return '';
  delete conv.actNote;
  return note.text || '';
}
