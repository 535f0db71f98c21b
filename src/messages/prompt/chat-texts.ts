import type { Message, Receipt } from '../../core/conversation';
import { textsOf } from '../store/records';

const NEVER_ARRIVED: readonly (Receipt | undefined)[] = ['blocked', 'jailed', 'gone'];

export const arrived = ({ rc }: Message): boolean => !NEVER_ARRIVED.includes(rc);

export const wordsOf = (msgs: readonly Message[]): string[] => msgs.map(({ t }) => t);

export const textsBy = (msgs: readonly Message[], who: string): Message[] =>
  textsOf(msgs).filter(({ from }) => from === who);

/** The messages after the last one that passes the test; all of them when none does. */
export const since = (msgs: readonly Message[], test: (message: Message) => boolean): Message[] =>
  msgs.slice(msgs.map(test).lastIndexOf(true) + 1);

/** What a reply answers: the texter's texts that arrived since the other side last wrote. */
export const burstOf = (msgs: readonly Message[], sender: string): Message[] =>
  since(textsOf(msgs), ({ from }) => from !== sender).filter(arrived);
