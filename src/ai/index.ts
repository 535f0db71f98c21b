/*
 * Gathers the AI client's functions and constants into two objects and offers them to the rest of
 * the program as named services. Importing the module publishes neither: each becomes available
 * when its publish function is called. The service types are taken from the objects themselves, so
 * a change to a member changes what callers may use.
 */
import type { WireKind } from '../core/records/settings-record';
import { publish } from '../core/services';
import { explain } from './failures/explain';
import { googleError } from './failures/google-error';
import { failWhy, limit, onLimit } from './failures/limits';
import { resetWords } from './failures/waits';
import { RETRY_MS } from './pace/retry-plan';
import { BURST_MAX_MS, BURST_MS, run } from './pace/walk';
import {
  attributionHeaders,
  CLIENT_HEADER,
  clientHeaders,
  clientSet,
  clientValue,
  isNimblaHost,
} from './providers/headers';
import {
  apiUrl,
  cloudModel,
  host,
  isLocalHost,
  isVertex,
  kindForUrl,
  kindOf,
  serviceFor,
} from './providers/providers';
import { GROUPS, KINDS, SERVICES } from './providers/services';
import { requestUrl, toRequest } from './providers/wire';
import { aiStats, chat, rateTest } from './queue';
import { parseReply } from './reply/parse';
import { refusalIn, usageSuffix } from './request/answer-signs';
import { answerObjects, fromResponse, readBody } from './request/answers';
import { CTX_CAPS, ctxCap, estimateTokens, fitToBudget, setMemoryTrimmer } from './request/budget';
import { testModel } from './setup/connection-test';
import { listModels, modelsRequest, modelsUrl, parseModels } from './setup/models';

/** The AI client as the brain and other code outside sees it. The order of its members is part of that. */
const net = {
  rateTest,
  apiUrl,
  host,
  chat,
  readBody,
  // Callers pass the raw body; it is split into answer objects here because `usageSuffix` works on
  // those.
  usageText: (body: string) => usageSuffix(answerObjects(body)),
  KINDS,
  isVertex,
  googleError,
  // The kind is accepted but ignored, since the refusal is read from the body alone. Dropping the
  // parameter would shift the body to the wrong position for callers.
  blockedWhy: (_kind: WireKind, body: string) => refusalIn(answerObjects(body)),
  explain,
  attributionHeaders,
  CLIENT_HEADER,
  isNimblaHost,
  clientValue,
  clientHeaders,
  clientSet,
  SERVICES,
  GROUPS,
  serviceFor,
  isLocalHost,
  kindOf,
  kindForUrl,
  requestUrl,
  toRequest,
  fromResponse,
  modelsRequest,
  estimateTokens,
  fit: fitToBudget,
  ctxCap,
  CTX_CAPS,
  resetWords,
  setMemoryTrimmer,
  modelsUrl,
  parseModels,
  listModels,
  testModel,
  cloudModel,
  failWhy,
  limit,
  onLimit,
  aiStats,
};

const pace = { run, parseReply, RETRY_MS, BURST_MS, BURST_MAX_MS };

/**
 * Merges both names into the shared `Services` interface.
 */
declare module '../core/services' {
  interface Services {
    HalcyraNet: typeof net;
    HalcyraPace: typeof pace;
  }
}

export const publishNet = (): void => publish('HalcyraNet', net);
export const publishPace = (): void => publish('HalcyraPace', pace);
