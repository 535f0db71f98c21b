/*
 * Holds the parts of a system message as small functions from a Writing to a piece of text, keyed
 * by name so that system.ts can put them in order. A part draws on the context, a brain service or
 * a prompt text, and drops out of the joined prompt when it comes back empty. STEADY is kept free
 * of the present moment so that an answer's message can stay the same, while FIRST_TEXT brings in
 * the changing facts and the whole memory.
 */
import { services } from '../../../core/services';
import { sharedCfg } from '../../../core/settings';
import { lines, paragraphs, T } from '../../prompt-text';
import type { ReplyContext } from '../reply-context';
import { factsPart, type Part, type Writing } from './pieces';
import { initiateRules, replyRules } from './rules';

/** Told from the answering Zoi's side: a call that comes in to the played Zoi is their call out. */
function callSituation({ callDir, callOn }: ReplyContext) {
  if (callDir === 'in') return callOn ? 'dm.situation.callOutOn' : 'dm.situation.callOut';
  return callOn ? 'dm.situation.callInOn' : 'dm.situation.callIn';
}

function situationOf(ctx: ReplyContext) {
  // A started text is settled before a call, the same precedence that the choice of order in
  // system.ts has.
  if (ctx.initiate) return ctx.proactive ? 'dm.situation.first' : 'dm.situation.initiate';
  if (ctx.onCall) return ctx.callDecision ? 'dm.situation.callConsider' : callSituation(ctx);
  return 'dm.situation.reply';
}

function role({ ctx, names }: Writing): string {
  // The space in front belongs to the value, so a Zoi without a nickname leaves no gap in the
  // sentence.
  const nickname = ctx.nickname && ` ${T('dm.nickname', { ...names, nickname: ctx.nickname })}`;
  return T('dm.youAre', { ...names, situation: T(situationOf(ctx), names), nickname });
}

function texter({ ctx, names }: Writing): string {
  const otherPro = ctx.otherPro && ` (${ctx.otherPro})`;
  // An unblock decision also has initiate set, yet it takes the wording of a running chat.
  return T(ctx.initiate && !ctx.unblock ? 'chat.with.first' : 'chat.with.dm', { ...names, otherPro });
}

/**
 * Without sections, topics is undefined and its spread adds nothing, so the brain gets v2 alone.
 * The prompt texts step in only when the brain returns null or undefined; an empty string from it
 * stands and drops the part. The v2 text is asked for only if the prompts have one.
 */
function grounding({ sections }: ReplyContext, v2: boolean): string {
  const topics = sections && {
    weather: sections.weather,
    birthday: sections.birthday,
    family: sections.family,
  };
  return (
    services.HalcyraChat?.groundingText?.({ v2, ...topics }) ??
    T(v2 && services.HalcyraPrompts?.text?.['grounding.v2'] ? 'grounding.v2' : 'grounding')
  );
}

function romance({ ctx, names }: Writing): string {
  const chat = services.HalcyraChat;
  if (!chat?.romanceRules) return T('romance.rules', names);
  // A closed romance overrules the section's choice. Otherwise flirt may be undefined, which tells
  // the brain that nothing was chosen, unlike false.
  const flirt = ctx.romanceOpen === false ? false : ctx.sections?.flirt;
  return lines(
    chat.romanceRules(ctx.ties, ctx.other, ctx.tier === 'romance', flirt),
    ctx.romanceOff && T('romance.off', names),
  );
}

const callAsk = ({ ctx, names }: Writing): string =>
  ctx.callDecision
    ? T('call.decide', { ...names, reasons: ctx.callReasons ?? '' })
    : T('call.dm', { ...names, situation: T(callSituation(ctx), names) });

/** A call asks for no texts, so its style notes are left out; but the language that the player chose holds there too. */
const callLanguage: Part = ({ ctx }) =>
  !ctx.callDecision && sharedCfg().replyLang?.trim() && services.HalcyraChat?.langLine?.(ctx.other);

/** The parts that hold nothing of the present moment. */
export const STEADY = {
  preamble: () => T('preamble'),
  frame: () => T('frame.cl'),
  intro: ({ names }) => T('dm.intro', names),
  role,
  texter,
  voice: ({ ctx }) => ctx.voice,
  personality: ({ ctx: { personality }, names }) =>
    personality && T('dm.personality', { ...names, personality }),

  ownFacts: ({ ctx, names }) => ctx.ownFacts && T('dm.ownFacts', { ...names, facts: ctx.ownFacts }),
  // Leaves factsNow out, because changing facts here would alter the message from one reply to the
  // next.
  facts: (writing) => factsPart(writing, writing.ctx.facts),
  liveWho: ({ ctx }) => ctx.liveWho,
  otherFacts: ({ ctx, names }) => ctx.otherFacts && T('dm.otherFacts', { ...names, facts: ctx.otherFacts }),
  memory: ({ ctx }) => ctx.memorySteady,
  notes: ({ ctx: { notes }, names }) => notes && T('dm.notes', { ...names, notes }),
  gameMemories: ({ ctx, names }) => ctx.gameMem && T('dm.gameMem', { ...names, memories: ctx.gameMem }),
  knows: ({ ctx: { knows }, names }) => knows && T('dm.knows', { ...names, knows }),
  moments: ({ ctx }) => ctx.moments?.steady,
  // Only an explicit false in the sections hides the looks; with no sections at all they are
  // shown.
  looks: ({ ctx, names }) =>
    ctx.looks.length > 0 &&
    ctx.sections?.looks !== false &&
    !ctx.proactive &&
    T('dm.looks', { ...names, looks: paragraphs(...ctx.looks) }),

  content: ({ ctx }) => ctx.content,
  grounding: ({ ctx }) => grounding(ctx, false),
  groundingV2: ({ ctx }) => grounding(ctx, true),
  romance,
  kin: ({ ctx: { kin }, names }) => kin && T('romance.kin', { ...names, kin }),
  loyalty: ({ ctx }) => services.HalcyraChat?.loyaltyText?.(ctx.ties, ctx.other),
  // An empty rule leaves no blank paragraph: 'rule1', '', 'rule2' come out as two paragraphs.
  replyRules: ({ ctx }) => paragraphs(...replyRules(ctx)),

  callLanguage,
  callAsk,
  callReason: ({ ctx, names }) => ctx.callReason && T('call.reason', { ...names, reason: ctx.callReason }),
} satisfies Record<string, Part>;

/** The parts of a text the Zoi starts, whose request has no newest texts to carry the present moment. */
export const FIRST_TEXT = {
  firstGrounding: ({ ctx }) => (ctx.proactive ? T('grounding.first') : grounding(ctx, false)),
  // Joins both lists into one dm.facts text, so an order should use this or facts, not both.
  allFacts: (writing) => factsPart(writing, [...writing.ctx.facts, ...writing.ctx.factsNow]),
  live: ({ ctx: { live }, names }) => live && T('dm.live', { ...names, live }),
  wholeMemory: ({ ctx }) => ctx.memory,
  firstTextRules: ({ ctx }) => paragraphs(...initiateRules(ctx)),
  language: ({ ctx }) => services.HalcyraChat?.langLine?.(ctx.other, !ctx.unblock),
} satisfies Record<string, Part>;
