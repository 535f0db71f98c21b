/** What the player does in Talk. It shows at once and goes to the game, which writes the Zoi's answers. */
import { find, idThere, newId } from '../../chatkit/thread/rules/ids';
import { askConfirm } from '../../chrome/dialogs/confirm';
import { samePlayed } from '../../core/async';
import type { TalkMessage } from '../../core/records/talk';
import { askTryAgain, yourText } from '../../screens/chat/try-again';
import { isPlayers } from '../../screens/talk/plan';
import type { TalkSource } from '../../screens/talk/view';
import { link } from '../link';
import { redraw } from '../outbox/ask';
import { tell } from '../outbox/changes';
import { typingBeat } from '../outbox/hold';
import { refusalIn, sayNotDone } from '../outbox/not-done';
import { sendAgain, sendMsg } from '../outbox/texts';
import { failureWords, NO_TRY_AGAIN } from '../outbox/words';
import { replica, talkHistory } from '../replica/record';
import { timeNow } from '../replica/threads';

/**
 * Every call of `hold` shares this one beat. In the test, typing twice a second apart gives a
 * single `talk.hold`.
 */
const holdBurst = typingBeat('talk.hold');

/** Whether the game took it. Otherwise the player has been told. */
async function taken(asked: Promise<unknown>, refused: string): Promise<boolean> {
  // An answer goes through `refusalIn` and a rejected request through `failureWords`, so both
  // kinds of failure end as words to show, and null means the game took it.
  const refusal = await asked.then((answer) => refusalIn(answer, refused), failureWords);
  if (refusal !== null) sayNotDone(refusal);
  return refusal === null;
}

function tryAgain(): void {
  const { reroll } = replica.talk;
  // These requests name no save and no Zoi, so a box that was open across a change of either must not send.
  const still = samePlayed();
  if (reroll)
    askTryAgain(reroll, (text) => still() && taken(link.request('talk.reroll', { text }), NO_TRY_AGAIN));
}

async function saveEdit(id: string, text: string): Promise<void> {
  // The id is translated here, when the player saves, because the game may have given the text an
  // id of its own while the box was open. For the same reason the message is looked up again after
  // the wait.
  if (!(await taken(link.request('talk.edit', { id: idThere(id), text }), 'That text could not be changed.')))
    return;
  const message = find(talkHistory(), id);
  // The words change here after the game has agreed, so a refused edit leaves the old text
  // standing.
  if (message) message.content = text;
  redraw();
}

function edit({ id = '', content }: TalkMessage): void {
  const still = samePlayed();
  askConfirm({
    title: 'Edit your text',
    msg: 'Your Zoi sees the new words from now on. Nothing is sent again.',
    yes: 'Save',
    tone: 'primary',
    input: yourText(content),
    // Empty or unchanged words send nothing.
    onYes: (text) => text && text !== content && still() && saveEdit(id, text),
  });
}

/**
 * `createTalk` adds the two members left out here, since they depend on what its page shows.
 */
export const actions: Omit<TalkSource, 'scene' | 'dots'> = {
  hold: () => holdBurst({}),

  send(text, replyTo) {
    const id = newId();
    const msg: TalkMessage = { id, role: 'user', content: text, ...timeNow(), rc: 'sent' };
    if (replyTo) msg.replyTo = replyTo;
    talkHistory().push(msg);
    void sendMsg('talk.send', { id, text, replyTo }, { msg, scope: 'talk', key: '' });
  },

  retry() {
    sendAgain('talk', '');
    // All failed texts go back to 'sent' at once, not just the tapped one. Blocked ones stay as
    // they are.
    for (const text of talkHistory().filter(isPlayers)) if (text.rc === 'failed') text.rc = 'sent';
    tell('talk.retry', {});
  },

  react({ id = '' }, kind) {
    const message = find(talkHistory(), id);
    // The spread keeps the other side's reaction. A null `kind` takes the player's own away here,
    // while the game is sent the null itself.
    if (message) message.rx = { ...message.rx, player: kind ?? undefined };
    tell('talk.react', { id, kind });
  },

  remember({ id = '' }, on) {
    const message = find(talkHistory(), id);
    if (message) message.mem = on;
    tell('talk.remember', { id, on });
  },

  menuExtras: (message) => ({
    onReroll: message.role === 'assistant' && message.id === replica.talk.reroll?.id ? tryAgain : undefined,
    onEdit: isPlayers(message) && message.rc !== 'blocked' ? () => edit(message) : undefined,
  }),
};
