/** The sign-in by a code: the service gives one, the player approves it in a browser, a poll brings the key. */
import { back } from '../../../chrome/nav';
import { route } from '../../../chrome/screens';
import { sleep } from '../../../core/async';
import { msSince } from '../../../core/basics/numbers';
import { log } from '../../../core/log';
import { createPoller, type Reply } from '../api';
import { accountHost, keyKeeper, patLinked } from '../host';
import { linkPlain, linkWord } from '../rules/answers';
import {
  isAway,
  type LinkReason,
  type LinkSession,
  type LinkState,
  linkEvery,
  linkRetryMs,
  linkTag,
  type Polled,
  polled,
  pollPath,
  sessionOf,
} from '../rules/sign-in';
import { keyVerdict } from '../rules/verdict';
import { keyState } from './key';
import { drawLinkRows } from './redraw';

const LINK_BACKOFF_MS = 10_000;
const REJOIN_WAIT = { stepMs: 500, mostMs: 30_000 };
const NOT_SAVED = 'Linked, but your game could not be reached to save the key. Open the game and try again.';

const NO_SESSION = {
  session: null as LinkSession | null,
  /** Approved, and the service is making the key. */
  working: false,
  /** Polls in a row without a proper answer. */
  hiccups: 0,
  /** When the service last found the polls too fast. */
  tooFastAt: 0,
};

const state = {
  ...NO_SESSION,
  linkState: 'idle' as LinkState,
  /** The service's own words. */
  linkMsg: '',
};

const poller = createPoller();

export const signIn: Readonly<typeof state> = state;

export const signingIn = (): boolean => state.linkState === 'starting' || state.linkState === 'waiting';

const visible = (): boolean => document.visibilityState !== 'hidden';

const forLog = ({ status, body, json, how }: Reply) => ({ status, word: linkWord(body), json, how });

/** Ends whatever is under way, and forgets its token. */
function linkFinish(linkState: LinkState, linkMsg = ''): void {
  poller.stop();
  Object.assign(state, NO_SESSION, { linkState, linkMsg });
  drawLinkRows();
}

export const linkLeft = (): void => linkFinish('idle');

/** Another key is saved, or none. Whoever is signing in has what they came for, or starts again. */
export const linkOvertaken = (): void => linkFinish(signingIn() && patLinked() ? 'ready' : 'idle');

const mustWaitMs = (): number => Math.max(0, LINK_BACKOFF_MS - msSince(state.tooFastAt), keyKeeper.hbHold());

/** A hidden page does not poll; `linkWake` takes it up again. */
function linkLater(ms: number): void {
  poller.cancelTimer();
  if (visible()) poller.later(Math.max(ms, mustWaitMs()), () => visible() && linkPoll());
}

const pollAgain = ({ began }: LinkSession): void => linkLater(linkEvery(Date.now() - began));

const retryLater = (): void => linkLater(linkRetryMs(state.hiccups, Math.random()));

function ranOut(): void {
  log.info('link', 'code ran out');
  linkFinish('expired');
}

function noMember({ body }: Reply): void {
  log.info('link', 'signed in, no active pledge');
  linkFinish('nomember', linkPlain(body.message));
}

async function keep({ body }: Reply): Promise<void> {
  const current = poller.running();
  // The key comes only once: another poll meanwhile would be told that the code is used.
  state.session = null;
  try {
    await accountHost.storeKey(String(body.key), String(body.tier ?? ''));
    if (current()) linkFinish('ready');
  } catch {
    if (current()) linkFinish('offline', NOT_SAVED);
  }
}

