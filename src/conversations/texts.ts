import type { Conversation, EndReceipt, Message, TapbackKind } from '../core/records/conversation';

type Chat = Pick<Conversation, 'msgs'>;

function newest({ msgs }: Chat, kind: Message['k']): Message | null {
  for (let i = msgs.length - 1; i >= 0; i--) {
    const message = msgs[i];
    if (message?.k === kind) return message;
  }
  return null;
}

export const lastText = (conv: Chat): Message | null => newest(conv, 'text');

/** What a list shows of a chat. Without a text that is a note, such as "Missed call". */
export const previewOf = (conv: Chat): Message | null => lastText(conv) ?? newest(conv, 'note');

export const textsOf = (msgs: readonly Message[]): Message[] => msgs.filter(({ k }) => k === 'text');

/** The messages after the last one that passes the test; all of them when none does. */
export const since = (msgs: readonly Message[], test: (message: Message) => boolean): Message[] =>
  msgs.slice(msgs.map(test).lastIndexOf(true) + 1);

/** What the AI has written did arrive; the player has only not opened it. */
const isUnread = ({ rc, ai }: Message): boolean =>
  rc === 'sent' || rc === 'failed' || (rc === 'delivered' && !ai);

/** Ends the sender's texts that have not been read since the other side last wrote, and older ones sent again. */
export function endWaitingTexts({ msgs }: Conversation, sender: string, end: EndReceipt): void {
  const sinceAnswer = since(msgs, ({ k, from }) => k === 'text' && from !== sender);
  for (const text of textsOf(msgs)) {
    const waits = text.rc === 'sent' || (isUnread(text) && sinceAnswer.includes(text));
    if (text.from === sender && waits) text.rc = end;
  }
}

const BOND_NOTE = /^(Friendship|Romance|Business|Family) [+\u2212-]/;

export const isBondNote = ({ k, t }: Message): boolean => k === 'note' && BOND_NOTE.test(t);

/** Sets that Zoi's tapback on a message, or removes it when `kind` is empty. */
export function setRx(message: Message, who: string, kind: TapbackKind | '' | null | undefined): void {
  message.rx ??= {};
  if (kind) message.rx[who] = kind;
  else delete message.rx[who];
}
