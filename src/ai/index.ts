import { publish } from '../core/services';
import type { WireKind } from '../core/settings-record';
import { refusalIn, usageSuffix } from './answer-signs';
import { answerObjects, fromResponse, readBody } from './answers';
import { CTX_CAPS, ctxCap, estimateTokens, fitToBudget, setMemoryTrimmer } from './budget';
import { testModel } from './connection-test';
import { explain } from './explain';
import { aiStats, chat, rateTest } from './gated';
import { googleError } from './google-error';
import {
  attributionHeaders,
  CLIENT_HEADER,
  clientHeaders,
  clientSet,
  clientValue,
  isNimblaHost,
} from './headers';
import { failWhy, limit, onLimit } from './limits';
import { listModels, modelsRequest, modelsUrl, parseModels } from './models';
import { BURST_MAX_MS, BURST_MS, run } from './pace';
import { apiUrl, cloudModel, host, isLocalHost, isVertex, kindForUrl, kindOf, serviceFor } from './providers';
import { parseReply } from './reply';
import { RETRY_MS } from './retry-plan';
import { GROUPS, KINDS, SERVICES } from './services';
import { resetWords } from './waits';
import { requestUrl, toRequest } from './wire';

/** The AI client as the brain and other code outside sees it. The order of its members is part of that. */
const net = {
  rateTest,
  apiUrl,
  host,
  chat,
  readBody,
  usageText: (body: string) => usageSuffix(answerObjects(body)),
  KINDS,
  isVertex,
  googleError,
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

declare module '../core/services' {
  interface Services {
    HalcyraNet: typeof net;
    HalcyraPace: typeof pace;
  }
}

export const publishNet = (): void => publish('HalcyraNet', net);
export const publishPace = (): void => publish('HalcyraPace', pace);
