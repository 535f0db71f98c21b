import { find } from '../../chatkit/thread/rules/ids';
import { render } from '../../chrome/screens';
import { noteNames } from '../../conversations/names';
import { keyOf } from '../../conversations/pair';
import { lastText, textsOf } from '../../conversations/texts';
import { sameLoad, sleep } from '../../core/async';
import { refreshClock } from '../../core/clock';
import { saveGame } from '../../core/host-env';
import { log } from '../../core/log';
import type { Conversation, Message } from '../../core/records/conversation';
import { session } from '../../core/session';
import { pinToNewest } from '../../screens/messages/thread/thread';
import { chatOf, isAnswering, isBusy } from '../store/chat-state';
import { sendAnew } from '../store/receipts';
import { getConv, push, sameChat } from '../store/records';
import { noteArrival } from './arrivals';
import { startExchange } from './start';
import { stopReply } from './stop';

const SEND_HOLD_MAX = 300;
const SEND_LOOK_MS = 1000;
const DELIVER_MIN_MS = 700;
const DELIVER_SPREAD_MS = 500;
const MESSAGE_ID = /^m[0-9a-z]{2,20}$/;

interface Outgoing {
  text: string;
  replyTo?: string | null;
  /** The id it has in the phone app, which sends a text again when it has not heard back. */
  id?: string;
}

/** The texts that wait for their turn. They go together, in order. */
const lines = new WeakMap<Conversation, { sender: string; texts: Outgoing[] }>();

/** While an answer is written as the sender, and while nobody is named yet in a save that was just loaded. */
const mustWait = (conv: Conversation, sender: string): boolean =>
  session.ownerDoubted || isAnswering(keyOf(conv), sender);

/** False when its chat was cleared meanwhile, another save loaded, or the one just loaded is played as somebody else. */
async function waitForTurn(conv: Conversation, sender: string): Promise<boolean> {
  const key = keyOf(conv);
  const [inSameLoad, inSameChat, justLoaded] = [sameLoad(), sameChat(conv), session.ownerDoubted];
  const cause = justLoaded ? 'the game to name who is played' : `the answer ${sender} is writing`;
  log.info('dm', `a text waits for ${cause}`, { conv: key });
  function drop(why: string): false {
    log.info('dm', `a waiting text was dropped: ${why}`, { conv: key });
    return false;
  }
  for (let looks = 0; looks < SEND_HOLD_MAX && mustWait(conv, sender); looks++) {
    await sleep(SEND_LOOK_MS);
    if (!inSameChat()) return drop(inSameLoad() ? 'its chat was cleared' : 'another save was loaded');
  }
  const isTheirs = !justLoaded || (session.ownerId === sender && !session.ownerDoubted);
  return isTheirs || drop('somebody else is played');
}

/** A text that waits its turn behind an answer has arrived all the same. */
function deliverSoon(message: Message): void {
  const deliver = () => {
    if (message.rc !== 'sent') return;
    message.rc = 'delivered';
    render();
  };
  setTimeout(deliver, DELIVER_MIN_MS + Math.floor(Math.random() * (DELIVER_SPREAD_MS + 1)));
}

/** Null when the chat holds this very text already. */
function store(conv: Conversation, sender: string, responder: string, outgoing: Outgoing): Message | null {
  const id = typeof outgoing.id === 'string' && MESSAGE_ID.test(outgoing.id) ? outgoing.id : null;
  if (id && find(conv.msgs, id)) return null;
  const message = push(conv, sender, 'text', outgoing.text);
  sendAnew(message);
  if (id) message.id = id;
  if (outgoing.replyTo) message.replyTo = outgoing.replyTo;
  noteNames(conv);
  conv.unread[responder] = true;
  // Whoever has answered by hand owes no reply, and a new text always gets a fresh look.
  if (conv.wait?.responder === sender) delete conv.wait;
  else if (conv.wait) conv.wait.tries = 0;
  // An answer can take minutes, and a game closed meanwhile must not lose the text.
  saveGame();
  return message;
}

function send(conv: Conversation, sender: string, responder: string, texts: Outgoing[]): void {
  const key = keyOf(conv);
  // The player has written by hand what the AI could not.
  if (chatOf(key).claim?.responder === sender) stopReply(key);
  void refreshClock(true);
  const messages = texts.flatMap((text) => store(conv, sender, responder, text) ?? []);
  if (messages.length === 0) return;
  pinToNewest();
  render();
  if (chatOf(key).running?.absorb?.()) return;
  const behindAnswer = isBusy(key);
  startExchange(conv, sender, responder, 'send');
  if (behindAnswer && chatOf(key).again) messages.forEach(deliverSoon);
}

/** Stores the played Zoi's text and has it answered. */
export async function sendText(responder: string, outgoing: Outgoing): Promise<void> {
  // A text that has to wait stays this Zoi's, whoever is played by the time it goes.
  const sender = session.ownerId;
  const conv = getConv(responder, true, sender);
  if (!sender || !conv) return;
  if (outgoing.id) noteArrival(outgoing.id, keyOf(conv));
  const line = lines.get(conv);
  if (line?.sender === sender) return void line.texts.push(outgoing);

  const texts = [outgoing];
  if (mustWait(conv, sender)) {
    lines.set(conv, { sender, texts });
    const goesOn = await waitForTurn(conv, sender);
    lines.delete(conv);
    if (!goesOn) return;
  }
  send(conv, sender, responder, texts);
}

/** Every failed text of the played Zoi in this chat goes again, or the newest when nothing ever came back. */
export function retryFailed(conv: Conversation, responder: string): void {
  const me = session.ownerId;
  if (!me) return;
  const failed = textsOf(conv.msgs).filter(({ from, rc }) => from === me && rc === 'failed');
  const isAnswered = lastText(conv)?.from !== me;
  if (failed.length === 0 && (isAnswered || isBusy(keyOf(conv)))) return;
  failed.forEach(sendAnew);
  log.info('dm', 'player tapped retry', { conv: keyOf(conv) });
  render();
  startExchange(conv, me, responder, 'retry');
}
