/** What the account's pages ask of the maker's service. The game asks for them, with its key. None of these rejects. */
import { jsonOf } from '../../../ai/json';
import { CLOUD } from '../../../ai/providers/cloud';
import { orElse, within } from '../../../core/async';
import { msSince } from '../../../core/basics/numbers';
import { isRecord } from '../../../core/basics/text';
import { serviceStatus } from '../../../screens/account/rules/answers';
import type { PrivacyAnswer, PrivacyArgs } from '../../../screens/account/rules/privacy';
import { NO_STRIKES, type StrikesAnswer } from '../../../screens/account/rules/strikes';
import { cleanUsage, NO_KEY, type UsageAnswer } from '../../../screens/account/rules/usage';
import { link } from '../../link';
import type { ArgsOf } from '../../link/protocol/ops';
import { PLUGIN_MS, speech } from '../../native';

/**
 * Applies to the phone's own answers only; the game is asked on each call.
 */
export const USAGE_FRESH_MS = 30_000;

/**
 * Status 0 stands for no answer, and `askUsage` turns to the phone on it.
 */
const OFFLINE = { status: 0, body: { error: 'offline' } };

/**
 * `last` and `at` change together, and only on success; `busy` is the request under way.
 */
const own = { last: null as UsageAnswer | null, at: 0, busy: null as Promise<UsageAnswer> | null };

/** The game has cleaned the service's answer already. */
async function passedOn<Answer>(request: Promise<unknown>, otherwise: Answer): Promise<Answer> {
  // A rejection or a non-record gives the default whole. The merge is shallow, so a `body` in the
  // answer replaces the default one entirely.
  const answer = await request.catch(() => null);
  return isRecord(answer) ? ({ ...otherwise, ...answer } as Answer) : otherwise;
}

export const askPrivacy = (op: string, args?: PrivacyArgs): Promise<PrivacyAnswer> =>
  passedOn<PrivacyAnswer>(
    link.request('privacy', {
      op: op as ArgsOf<'privacy'>['op'],
      scope: args?.scope,
      clearLocal: args?.clearLocal,
    }),
    OFFLINE,
  );

export const askStrikes = (): Promise<StrikesAnswer> =>
  passedOn<StrikesAnswer>(link.request('strikes'), NO_STRIKES);

/**
 * Text that holds no record is treated as an empty one, and a status that is not a number becomes
 * 0. The tier stays empty here.
 */
function parseUsage(status: unknown, text: string): UsageAnswer {
  const body = jsonOf(text);
  const { error, messages, voice } = cleanUsage(isRecord(body) ? body : {}, Date.now());
  return { status: serviceStatus(Number(status) || 0, text), body: { error, tier: '', messages, voice } };
}

async function askWithVaultKey(): Promise<UsageAnswer> {
  const request = { method: 'GET', url: `${CLOUD.url}/usage` };
  // A missing plugin, a failed call and one that outlasts `PLUGIN_MS` all end as null, and so as
  // `NO_KEY`.
  const asked = orElse(() => speech('apiCall')?.apiCall(request), null);
  const reply = await within(PLUGIN_MS, asked, null);
  const answer = reply ? parseUsage(reply.status, reply.body ?? '') : NO_KEY;
  if (answer.status === 200) Object.assign(own, { last: answer, at: Date.now() });
  // Cleared after failures too, or later callers would keep getting the same settled promise.
  own.busy = null;
  return answer;
}

async function ownUsage(): Promise<UsageAnswer> {
  // An answer 10 seconds old is returned as it is; at 30 seconds the service is asked again.
  // Callers that come meanwhile share one request.
  if (own.last && msSince(own.at) < USAGE_FRESH_MS) return own.last;
  own.busy ??= askWithVaultKey();
  return own.busy;
}

/** The one thing that the phone asks for itself, when the game cannot. */
export async function askUsage(): Promise<UsageAnswer> {
  const fromGame = await passedOn<UsageAnswer>(link.request('usage'), OFFLINE);
  // Any status but 0 is final, even a refusal such as 401, so the phone does not ask a second
  // time.
  if (fromGame.status) return fromGame;
  const fromPhone = await ownUsage();
  // When the phone has no status either, the caller gets the game's result.
  return fromPhone.status ? fromPhone : fromGame;
}
