/*
 * Reads the belief, the key and the people out of a news item, whose fields may be missing or come
 * in more than one form.
 */
import type { Belief, KnownItem } from '../../../../core/brain/news';

export const BELIEFS: readonly Belief[] = ['yes', 'doubts', 'no'];

/** The news module's words. */
const BELIEF_LABEL: Record<Belief, string> = {
  yes: 'Believes it',
  doubts: 'Doubts it',
  no: 'Does not believe it',
};

export const BELIEF_SHORT: Record<Belief, string> = {
  yes: 'Believes',
  doubts: 'Doubts',
  no: "Doesn't believe",
};

export function beliefOf({ believesKey, belief, believes }: KnownItem): Belief {
  // A code that is not in BELIEFS counts as absent, so the next field is tried; when nothing
  // matches, the answer is yes.
  const byCode = (code?: string) => BELIEFS.find((known) => known === code);
  return (
    byCode(believesKey) ?? byCode(belief) ?? BELIEFS.find((code) => BELIEF_LABEL[code] === believes) ?? 'yes'
  );
}

/**
 * Without a key the first part of raw serves: "17 · Moved out" gives "17".
 */
export const knowKey = ({ key, raw = '' }: KnownItem): string => key || (raw.split(' · ')[0] ?? '');

/** The Ruza whom an item concerns: each once, and never the one who knows it. */
export function knowIds(people: KnownItem['people'], named: readonly string[], self: string): string[] {
  const ids = [...(people ?? []), ...named].map((id) => String(id ?? ''));
  return [...new Set(ids)].filter((id) => id && id !== self);
}
