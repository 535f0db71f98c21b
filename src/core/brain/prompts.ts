/** Both are full names: the Zoi whose words are written, and the one they are written to. */
const NAMES = ['name', 'other'] as const;

/** Every prompt text that the screens ask for, with the variables it is given. The wording is the brain's. */
export const PROMPT_VARIABLES = {
  // The frame
  preamble: [],
  'frame.cl': [],
  'dm.intro': NAMES,
  /** `nickname` is empty, or a blank and "dm.nickname". */
  'dm.youAre': [...NAMES, 'situation', 'nickname'],
  'dm.nickname': [...NAMES, 'nickname'],
  'dm.situation.reply': NAMES,
  'dm.situation.first': NAMES,
  'dm.situation.initiate': NAMES,
  'dm.situation.callConsider': NAMES,
  'dm.situation.callOut': NAMES,
  'dm.situation.callOutOn': NAMES,
  'dm.situation.callIn': NAMES,
  'dm.situation.callInOn': NAMES,
  /** `otherPro` is empty, or a blank and the pronouns in parentheses. */
  'chat.with.dm': [...NAMES, 'otherPro'],
  'chat.with.first': [...NAMES, 'otherPro'],

  // Rules
  grounding: [],
  'grounding.v2': [],
  'grounding.first': [],
  'romance.rules': NAMES,
  'romance.off': NAMES,
  'romance.kin': [...NAMES, 'kin'],

  // What the Zoi knows
  'dm.personality': [...NAMES, 'personality'],
  'dm.ownFacts': [...NAMES, 'facts'],
  'dm.facts': [...NAMES, 'facts'],
  'dm.live': [...NAMES, 'live'],
  'dm.otherFacts': [...NAMES, 'facts'],
  'dm.otherFeelings': [...NAMES, 'seen', 'feelings'],
  'dm.seen.together': NAMES,
  'dm.seen.apart': NAMES,
  'dm.opinion': [...NAMES, 'opinion', 'when'],
  'dm.notes': [...NAMES, 'notes'],
  'dm.gameMem': [...NAMES, 'memories'],
  'dm.knows': [...NAMES, 'knows'],
  'dm.looks': [...NAMES, 'looks'],
  'dm.look.mine': ['name', 'looks'],
  'dm.look.theirs': ['other', 'looks'],
  'dm.look.theirNow': ['other', 'looks'],
  'dm.look.cantSee': ['other'],
  'dm.together': ['other', 'place'],
  'reply.thoughts': [...NAMES, 'thoughts'],

  // Around the newest texts
  'reply.prior.unread': [],
  'reply.prior.read': [],
  'time.moved': [],
  'reply.remind': [],
  'dm.asked.again': [],
  'dm.plead.fact': ['blocker', 'other'],
  'dm.plead.fact.talk': ['blocker', 'other'],
  'dm.opened': ['other', 'why'],
  'reply.reroll': ['tried'],
  'reply.style': [...NAMES, 'lang'],

  // Asking once more
  'reply.answer': [],
  'reply.empty': [],
  'reply.repeated': ['said'],
  'reply.worn': ['words'],
  'reply.wornFaces': ['faces'],
  'dm.plan.empty': ['other'],

  // A text the Zoi starts. These get no reply rules, so they state the JSON form themselves.
  'dm.unblock': [...NAMES, 'since', 'changes'],
  'dm.plan': [...NAMES, 'event'],
  'dm.proactive': [...NAMES, 'event'],
  'dm.initiate': [...NAMES, 'event'],
  /** `mine` is the mark that the receiver's name replaces later. */
  'dm.proactive.knows': ['what', 'mine'],
  'proactive.style': ['style'],
  'talk.proactive.repeat': ['other', 'said'],
  'text.firstOld': ['other'],
  'dm.unblock.nudge': ['other'],
  'dm.plan.nudge': ['other'],
  'dm.proactive.nudge': ['other'],
  'dm.initiate.nudge': ['other'],
  'dm.event.unblocked': ['other'],

  // What is felt and remembered
  'block.felt.why': ['other'],
  'block.felt.title': [],
  'treat.memory.missed': ['other'],
  'treat.memory.declined': ['other'],

  // Calls
  'call.decide.nudge': [],
  'call.decide': [...NAMES, 'reasons'],
  'call.dm': [...NAMES, 'situation'],
  'call.reason': [...NAMES, 'reason'],
} as const;

type Listed = typeof PROMPT_VARIABLES;

export type ListedPromptName = keyof Listed;

/** The news module names the kinds of asked line. One that has the Zoi tell something says "and you tell them". */
export type PromptName = ListedPromptName | `dm.asked.${string}`;

export type PromptVariable<Name extends PromptName> = Name extends ListedPromptName
  ? Listed[Name][number]
  : 'item' | 'person';

export type PromptVars<Name extends PromptName> = Record<PromptVariable<Name>, string>;

/** The text of that name with its variables filled in. */
export type PromptText = <Name extends PromptName>(
  name: Name,
  ...vars: [PromptVariable<Name>] extends [never] ? [] : [PromptVars<Name>]
) => string;

export interface PromptsBrain {
  /** Empty for a name it does not hold. */
  t(name: string, vars?: Record<string, string>): string;
  /** The unfilled texts by name. */
  text?: Readonly<Record<string, unknown>>;
}
