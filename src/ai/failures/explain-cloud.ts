/*
 * Turns a refusal by the maker's service into an explanation, fatal or passing. The order of the
 * rules matters: those that look for words in the body stand above the one for a bare 429, which
 * would otherwise take the message and reroll limits as well.
 */
import { guarded } from '../../core/async';
import { QB } from '../../core/build';
import { services } from '../../core/services';
import { onWaitlist } from '../providers/providers';
import { type Explanation, type FailedAnswer, fatal, passing, type Rule } from './explain-rule';
import { freesWords, limitSecsOf, resetWords } from './waits';
import {
  WHY_ALLOWANCE,
  WHY_BUSY,
  WHY_DENIED,
  WHY_DOWN,
  WHY_GUARD,
  WHY_KEY,
  WHY_LIMIT,
  WHY_MODEL,
  WHY_PATREON,
  WHY_REROLLS,
  WHY_WAIT,
} from './words';

declare module '../../core/services' {
  interface Services {
    /** Tells the account that the maker's service refused the key, so that it can find out why. */
    HalcyraKeyRefused(): void;
  }
}

export const MODEL_DENIED =
  /not allowed to access model|can only access models|do not have access to (the )?model|model_not_allowed|team_model_access_denied/i;

/**
 * Gets the 401 and 403 answers that no earlier rule took. The account is told of both before the
 * wording is chosen. Outside `QB`, a linked account reads `WHY_DENIED` on a 403, but on a 401 gets
 * `keyRefused` as well.
 */
function keyTurnedDown({ cfg, status }: FailedAnswer): Explanation {
  guarded('ai', 'HalcyraKeyRefused', () => services.HalcyraKeyRefused?.());
  const linked = Boolean(cfg?.cloud?.tier);
  if (status === 403) return fatal(QB || linked ? WHY_DENIED : WHY_KEY);
  return linked && !QB ? { ...fatal(WHY_PATREON), keyRefused: true } : fatal(WHY_KEY);
}

/**
 * A reading of 0 becomes -1, so a limit of unknown length still differs from the 0 that means no
 * player cap.
 */
const limitSecs = (body: string): number => limitSecsOf(body) || -1;

/**
 * Tries the two readings of the body in turn and ends on "soon" when both come back empty.
 */
const tiredWhy = (body: string): string =>
  `Your Zoi will not answer any more messages for now. The next message frees up ${freesWords(body) || resetWords(body) || 'soon'}.`;

/** What the maker's service means by a refusal, in the order tried. */
export const CLOUD_RULES: readonly Rule[] = [
  { status: [400, 401, 403], says: MODEL_DENIED, means: fatal(WHY_MODEL) },
  { status: [401, 403], when: ({ cfg }) => onWaitlist(cfg), means: fatal(WHY_WAIT) },
  { status: [400, 403], says: /budget/i, means: fatal(WHY_ALLOWANCE) },
  { status: [401, 403], means: keyTurnedDown },
  {
    // Nobody waits for a text that a Zoi starts, so there is nothing to tell the player.
    status: [429],
    says: /auto_limit/i,
    means: ({ body }) => ({
      ...fatal(''),
      playerCap: /"reason"\s*:\s*"player"/.test(body) ? limitSecs(body) : 0,
    }),
  },
  {
    status: [429],
    says: /daily_message_limit|Daily message limit reached/i,
    // A throttled request passes by itself, so it is left to the rules below even if its body
    // names the daily limit.
    when: ({ body }) => !/throttling_error/i.test(body),
    means: ({ body }) => ({ ...fatal(tiredWhy(body)), limit: limitSecs(body) }),
  },
  { status: [429], says: /reroll_limit/i, means: fatal(WHY_REROLLS) },
  { status: [400], says: /content_guardrail/i, means: { ...passing(WHY_GUARD), guard: true } },
  { status: [429], means: passing(WHY_LIMIT) },
  { status: [503], means: passing(WHY_BUSY) },
  { says: /overloaded/i, means: passing(WHY_BUSY) },
  { when: ({ gateway }) => gateway, means: passing(WHY_DOWN) },
  { status: [0, 408, 502, 504, 520, 521, 522, 523, 524, 525, 526, 530], means: passing(WHY_DOWN) },
];
