/** The one call that the game can be on, and the history of those that are over. */
import type { CallRecord, CallStart, SpokenLine } from '../../../src/companion/link/protocol/calls';
import type { ChatBrain } from '../../../src/core/brain/chat';
import { fullName } from '../../world/person';
import { now } from '../../world/world';
import { relations } from '../relations';
import { globals, keep, kept, town, zoiOf } from '../surroundings';
import { playedId } from '../talk/chats';
import { clockLabel } from '../words';
import { voices } from './voices';

const CALLS_KEPT = 30;
/** A phone that has asked nothing for this long has gone without hanging up. */
const ABANDONED_MS = 120_000;

export interface Call {
  id: string;
  owner: string;
  /** Absent on a call with the played Zoi. */
  other?: string;
  name: string;
  dir: 'in' | 'out';
  reason?: string;
  lines: SpokenLine[];
  hungBy: 'me' | 'zoi';
  /** Zero until somebody has picked up. */
  pickedUpAt: number;
  heardAt: number;
  /** Since when its phone has been gone; zero while it is there. */
  aloneSince: number;
  day: number;
  time: string;
  /** A call that began in another save leaves no record in this one. */
  load: number | undefined;
}

declare module '../../../src/core/host-env' {
  interface SaveState {
    /** By Zoi id, newest first. */
    hcCalls?: Record<string, CallRecord[]>;
  }
}

let current: Call | null = null;

export const historyOf = (owner: string): CallRecord[] => kept().hcCalls?.[owner] ?? [];

export function setHistory(owner: string, calls: CallRecord[]): void {
  kept().hcCalls = { ...kept().hcCalls, [owner]: calls.slice(0, CALLS_KEPT) };
  keep();
}

export function callNamed(id: string): Call | null {
  const alive = current?.id === id && current.load === globals.wf?.loadSeq?.();
  return alive && current ? Object.assign(current, { heardAt: Date.now(), aloneSince: 0 }) : null;
}

export function phoneLeft(): void {
  if (current) current.aloneSince ||= Date.now();
}

/** It may be told late: a call is over once its phone has gone and asks for nothing more. */
export function endCall(id: string): void {
  const endedAt = current?.aloneSince || Date.now();
  const call = callNamed(id);
  if (current?.id === id) current = null;
  if (!call?.pickedUpAt) return;
  const { owner, other, name, day, time, lines, hungBy } = call;
  const record = {
    id,
    day,
    time,
    secs: (endedAt - call.pickedUpAt) / 1000,
    lines,
    ...(other && { other, name }),
  };
  setHistory(owner, [record, ...historyOf(owner)]);
  globals.HalcyraPhone?.callEnded?.(owner, { ...record, hungBy });
}

/** What a voice is chosen by. */
export const voiceTraits = (id: string) => ({
  gender: { Female: 'f', Male: 'm' }[String(zoiOf(id)?.gender)],
  teen: relations.isYoung(id),
});

/** Without `other` the call is with the played Zoi. */
export async function callStart(
  other: string | undefined,
  dir: Call['dir'],
  reason?: string,
): Promise<CallStart> {
  const owner = playedId();
  const zoi = zoiOf(other ?? owner);
  const checked = other && dir === 'out' ? await globals.HalcyraPhone?.callCheck?.(other) : undefined;
  if (checked && 'error' in checked) return { ok: false, error: checked.error };
  if (!zoi) return { ok: false, error: 'That number is no longer in service.' };
  if (current) endCall(current.id);
  const moment = now(town());
  const call = { id: globals.HalcyraChatKit?.newId() ?? 'call', other, name: fullName(zoi), dir };
  const times = {
    heardAt: Date.now(),
    aloneSince: 0,
    pickedUpAt: dir === 'in' ? Date.now() : 0,
    day: moment.day,
    time: clockLabel(moment),
  };
  current = { ...call, ...times, owner, reason, lines: [], hungBy: 'me', load: globals.wf?.loadSeq?.() };
  return { ok: true, ...call, voice: voices().picks[zoi.id]?.pick ?? '', ...voiceTraits(String(zoi.id)) };
}

export const calls = {
  callStart,
  callBusy: () => current !== null && Date.now() - current.heardAt < ABANDONED_MS,
} satisfies Partial<ChatBrain>;
