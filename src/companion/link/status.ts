/** What the link knows of itself, and the rules that read and change it. They know no socket. */

export interface LinkState {
  /** "token" is a development relay's: no pairing, no secret. */
  mode: 'pair' | 'token';
  /** Until the saved secret has been read, the phone is neither pairing nor paired. */
  reading: boolean;
  secret: string;
  relay: boolean;
  game: boolean;
  code: { text: string; endsAt: number } | null;
  /** The relay's last refusal. */
  problem: string;
}

export interface LinkStatus {
  /** A socket to the relay is open. */
  relay: boolean;
  /** The game's end is on the link. */
  game: boolean;
  /** True only in the report that follows a successful resume check. */
  resumed: boolean;
  pairing: boolean;
  code: string;
  /** What is left of the code's life. */
  codeMs: number;
  /** A sentence when the secret could not be stored, else the relay's word. */
  error: string;
  paired: boolean;
  /** New with every pairing, so that work made on an earlier link can be told apart. */
  linkId: string;
}

export function statusOf(state: LinkState, linkId: string, notSaved: string): LinkStatus {
  const { mode, reading, secret, relay, game, code, problem } = state;
  const pairing = mode === 'pair' && !secret && !reading;
  return {
    relay,
    game,
    resumed: false,
    pairing,
    code: (pairing && code?.text) || '',
    codeMs: code ? Math.max(0, code.endsAt - Date.now()) : 0,
    error: notSaved || problem,
    paired: mode === 'pair' && secret !== '',
    linkId,
  };
}

export interface Refusal {
  problem: string;
  next?: 'pair afresh' | 'new code' | 'wait longer';
}

/** What an error word of the relay leads to. */
export function refusalOf(word: string, holdsSecret: boolean): Refusal {
  if (word === 'code_expired' || word === 'bad_code') return { problem: '', next: 'new code' };
  if (word === 'rate_limited') return { problem: word, next: 'wait longer' };
  if (word !== 'unpaired' && word !== 'refused') return { problem: word };
  if (!holdsSecret) return { problem: 'refused' };
  return { problem: word === 'unpaired' ? word : '', next: 'pair afresh' };
}
