/*
 * Builds the system message by choosing one ordered list of parts and writing it out for the given
 * context. The lists are put together once, when the module loads, and hold functions rather than
 * text, so every call writes afresh from its own context. Orders for an answer go through steady,
 * whose type admits only STEADY names; the order for a started text picks from all the parts.
 */
import type { Conversation } from '../../../core/records/conversation';
import type { ReplyContext } from '../reply-context';
import { CHANGING, type Part, writingFor, written } from './pieces';
import { FIRST_TEXT, STEADY } from './system-parts';

/**
 * A name used in two of these groups would silently take the later one, so names have to differ
 * across them.
 */
const PARTS = { ...STEADY, ...CHANGING, ...FIRST_TEXT };

/**
 * An answer's system message may hold steady parts only: while it stays the same byte for byte, a provider
 * reuses it and reads only the new texts.
 */
const steady = (...names: (keyof typeof STEADY)[]): Part[] => names.map((name) => STEADY[name]);

const inTags =
  (tag: string, parts: readonly Part[]): Part =>
  (writing) => {
    const body = written(parts, writing);
    // An empty body returns as it is, so no pair of tags is left around nothing.
    return body && `<${tag}>\n${body}\n</${tag}>`;
  };

const MANNER = ['voice', 'personality'] as const;
const LIMITS = ['romance', 'kin', 'loyalty'] as const;
const KNOWLEDGE = [
  'ownFacts',
  'facts',
  'liveWho',
  'otherFacts',
  'memory',
  'notes',
  'gameMemories',
  'knows',
  'moments',
  'looks',
] as const;

/** The rules come first, since they differ between chats only in the names. */
const RULES_FIRST = ['preamble', 'content', 'intro', 'grounding', ...LIMITS] as const;

const CLASSIC = steady(...RULES_FIRST, 'replyRules', 'texter', 'role', ...MANNER, ...KNOWLEDGE);

const ON_A_CALL = steady(
  ...RULES_FIRST,
  'role',
  ...MANNER,
  ...KNOWLEDGE,
  'callLanguage',
  'callAsk',
  'callReason',
);

const WHO_FIRST = [
  ...steady('preamble', 'intro', 'role', 'texter', ...MANNER, ...KNOWLEDGE),
  ...steady('content', 'groundingV2', ...LIMITS, 'replyRules'),
];

const TAGGED = [
  ...steady('preamble', 'frame'),
  inTags('scene', steady('role', 'texter', ...MANNER)),
  inTags('game_state_and_memories', steady(...KNOWLEDGE)),
  inTags('rules', steady('content', 'groundingV2', ...LIMITS)),
  inTags('reply_instructions', steady('replyRules')),
];

/**
 * No answer follows the same beginning again here, so live parts may stand next to the steady ones
 * they belong with.
 */
const TEXTING_FIRST = (
  [
    'preamble',
    'content',
    'intro',
    'texter',
    'role',
    ...MANNER,
    'ownFacts',
    'firstGrounding',
    'romance',
    'kin',
    'allFacts',
    'live',
    'otherFacts',
    'otherFeelings',
    'wholeMemory',
    'opinion',
    'notes',
    'gameMemories',
    'knows',
    'moments',
    'liveMoments',
    'named',
    'looks',
    'thoughts',
    'extras',
    'firstTextRules',
    'language',
  ] as const
).map((name): Part => PARTS[name]);

/**
 * The checks go from strongest to weakest: a started text ignores both call and style, and a call
 * ignores style. With style 'claude' and onCall set, the result is ON_A_CALL and not TAGGED.
 */
function orderFor({ initiate, onCall, style }: ReplyContext): readonly Part[] {
  if (initiate) return TEXTING_FIRST;
  if (onCall) return ON_A_CALL;
  if (style === 'claude') return TAGGED;
  return !style || style === 'classic' ? CLASSIC : WHO_FIRST;
}

export const systemPrompt = (ctx: ReplyContext, conv: Conversation, responder: string): string =>
  written(orderFor(ctx), writingFor(ctx, conv, responder));
