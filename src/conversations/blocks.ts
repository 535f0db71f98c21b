import type { Block, Conversation } from '../core/conversation';

type Chat = Pick<Conversation, 'block'> | null | undefined;

/** Two Ruza may have blocked each other: the later block is layered under the first. */
const layers = (conv: Chat): Block[] => [conv?.block ?? [], conv?.block?.mine ?? []].flat();

export const blockedByMe = (conv: Chat, me: string | null): boolean =>
  layers(conv).some(({ by }) => String(by) === me);

export const blockedByThem = (conv: Chat, me: string | null): boolean =>
  layers(conv).some(({ by }) => String(by) !== me);

export function blockStatus(conv: Chat, me: string | null): string {
  if (blockedByMe(conv, me)) return 'Blocked';
  return blockedByThem(conv, me) ? 'Blocked you' : '';
}
