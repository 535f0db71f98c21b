import type { Conversation } from '../../../core/records/conversation';
import { bullets, lines, type Piece, paragraphs, T } from '../../prompt-text';
import { wordsOf } from '../chat-texts';
import type { ReplyContext } from '../reply-context';

const THOUGHTS_SHOWN = 5;

/** What the parts of a prompt are written from. `names` are the two variables that nearly every text takes. */
export interface Writing {
  ctx: ReplyContext;
  conv: Conversation | null;
  responder: string;
  names: { name: string; other: string };
}

/** One part of a prompt; nothing when it has nothing to say. */
export type Part = (writing: Writing) => Piece;

export const writingFor = (ctx: ReplyContext, conv: Conversation | null, responder: string): Writing => ({
  ctx,
  conv,
  responder,
  names: { name: ctx.name, other: ctx.other },
});

export const factsPart = ({ names }: Writing, facts: readonly string[]): string =>
  facts.length > 0 ? T('dm.facts', { ...names, facts: lines(...facts) }) : '';

/** The parts that go with the newest texts in a reply, and into the system message of a text the Zoi starts. */
export const CHANGING = {
  otherFeelings: ({ ctx, names }) =>
    ctx.otherFeelings &&
    T('dm.otherFeelings', {
      ...names,
      seen: T(ctx.together ? 'dm.seen.together' : 'dm.seen.apart', names),
      feelings: ctx.otherFeelings,
    }),
  opinion: ({ ctx, names }) =>
    ctx.opinion && T('dm.opinion', { ...names, opinion: ctx.opinion, when: ctx.opinionWhen }),
  thoughts({ conv, responder, names }) {
    const own = (conv?.msgs ?? []).filter(({ k, from }) => k === 'thought' && from === responder);
    const thoughts = bullets(wordsOf(own.slice(-THOUGHTS_SHOWN)));
    return thoughts && T('reply.thoughts', { ...names, thoughts });
  },
  named: ({ ctx }) => ctx.named,
  liveMoments: ({ ctx }) => ctx.moments?.live,
  extras: ({ ctx }) => ctx.extras,
} satisfies Record<string, Part>;

export const written = (parts: readonly Part[], writing: Writing): string =>
  paragraphs(...parts.map((part) => part(writing)));
