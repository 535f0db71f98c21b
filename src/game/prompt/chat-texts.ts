import { since, textsOf } from '../../conversations/texts';
import type { Message } from '../../core/records/conversation';
import { neverArrived } from '../store/receipts';

export const arrived = (text: Message): boolean => !neverArrived(text);

export const wordsOf = (msgs: readonly Message[]): string[] => msgs.map(({ t }) => t);

export const textsBy = (msgs: readonly Message[], who: string): Message[] =>
  textsOf(msgs).filter(({ from }) => from === who);

/** What a reply answers: the texter's texts that arrived since the other side last wrote. */
export const burstOf = (msgs: readonly Message[], sender: string): Message[] =>
  since(textsOf(msgs), ({ from }) => from !== sender).filter(arrived);
