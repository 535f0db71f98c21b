import type { TieKind } from '../town/tie-kinds';

/** Stands in a reason's text for the played Zoi's name. */
const MINE = '{mine}';

/** Why a Zoi texts or rings of their own accord. */
export interface Reason {
  id: string;
  text: string;
  /** How likely it is for each kind of tie that may have it. */
  weights: Partial<Record<TieKind, number>>;
  romance?: true;
  asksOut?: true;
}

export const PRO_REASONS: readonly Reason[] = [
  {
    id: 'hi',
    text: 'You feel like saying hi to {mine}.',
    weights: { partner: 1, best: 4, family: 2, friend: 3, acquaintance: 1, business: 1 },
  },
  {
    id: 'checkin',
    text: 'You are thinking of {mine} and wonder how they are doing.',
    weights: { partner: 3, best: 1, family: 4 },
  },
  {
    id: 'miss',
    text: 'You miss {mine} a little and feel like reaching out.',
    weights: { partner: 4, best: 1 },
  },
  {
    id: 'plans',
    text: 'You feel like doing something with {mine} soon: ask if they are up for it, and when.',
    weights: { partner: 2, best: 2, friend: 2 },
    asksOut: true,
  },
  {
    id: 'whatsup',
    text: 'You wonder what {mine} is up to and ask.',
    weights: { partner: 2, best: 2, friend: 1, acquaintance: 1, business: 1 },
  },
  {
    id: 'date',
    text: 'You want a date with {mine}: ask them out, and when.',
    weights: { partner: 3 },
    romance: true,
    asksOut: true,
  },
  {
    id: 'love',
    text: 'You love {mine} and want them to hear it, your way.',
    weights: { partner: 3 },
    romance: true,
  },
  {
    id: 'needle',
    text: 'You feel like needling {mine} with one petty, light dig, nothing cruel.',
    weights: { rival: 3 },
  },
  {
    id: 'gloat',
    text: 'Something went well for you, and you want {mine} to know, a little smugly.',
    weights: { rival: 2 },
  },
];

/** The name goes in as it is: a "$" in it means nothing. */
export const withName = (text: string, name: string): string => text.replace(MINE, () => name);
