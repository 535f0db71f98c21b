import { log } from '../../core/log';
import type { ChatOptions } from '../chat-options';
import { DECLINED } from '../failures/explain-own';
import { isCloud } from '../providers/providers';
import type { HttpAnswer } from './http';
import type { Plan } from './plan';
import { learned } from './thinking';

/** Gives the options to change for the next ask, or null when the answer is about something else. */
type Remedy = (plan: Plan, answer: HttpAnswer) => ChatOptions | null;

const ROLES_REFUSED =
  /roles must alternate|should alternate|successive user or assistant|system message must be at the beginning|only [a-z, ]{1,40} roles are supported|invalid message role|unexpected role|expected last role|last message role must be|no user query/i;
const SYSTEM_REFUSED = /developer instruction is not enabled|system role not supported/i;
const EFFORT_REFUSED = /reasoning|thinking|effort|budget|unsupported|unknown|invalid/i;
const SPEAKS_OF_KEY = /api[ _-]?key/i;

const isBadRequest = (status: number): boolean => status === 400 || status === 422;

const isOwnOpenAiStyle = ({ cfg, kind }: Plan): boolean => kind === 'openai' && !isCloud(cfg);

const renameTheCap: Remedy = (plan, { status, body }) => {
  const { tag, label, model } = plan;
  const namesBothCaps = status === 400 && /max_completion_tokens/i.test(body) && /max_tokens/i.test(body);
  if (!namesBothCaps || !isOwnOpenAiStyle(plan) || learned.mctModels.has(model)) return null;
  learned.mctModels.add(model);
  log.info(
    tag,
    `${label}: ${model} wants max_completion_tokens instead of max_tokens; asking again that way`,
  );
  return {};
};

const alternateTheTurns: Remedy = (plan, { status, body }) => {
  const { cfg, tag, label, model, alternating } = plan;
  const systemRefused = SYSTEM_REFUSED.test(body);
  const rolesRefused = (isBadRequest(status) || status >= 500) && (systemRefused || ROLES_REFUSED.test(body));
  if (!rolesRefused || isCloud(cfg) || alternating === 'inside') return null;
  const place = systemRefused || alternating ? 'inside' : 'before';
  learned.alternatingModels.set(model, place);
  const form = place === 'inside' ? 'no system text' : 'one system message and turns that alternate';
  log.info(tag, `${label}: ${model} wants ${form}; asking again that way`);
  return {};
};

/** OpenAI streams its newest models only to accounts whose owner has shown an ID. */
const askForItWhole: Remedy = ({ opts, tag, label, model }, { body }) => {
  if (!opts.stream || !/verified to stream/i.test(body)) return null;
  log.info(tag, `${label}: this account may not stream ${model}; asking for the whole answer`);
  return { stream: false };
};

const refusesEffort = ({ status, body }: HttpAnswer): boolean =>
  isBadRequest(status) && EFFORT_REFUSED.test(body) && !SPEAKS_OF_KEY.test(body) && !DECLINED.test(body);

const nextThinkingSetting: Remedy = ({ tag, label, model, thinking }, answer) => {
  if (!thinking?.effort || !refusesEffort(answer)) return null;
  const setting = JSON.stringify(thinking.effort);
  log.info(tag, `${label}: ${model} did not take the thinking setting ${setting}; trying the next one`);
  return { effortStep: thinking.step + 1 };
};

/**
 * A provider that refuses the form of a request is asked again in the form it hints at. The thinking
 * setting comes last, because its words ("invalid") also stand in the other refusals.
 */
export const otherForm: Remedy = (plan, answer) =>
  renameTheCap(plan, answer) ??
  alternateTheTurns(plan, answer) ??
  askForItWhole(plan, answer) ??
  nextThinkingSetting(plan, answer);
