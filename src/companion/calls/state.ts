import { render } from '../../chrome/screens';
import { fresh } from '../../core/async';
import { firstNameIn, knownOwnerName, session } from '../../core/session';
import { drawYoung } from '../banners/young';
import type { SpokenLine } from '../link/protocol/calls';

export type Phase = 'idle' | 'connecting' | 'live';

/** What a live call is doing. While it is "starting" the microphone is not hearing yet. */
export type Act = 'ready' | 'starting' | 'listening' | 'thinking' | 'speaking';

export interface Peer {
  id: string;
  name: string;
}

const noCall = () => ({
  phase: 'idle' as Phase,
  act: 'ready' as Act,
  /** The game's id of the call. */
  id: '',
  /** Null on a call with the played Zoi. */
  peer: null as Peer | null,
  /** Who was played when it began: a call goes on through a swap. */
  owner: null as Peer | null,
  lines: [] as SpokenLine[],
  ringing: false,
  startedAt: 0,
  /** The Zoi who rang has yet to begin speaking. */
  openingDue: false,
});

/** The one call. Every change of it ends in `render()`. */
export const call = {
  ...noCall(),
  note: '',
  /** Whom "Start a new call" rings. */
  lastPeer: null as Peer | null,
  /** The last call reached its limit, or the Zoi hung up. */
  endedItself: false,
  /** Raised by every start and every end. */
  attempt: 0,
  /** Raised by every press that begins a recording. */
  presses: 0,
};

export const inCall = (): boolean => call.phase !== 'idle';

/** For whatever waits: true while no call has ended or begun since. */
export const sameCall = (): (() => boolean) => fresh(() => [call.attempt]);

/** The same, and the player has not cut in. */
export const sameTurn = (): (() => boolean) => fresh(() => [call.attempt, call.presses]);

export const lastedMs = (): number => call.startedAt && Math.max(0, Date.now() - call.startedAt);

export const playedZoi = (): Peer => ({ id: session.ownerId ?? '', name: knownOwnerName() || 'Your Zoi' });

export const peerName = (): string => firstNameIn((call.peer ?? call.owner ?? playedZoi()).name) || 'Them';

export function change(fields: Partial<typeof call>): void {
  Object.assign(call, fields);
  render();
}

export function toIdle(fields: Partial<typeof call>): void {
  change({ ...noCall(), attempt: call.attempt + 1, ...fields });
  drawYoung();
}

export const toReady = (note = call.note): void => change({ act: 'ready', note });

export const addLine = (r: SpokenLine['r'], t: string, act = call.act): void =>
  change({ act, lines: [...call.lines, { r, t }] });

/** The player's line got no answer, so it was never said. */
export const takeBackLine = (note: string): void =>
  change({ act: 'ready', note, lines: call.lines.slice(0, -1) });
