import { firstName } from '../../../conversations/names';
import { textsOf } from '../../../conversations/texts';
import type { AgreeOptions, Verdict } from '../../../core/brain/reply';
import type { Conversation, Message, TreatFact } from '../../../core/records/conversation';
import type { Settings } from '../../../core/records/settings-record';
import { session } from '../../../core/session';
import { burstOf } from '../../prompt/chat-texts';
import type { Answered, DmReply } from '../../prompt/reply/read-reply';
import type { Prior } from '../../prompt/reply-context';
import { type Claim, chatOf, type Waiter } from '../../store/chat-state';
import type { PendingTry } from '../../store/held-form';
import { push } from '../../store/records';

export type StartReason =
  | 'send'
  /** Texts came in while the last answer was being written. */
  | 'queued'
  | 'retry'
  | 'reroll'
  /** Another look at a reply that is still owed. */
  | 'check-back'
  /** A closed game left the text unanswered. */
  | 'resume'
  /** A Zoi texts first. */
  | 'proactive'
  | 'milestone'
  /** A blocker thinks it over. */
  | 'unblock';

/** What was asked for. The sender's texts are answered; the AI writes as the responder. */
export interface Start {
  readonly conv: Conversation;
  readonly key: string;
  readonly sender: string;
  readonly responder: string;
  readonly why: StartReason;
  /** Why the responder writes unasked; empty for an answer. */
  readonly event: string;
  readonly waiter?: Waiter;
}

/** A start that has passed the checks. */
export interface Admitted extends Start {
  readonly claim: Claim;
  /** The Try again that this is. */
  readonly rr: PendingTry | null;
  /** Starts the exchange for the texts that came in meanwhile. */
  startQueued(): void;
}

/** One walk from the texts being answered to the reply's last effect. None of it is stored. */
export interface Exchange extends Admitted {
  readonly prior: Prior;
  /** The looks that an owed reply has had. */
  readonly tries: number;
  /** Who was played when it began; the player may swap before the reply lands. */
  readonly played: string | null;
  /** The request answers the messages before this one, which are `requestMsgs`. */
  upto: number;
  requestMsgs: Message[];
  /** The texts of the reply shown so far. */
  readonly shown: Message[];
  /** Either Zoi is below Young Adult. */
  young: boolean;
  /** What the first attempt used up, kept for the later ones. */
  noteHeld: string;
  treatHeld: TreatFact | null;
  /** Code's check of the texts for a suggestion, made once. */
  suggestion: Promise<Verdict | null | undefined> | null;
  attempt: Attempt;
}

/** The AI that the current attempt asks, and what it has found so far. */
interface Attempt {
  /** A copy: the settings change while the player sets up another AI. */
  readonly cfg: Readonly<Settings>;
  verdict?: Verdict;
  /** A suggestion that code leaves to the reply: its words are checked for an agreement in any case. */
  forceAct?: boolean;
  outcome?: Answered;
  reply?: DmReply;
}

/** Treatment facts that no shown text has used, by the chat whose next answer gets them. */
const unusedFacts = new WeakMap<Conversation, { responder: string; fact: TreatFact }>();

function takeUnusedFact({ conv, responder, event }: Start): TreatFact | null {
  const unused = unusedFacts.get(conv);
  if (event || unused?.responder !== responder) return null;
  unusedFacts.delete(conv);
  return unused.fact;
}

export const PLAN_PREFIX = 'PLAN: ';

export function newExchange(start: Admitted, cfg: Readonly<Settings>): Exchange {
  const { msgs, wait } = start.conv;
  // Only a check-back comes for the texts that were left waiting.
  const owed = start.why === 'check-back' ? wait : undefined;
  return {
    ...start,
    prior: owed?.status ?? null,
    tries: owed?.tries ?? 0,
    played: session.ownerId,
    upto: msgs.length,
    requestMsgs: [...msgs],
    shown: [],
    young: false,
    noteHeld: '',
    treatHeld: start.rr ? start.rr.treat : takeUnusedFact(start),
    suggestion: null,
    attempt: { cfg: { ...cfg } },
  };
}

/** A save was loaded, or the chat cleared or blocked: whatever is still under way goes no further. */
export const wasStopped = ({ key, claim }: Pick<Admitted, 'key' | 'claim'>): boolean =>
  chatOf(key).claim !== claim;

/** For a Zoi's own text about a plan: the plan's reason. */
export const planReason = ({ why, event }: Start): string | null =>
  why === 'proactive' && event.startsWith(PLAN_PREFIX) ? event.slice(PLAN_PREFIX.length) : null;

/** Both sides' texts that the request knows of, oldest first. */
export const coveredTexts = ({ conv, upto }: Exchange): Message[] => textsOf(conv.msgs.slice(0, upto));

export const newestAsked = (ex: Exchange): Message | undefined =>
  coveredTexts(ex)
    .filter(({ from }) => from === ex.sender)
    .pop();

/** What the sender has written since the responder last did. */
export const askedNowMsgs = ({ conv, upto, sender }: Exchange): Message[] =>
  burstOf(conv.msgs.slice(0, upto), sender);

export const askedNow = (ex: Exchange): string[] => askedNowMsgs(ex).map(({ t }) => t);

export const agreeOptions = ({ conv, sender, responder, young, attempt }: Exchange): AgreeOptions => ({
  name: firstName(conv, responder),
  other: firstName(conv, sender),
  young,
  ...(attempt.forceAct && { force: true }),
});

/** What no shown text has used waits for the Zoi's next answer. A Try again's comes back with the old reply. */
export function giveNotesBack(ex: Exchange): void {
  const { conv, responder, noteHeld, treatHeld, rr } = ex;
  if (ex.shown.length === 0) {
    if (noteHeld) conv.actNote ??= { who: responder, text: noteHeld };
    if (treatHeld && !rr) unusedFacts.set(conv, { responder, fact: treatHeld });
  }
  // A stopped exchange comes here again with its late answer, when the next one may have used them.
  ex.noteHeld = '';
  ex.treatHeld = null;
}

export function noteNoAi({ conv, sender }: Start): void {
  push(
    conv,
    sender,
    'note',
    'No AI chosen yet. Pick one in Settings > AI text provider: your own, or Nimbla AI.',
  );
}
