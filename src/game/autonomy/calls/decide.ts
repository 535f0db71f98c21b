/*
 * Settles whether one Zoi rings another and what for. callDecide draws up the possible reasons and
 * hands them on with the chat, either to the code, which looks for something against the call and
 * otherwise takes the first reason, or to the AI, which picks one by number. Both ways end in
 * planOf, and null means that nobody rings.
 */
import { chat } from '../../../ai/queue';
import { parsedObject } from '../../../chatkit/words';
import { firstName, nameIn } from '../../../conversations/names';
import { textsOf } from '../../../conversations/texts';
import { log } from '../../../core/log';
import type { Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { contactById } from '../../../core/session';
import { loadAiConfig } from '../../../core/settings';
import { textsBy, wordsOf } from '../../prompt/chat-texts';
import { buildContext } from '../../prompt/gather/context';
import { markAsCall } from '../../prompt/write/call-lines';
import { buildMessages } from '../../prompt/write/history';
import { T } from '../../prompt-text';
import { callRecord } from '../../social/rings/record';
import type { CallPlan } from '../../social/rings/ring';
import { proKindOf, proTies } from '../../town/ties';
import { proShortlist } from '../draw';
import { type Reason, withName } from '../reasons';

/** Code decides whether a Zoi rings. Switched off, the AI is asked. */
const CODE_CALL = true;

const TEXTS_READ = 8;
const DECISION_TOKENS = 100;

/** `caller` thinks of ringing `me`, for one of these reasons. */
interface Whim {
  conv: Conversation;
  me: string;
  caller: string;
  /**
   * The order matters: the code takes the first, and the AI's number counts from one.
   */
  reasons: Reason[];
}

/**
 * A number outside the list arrives here as undefined and becomes no call.
 */
const planOf = (reason: Reason | undefined, name: string): CallPlan | null =>
  reason ? { reasonId: reason.id, reason: withName(reason.text, name) } : null;

/**
 * Gives what speaks against the call, or an empty string. A tie that is not there counts against
 * it, so nobody rings before the ties are read.
 */
function badTie({ caller }: Whim): string {
  const tie = proTies()?.[caller];
  if (!tie) return 'the tie: none read';
  const bad = tie.tier === 'sour' || tie.kind === 'rival' || tie.kind === 'stranger';
  return bad ? `the tie: ${tie.kind}, ${tie.tier}` : '';
}

function badTexts({ conv, me, caller }: Whim): string {
  const reader = services.HalcyraTextRead;
  // Blank texts are dropped before the cut, so they do not use up the eight places.
  const last = textsOf(conv.msgs)
    .filter(({ t }) => t.trim())
    .slice(-TEXTS_READ);
  // Unlike a missing tie, a missing reader or an empty chat does not stand in the way.
  if (!reader || last.length === 0) return '';
  const { threat, cruel, score = 0 } = reader.hostility?.(wordsOf(last)) ?? {};
  // Either flag is enough whatever the score; without one, a score of 1 bars the call and 0.9 does
  // not.
  if (threat || cruel || score >= 1) return `the last texts: hostility ${score}`;
  const [theirs, mine] = [wordsOf(textsBy(last, caller)), wordsOf(textsBy(last, me))];
  // Asked in both directions, since either may have told the other to stop. Only a plain true
  // counts, so a reader without this method bars nothing.
  const saidStop = [reader.stopIgnored?.(theirs, mine), reader.stopIgnored?.(mine, theirs)].includes(true);
  return saidStop ? 'the last texts: one of them said stop' : '';
}

function decideByCode(whim: Whim): CallPlan | null {
  const { conv, me, caller, reasons } = whim;
  // The texts are not read if the tie already speaks against the call.
  const against = badTie(whim) || badTexts(whim);
  if (!against) return planOf(reasons[0], firstName(conv, me));
  log.info('call', `not now: ${against}`, { from: caller, to: me });
  return null;
}

/**
 * With two reasons the number may run from 0 to 2, and 0 leads to no call.
 */
const decisionSchema = (reasons: number) => ({
  name: 'call_decision',
  schema: {
    type: 'object',
    properties: { call: { type: 'boolean' }, reason: { type: 'integer', minimum: 0, maximum: reasons } },
    required: ['call', 'reason'],
    additionalProperties: false,
  },
});

export async function decideByAi({ conv, me, caller, reasons }: Whim): Promise<CallPlan | null> {
  const cfg = await loadAiConfig();
  if (!cfg?.url) return null;
  // Building a context takes notes off its chat, and these must stay for the next real answer.
  const copy: Conversation = JSON.parse(JSON.stringify(conv));
  const ctx = await buildContext(copy, caller, me, null, cfg);
  // A sleeping caller is ruled out before a request is spent.
  if (ctx.asleep) return null;

  const name = nameIn(conv, me);
  markAsCall(ctx);
  ctx.callDecision = true;
  // Numbered from one, which the reading of the answer below must match.
  ctx.callReasons = reasons.map(({ text }, i) => `${i + 1}) ${withName(text, name)}`).join('\n');
  const messages = buildMessages(copy, ctx, caller);
  messages.push({ role: 'system', content: T('call.decide.nudge') });
  const raw = await chat(cfg, messages, {
    tag: 'dm',
    auto: true,
    stream: false,
    maxTokens: DECISION_TOKENS,
    young: ctx.young,
    schema: decisionSchema(reasons.length),
  });
  // A code fence around the answer is taken off first, and an answer that gives no object counts
  // as no call.
  const { call, reason } = parsedObject(raw.replace(/```(?:json)?/gi, '').trim()) ?? {};
  // With two reasons, 2 picks the second, while 0 or 3 finds nothing and gives null.
  return call === true && typeof reason === 'number' ? planOf(reasons[reason - 1], name) : null;
}

/** Whether `caller` rings `me`, and why. Never for a romantic reason, nor for the same one twice running. */
export async function callDecide(conv: Conversation, me: string, caller: string): Promise<CallPlan | null> {
  // Somebody who is not a contact has no reasons, and so never rings.
  const contact = contactById(caller);
  const reasons = contact ? proShortlist(proKindOf(contact), callRecord().lastReason[caller]) : [];
  if (reasons.length === 0) return null;
  return (CODE_CALL ? decideByCode : decideByAi)({ conv, me, caller, reasons });
}
