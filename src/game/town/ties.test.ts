/*
 * Checks how flags, tier and romance become a kind of tie, then follows the table in a running
 * host through a soured friendship, a refused read and a change of owner.
 */
import { expect, it } from 'vitest';
import { CAST, FELIX, JUN, pass, SORA, startHost, until } from '../../../tests/support/node';
import type { Tier } from '../../core/brain/voice';
import { type Flags, flagsIn, kindOf } from './tie-kinds';

// A partner at romance -52 has cooled and takes the kind of the tier, "friend"; at "acquaintance"
// nothing is left but "stranger". A sour tier makes rivals of partners and best friends, but
// leaves family as it is.
it.each<[Flags, Tier | '', number, string]>([
  [{ partner: true, family: true }, 'romance', 80, 'partner'],
  [{ partner: true }, 'friend', -52, 'friend'],
  [{ partner: true }, 'family', 0, 'family'],
  [{ partner: true }, 'acquaintance', 0, 'stranger'],
  [{ partner: true }, 'sour', 40, 'rival'],
  [{ best: true }, 'sour', 0, 'rival'],
  [{ family: true }, 'sour', 0, 'family'],
  [{}, 'close', 0, 'friend'],
  [{}, '', 0, 'stranger'],
])('flags %o at tier "%s" and romance %i are a tie of kind %s', (flags, tier, romance, kind) => {
  expect(kindOf(flags, tier, romance)).toBe(kind);
});

it('reads the flags under either form of key and of step name', () => {
  const map = {
    '(Value=7)': { relationshipInfoList: [{ iD: 'Friendship7' }, { Id: 'ROMANCE6' }] },
    8: { bIsFamilyRelationship: true },
    'Value=9': { bIsFamilyRelationship: true },
  };
  // "Value=9" lacks the brackets, so no id comes out of it and the row is skipped. Step names are
  // compared in lower case.
  expect(flagsIn(map)).toEqual({ 7: { family: false, best: true, partner: true }, 8: { family: true } });
});

it("blanks a label that no longer holds, keeps the table through a refusal, and never shows another Zoi's", async () => {
  const host = await startHost({
    before: ({ sandbox }) => sandbox.setBond(CAST.played, CAST.bestFriend, 'Friendship', -40),
  });
  const { proTies, proTiesRead } = await import('./ties');
  const { refreshContacts } = await import('./contacts');
  const { contactById, session } = await import('../../core/session');
  const kinds = () => [JUN, SORA, FELIX].map((id) => proTies()?.[id]?.kind);
  await until(proTies);
  await pass(1000);
  expect(kinds()).toEqual(['partner', 'rival', 'friend']);

  // `proTiesRead` returns without asking until a minute has passed since the last read, so the
  // refusal could not be met sooner.
  await pass(60_000);
  host.sandbox.refuse('relationships.list', 'answer', { times: 'always' });
  void refreshContacts();
  proTiesRead();
  await pass(5000);
  expect(kinds()).toEqual(['partner', 'rival', 'friend']);
  // The kept table still blanks the label, while `game_label` holds on to what the game said.
  expect(contactById(SORA)).toMatchObject({ relationship_label: '', game_label: 'Best Friend' });

  // The table is bound to its owner, so it is hidden at once, before any new read.
  session.ownerId = JUN;
  expect(proTies()).toBeNull();
});