const AFTER_POLL: Record<Polled, (reply: Reply, session: LinkSession) => unknown> = {
  hiccup({ status, json, how }) {
    log.info('link', 'poll had a hiccup, trying again', { status, json, how, n: state.hiccups });
    retryLater();
  },
  'too fast'() {
    log.warn('link', 'polling too fast, backing off');
    state.tooFastAt = Date.now();
    linkLater(LINK_BACKOFF_MS);
  },
  expired: ranOut,
  pending: (_, session) => pollAgain(session),
  working(_, session) {
    state.working = true;
    pollAgain(session);
  },
  ready: keep,
  waitlisted(reply, { token }) {
    if (!keyKeeper.enterLine(token, reply.body)) return noMember(reply);
    linkLeft();
    if (route.screen === 'link') back();
  },
  'no-membership': noMember,
  delivered() {
    log.info('link', 'key was already taken');
    linkFinish('delivered');
  },
  senseless(reply) {
    log.warn('link', 'poll failed', forLog(reply));
    linkFinish('offline', linkPlain(reply.body.message));
  },
};

async function linkPoll(): Promise<void> {
  const { session } = state;
  if (!session) return;
  if (Date.now() > session.until) return ranOut();
  drawLinkRows();
  const reply = await poller.ask(pollPath(session.token));
  if (!reply) return;
  const meaning = polled(reply);
  state.hiccups = meaning === 'hiccup' ? state.hiccups + 1 : 0;
  AFTER_POLL[meaning](reply, session);
  drawLinkRows();
}

async function linkGo(reason: LinkReason): Promise<void> {
  const tag = linkTag(patLinked() ? 'manual' : 'fresh', reason, accountHost.platform());
  const reply = await poller.ask(`/link/start?${tag}`, 'POST');
  if (!reply) return;
  const session = sessionOf(reply, Date.now());
  if (session) {
    Object.assign(state, { session, linkState: 'waiting' });
    log.info('link', 'session started');
    drawLinkRows();
    keyKeeper.hbKick();
    pollAgain(session);
  } else if (reply.status === 429) {
    log.warn('link', 'too many starts');
    linkFinish('limited');
  } else {
    log.warn('link', 'could not start', forLog(reply));
    linkFinish('offline');
  }
}

function linkReason(forced: boolean): LinkReason {
  if (forced) return 'user_pressed';
  if (!patLinked()) return 'no_key';
  return keyKeeper.rejoin().rlDone ? 'rejoin_failed' : 'key_rejected';
}

/** A new link ends the saved key, so one that may still work is tested first. */
async function linkBegin(forced: boolean): Promise<void> {
  const current = poller.running();
  const test = !forced && patLinked() && !keyState.keyDead && keyKeeper.testKey();
  if (!test) return linkGo(linkReason(forced));
  const answer = await test;
  if (!current()) return;
  const verdict = keyVerdict(answer);
  if (verdict === 'dead') return linkGo('key_rejected');
  if (verdict === 'works') log.info('link', 'asked to link while the saved key works; nothing started');
  else log.info('link', 'could not check the saved key; no link started', { status: answer.status });
  linkFinish(verdict === 'works' ? 'have' : 'nocheck');
}

/** `forced`: the player has chosen to replace a key that works. */
export async function linkStart(forced: boolean): Promise<void> {
  linkFinish('starting');
  const current = poller.running();
  const rejoining = () => keyKeeper.rejoin().rlBusy;
  if (!rejoining()) return linkBegin(forced);
  for (let ms = 0; rejoining() && ms < REJOIN_WAIT.mostMs; ms += REJOIN_WAIT.stepMs) {
    await sleep(REJOIN_WAIT.stepMs);
    if (!current()) return;
  }
  return linkBegin(forced);
}

const betweenPolls = (): boolean => state.session !== null && !poller.asking();

/** The player has come back, perhaps from approving the code. */
export function linkWake(): void {
  if (!betweenPolls() || !visible()) return;
  if (!isAway(state.hiccups)) linkLater(0);
  else if (!poller.planned()) retryLater();
}

/** The heartbeat has found the service up. */
export function linkResume(): void {
  if (!betweenPolls()) return;
  state.hiccups = 0;
  drawLinkRows();
  linkLater(0);
}
