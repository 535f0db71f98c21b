/** What travels on the phone's socket: one JSON object in each text frame. */
import { jsonOf } from '../../../ai/json';
import { isRecord } from '../../../core/basics/text';

export type Hello = { t: 'hello'; role: 'phone' } & ({ token: string } | { secret: string } | { pair: true });

export type PhoneFrame =
  Hello | { t: 'req'; id: string; op: string; args: unknown } | { t: 'ping'; id: string } | { t: 'unpair' };

export type RelayFrame =
  | { t: 'presence'; game: boolean }
  | { t: 'code'; code: string; ttl?: number }
  | { t: 'paired'; secret: string }
  | { t: 'ready' }
  | { t: 'error'; error: string }
  | { t: 'pong'; id: string }
  | { t: 'push'; msg: unknown }
  | { t: 'res'; id: string; result?: unknown; error?: string };

/** A frame as it came: no field is to be trusted. */
export type Received = Record<string, unknown>;

/** Null for anything that is no JSON object. */
export function readFrame(text: unknown): Received | null {
  const frame = jsonOf(String(text));
  return isRecord(frame) ? frame : null;
}
