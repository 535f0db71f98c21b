/*
 * Builds the JSON schema that a model's reply should follow. replySchema picks one of three shape
 * builders by kind, and each builder spreads in the properties that its options ask for. The bond
 * kinds, tones and limits come from the module that reads the replies, so what is asked for and
 * what is accepted stay in step. Adding a field means changing both sides, under the same JSON
 * key.
 */
import { KINDS } from '../thread/bubbles/tapbacks';
import { BOND_KINDS, NUDGE_MAX, TONES, WAIT_DAYS_MAX } from './extras';

/** "initiate" is a text that the Zoi starts, "unblock" a decision about a block. */
type ReplyKind = 'reply' | 'initiate' | 'unblock';

/** `thought`, `react` and `replyTo` are asked for unless false; every other field only when set. */
export interface ReplySchemaOptions {
  /**
   * An initiate shape reads only maxTexts and reason, an unblock shape only maxTexts, waitDays and
   * keepBond. The other options have no effect there.
   */
  kind?: ReplyKind;
  maxTexts?: number | null;
  /** Code has decided that the Zoi answers. */
  answer?: boolean;
  thought?: boolean;
  mood?: boolean;
  /**
   * Becomes the property `do`.
   */
  act?: boolean;
  save?: boolean;
  bond?: boolean;
  /**
   * Makes the bond required, but only when `bond` is set too.
   */
  bondReq?: boolean;
  /** Both `about` and `texterMood`. */
  news?: boolean;
  about?: boolean;
  texterMood?: boolean;
  tone?: boolean;
  block?: boolean;
  plead?: boolean;
  call?: boolean;
  react?: boolean;
  replyTo?: boolean;
  waitDays?: boolean;
  /**
   * Matters only together with waitDays, which would otherwise replace the bond with `feel`.
   */
  keepBond?: boolean;
  reason?: boolean;
}

type Schema = Record<string, unknown>;

interface Shape {
  /** A model writes them in this order. */
  properties: Record<string, Schema>;
  required: string[];
}

export interface ReplySchema {
  name: string;
  schema: Shape & { type: 'object'; additionalProperties: false };
}

/**
 * Both the ceiling and the default for the number of texts.
 */
const MAX_TEXTS = 5;
const MAX_REASONS = 4;

const string = (): Schema => ({ type: 'string' });
const boolean = (): Schema => ({ type: 'boolean' });
const oneOf = (...values: string[]): Schema => ({ type: 'string', enum: values });
const integer = (minimum: number, maximum: number): Schema => ({ type: 'integer', minimum, maximum });

/**
 * Zero is allowed here, though the reader drops it as no change.
 */
const nudges = () => Object.fromEntries(BOND_KINDS.map((kind) => [kind, integer(-NUDGE_MAX, NUDGE_MAX)]));
const bond = (): Schema => ({ type: 'object', properties: nudges(), additionalProperties: false });
/**
 * The nudges sit beside `who` instead of in an object of their own, because the reader's pattern
 * matches only an object without inner braces.
 */
const about = (): Schema => ({
  type: 'object',
  properties: { who: string(), ...nudges() },
  required: ['who'],
  additionalProperties: false,
});

function texts({ maxTexts }: ReplySchemaOptions): Schema {
  // Null becomes 0 and undefined NaN. Both fail the range check below, as does 6, so they give 5
  // texts, while 2.7 gives 2.
  const most = Math.floor(Number(maxTexts));
  return { type: 'array', items: string(), maxItems: most >= 1 && most <= MAX_TEXTS ? most : MAX_TEXTS };
}

/**
 * Spreading false or undefined adds nothing, so an option that is off leaves no key behind. `feel`
 * is there whatever the options say, and the empty string among the reactions lets a model choose
 * none.
 */
const replyShape = (asked: ReplySchemaOptions): Shape => ({
  properties: {
    status: asked.answer ? oneOf('reply') : oneOf('reply', 'read', 'unread'),
    texts: { ...texts(asked), ...(asked.answer && { minItems: 1 }) },
    ...(asked.thought !== false && { thought: string() }),
    feel: string(),
    ...(asked.mood && { mood: string() }),
    ...(asked.act && { do: string() }),
    ...(asked.save && { save: string() }),
    ...(asked.bond && { bond: bond() }),
    ...((asked.news || asked.about) && { about: about() }),
    ...((asked.news || asked.texterMood) && { texter_mood: string() }),
    ...(asked.tone && { tone: oneOf(...TONES) }),
    ...(asked.block && { block: string() }),
    ...(asked.plead && { plead: string() }),
    ...(asked.call && { call: boolean() }),
    ...(asked.react !== false && { react: oneOf(...KINDS, '') }),
    ...(asked.replyTo !== false && { reply_to: { type: 'integer', minimum: 1 } }),
  },
  required: asked.bond && asked.bondReq ? ['status', 'texts', 'bond'] : ['status', 'texts'],
});

/**
 * Shared by the two shapes below, where the way out is "skip" instead of "read" or "unread".
 */
const textOrSkip = (asked: ReplySchemaOptions) => ({
  status: oneOf('reply', 'skip'),
  texts: texts(asked),
  thought: string(),
});

const initiateShape = (asked: ReplySchemaOptions): Shape => ({
  properties: { ...textOrSkip(asked), ...(asked.reason && { reason: integer(1, MAX_REASONS) }) },
  required: ['status', 'texts'],
});

function unblockShape(asked: ReplySchemaOptions): Shape {
  // Without waitDays the bond is asked for. With it, `feel` takes the bond's place unless keepBond
  // is set, so exactly one of the two is present.
  const movesBond = !asked.waitDays || asked.keepBond;
  return {
    properties: {
      unblock: boolean(),
      ...textOrSkip(asked),
      ...(movesBond && { bond: bond() }),
      ...(asked.waitDays && { wait_days: integer(1, WAIT_DAYS_MAX) }),
      ...(!movesBond && { feel: string() }),
    },
    required: ['unblock', 'status', 'texts'],
  };
}

/**
 * Needs an entry for each ReplyKind, as replySchema looks the builder up by kind.
 */
const SHAPES = { reply: replyShape, initiate: initiateShape, unblock: unblockShape };

/** The JSON schema of one reply, for a server that can hold a model to it. */
export function replySchema(asked: ReplySchemaOptions = {}): ReplySchema {
  const kind = asked.kind || 'reply';
  return {
    name: `dm_${kind}`,
    schema: { type: 'object', ...SHAPES[kind](asked), additionalProperties: false },
  };
}
