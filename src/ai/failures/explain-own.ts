/*
 * Turns a refusal by the player's own AI provider into advice, fatal or passing. `OWN_RULES` runs
 * from narrow to broad: rules that read the body or the address come first, and a bare 401, 403 or
 * 429 reaches `BAD_KEY` or `TOO_MANY` only when none of them fits. Fixed texts are constants,
 * while those that quote the status or the body are built from the failed answer.
 */
import { GOOGLE_API_DOMAIN, HOSTS, VERTEX_LABEL } from '../providers/hosts';
import { addressHas } from '../providers/providers';
import { type FailedAnswer, fatal, passing, type Rule } from './explain-rule';
import { googleError, withGoogleLine } from './google-error';
import { WHY_DECLINED } from './words';

/** A provider's own safety filter, where it answers with a refusal. */
export const DECLINED = /requires moderation|was flagged|content exists risk/i;

const BAD_KEY = fatal(
  'Your AI provider did not accept the key. Check it in Settings > AI text & voice provider.',
);

/**
 * A 402 is enough by itself; 400, 403 and 429 need words about credit or billing too. A 429 that
 * speaks of both a rate limit and billing gets `TOO_MANY`, because that rule is tried before the
 * one for billing.
 */
const NO_CREDIT = fatal(
  "Your AI provider says your account has no credit left, or billing isn't set up. Add credit or a payment method on the provider's website. (A ChatGPT subscription doesn't include API credit.)",
);

const NOT_HERE = fatal(
  'Your AI provider says it is not available for this key in your country or plan. Turn on billing for the key, or use another provider.',
);

/**
 * A 413 leads here whatever its body says, and the words about context length do so under any
 * status, as their rule names none.
 */
const TOO_LONG = fatal(
  'This chat is longer than your AI model can read at once. On your own PC, load the model with a larger context length; anywhere else, pick another model.',
);

/**
 * Passing, unlike the constants above, since the limit lifts with time and the text promises
 * another try.
 */
const TOO_MANY = passing(
  'Your AI provider says there are too many requests right now. A free plan allows only a few a minute; Nimbla tries again, or wait a moment.',
);

const noVertexModel = ({ body }: FailedAnswer) =>
  fatal(
    withGoogleLine(
      'Vertex AI cannot find that model for this key, or the project of the key has no access to it. Some models are only offered in certain regions, or not in express mode. Try another model (for example gemini-3.8-flash), or type a project and location in the address.',
      body,
    ),
  );

/**
 * Also serves a 400 or 403 whose body blames the model. That rule stands before the one for
 * `BAD_KEY`, so a 403 about an unknown model does not send the player off to check the key.
 */
const unknownModel = ({ status }: FailedAnswer) =>
  fatal(
    `Your AI provider does not know this address or model (HTTP ${status}). Models get retired and renamed: open Settings > AI text & voice and pick one from its list.`,
  );

/**
 * An answer marked `gateway` is no word on the model, so it is kept out here and in the plain 404
 * rule as well.
 */
const vertexAnswered = ({ cfg, gateway }: FailedAnswer): boolean => !gateway && addressHas(cfg, HOSTS.vertex);

/**
 * Asked before all other rules, so that a key refused by Google is explained with Google's own
 * line.
 */
function googleRefusedKey({ cfg, body }: FailedAnswer): boolean {
  const meaning = addressHas(cfg, GOOGLE_API_DOMAIN) ? googleError(body)?.meaning : '';
  // Other addresses, and bodies without a readable meaning, give false and go on to the general
  // rules. So does a meaning that contains "quota", because a used-up quota does not make the key
  // wrong.
  return meaning ? !meaning.includes('quota') : false;
}

/**
 * Stands outside `OWN_RULES`, where a bare 401 would end at the general `BAD_KEY` text, which says
 * nothing of the kind of key that Vertex AI takes.
 */
export const VERTEX_KEY_RULE: Rule = {
  status: [401],
  says: /API keys are not supported|CREDENTIALS_MISSING|API_KEY_SERVICE_BLOCKED/i,
  when: ({ cfg }) => addressHas(cfg, VERTEX_LABEL),
  means: fatal(
    'Google did not accept this key for Vertex AI. Use a Vertex AI express-mode key, or a Google Cloud API key whose project has the Vertex AI API enabled and no restriction that blocks it.',
  ),
};

/** What the player's own provider means by a refusal, in the order tried. */
export const OWN_RULES: readonly Rule[] = [
  {
    status: [400, 401, 403],
    when: googleRefusedKey,
    means: ({ body }) => fatal(withGoogleLine('Your AI provider did not accept the key.', body)),
  },
  { status: [400, 403], says: DECLINED, means: fatal(WHY_DECLINED) },
  { status: [413], means: TOO_LONG },
  { says: /context[ _](size|length)|n_ctx|prompt is too long|request too large/i, means: TOO_LONG },
  {
    status: [400],
    says: /API key not valid|API_KEY_INVALID|incorrect api key|invalid api key/i,
    means: BAD_KEY,
  },
  { status: [402], means: NO_CREDIT },
  {
    status: [400, 403, 429],
    says: /insufficient_quota|credit balance is too low|payment required|out of credits|insufficient (credits|balance|funds)|have any credits|used all available credits|specified API usage limits/i,
    means: NO_CREDIT,
  },
  // The ordinary refusals of a free plan talk of quota and billing too, and pass by themselves.
  { status: [429], says: /rate.?limit|RESOURCE_EXHAUSTED/i, means: TOO_MANY },
  { status: [400, 403, 429], says: /exceeded your current quota|billing/i, means: NO_CREDIT },
  {
    status: [400, 403],
    says: /FAILED_PRECONDITION|location is not supported|not available in your country|not supported in your region|unsupported_country|country, region|request not allowed/i,
    means: NOT_HERE,
  },
  {
    says: /no longer available to new users|only available to users who|limiting access to the.{0,12}models/is,
    means: fatal(
      'Your AI provider no longer offers that model to new accounts (Google keeps its older Gemini models only for people who already used them). Open Settings > AI text & voice and pick a newer one from its list, such as a Gemini 3 model.',
    ),
  },
  { status: [404], when: vertexAnswered, means: noVertexModel },
  {
    status: [400],
    says: /not found|does not exist|not have access/i,
    when: vertexAnswered,
    means: noVertexModel,
  },
  { status: [404], when: ({ gateway }) => !gateway, means: unknownModel },
  {
    status: [400, 403],
    says: /model.{0,80}(not found|not exist|not supported|is not available|has been deprecated|decommissioned|is required)|(unknown|invalid|unsupported) model|(not have access to|verified to use the) model/is,
    means: unknownModel,
  },
  { status: [401, 403], means: BAD_KEY },
  { status: [429], means: TOO_MANY },
  {
    status: [500, 502, 503, 504, 520, 521, 522, 523, 524, 525, 526, 529],
    // Built for each answer because the text carries the status: a 503 reads "(HTTP 503)". It is
    // passing, as the trouble lies with the provider and not with the key or the model.
    means: ({ status }) =>
      passing(`Your AI provider is having trouble right now (HTTP ${status}). Try again in a moment.`),
  },
];
