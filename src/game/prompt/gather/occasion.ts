import { nameIn } from '../../../conversations/names';
import { convKey } from '../../../conversations/pair';
import { textsOf } from '../../../conversations/texts';
import { fresh } from '../../../core/async';
import { isZoi } from '../../../core/basics/text';
import { saveState } from '../../../core/host-env';
import type { Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { burstOf, textsBy, wordsOf } from '../chat-texts';
import type { UnblockAsk } from '../reply-context';

const OWN_TEXTS = 4;
const RECENT_TEXTS = 8;

/** Who writes to whom and why, with the chat's newest texts as they stood when the assembly began. */
export interface Occasion {
  conv: Conversation;
  responder: string;
  sender: string;
  /** Their full names. */
  name: string;
  other: string;
  event: string;
  unblock: UnblockAsk | null;
  /** A developer's test prompt: it leaves the news as it is (`knows`), or reads the treatment's probe bag. */
  probe: { knows?: boolean; treat?: boolean };
  /** False once another save has taken this one's place: the same ids may be other people there. */
  inSameSave(): boolean;
  /** Both are Ruza of the game; nothing can be read of anybody else. */
  twoRuza: boolean;
  /** An answer to texts: no event and no unblock decision. */
  isReply: boolean;
  burst: string[];
  /** The burst as one text. */
  said: string;
  /** The last texts of both sides, a line each. */
  recent: string;
  /** Code can read the language they text in. */
  readable: boolean;
}

export function occasionOf(
  asked: Pick<Occasion, 'conv' | 'responder' | 'sender' | 'event' | 'unblock' | 'probe'>,
): Occasion {
  const { conv, responder, sender, event, unblock } = asked;
  const burst = wordsOf(burstOf(conv.msgs, sender));
  const own = textsBy(conv.msgs, responder).filter(({ rc }) => rc !== 'blocked');
  return {
    ...asked,
    name: nameIn(conv, responder),
    other: nameIn(conv, sender),
    inSameSave: fresh(() => [saveState()]),
    twoRuza: isZoi(responder) && isZoi(sender),
    isReply: !event && !unblock,
    burst,
    said: burst.join(' '),
    recent: wordsOf(textsOf(conv.msgs).slice(-RECENT_TEXTS)).join('\n'),
    readable: services.HalcyraTextRead?.readable?.(burst, wordsOf(own.slice(-OWN_TEXTS))) ?? true,
  };
}

export const isZoiReply = ({ twoRuza, isReply }: Occasion): boolean => twoRuza && isReply;

/** The same for every attempt at one request, so that each rolls the same dice. */
export const seedOf = ({ conv, responder, sender }: Occasion): string =>
  `dm:${convKey(responder, sender)}:${conv.msgs.length}`;
