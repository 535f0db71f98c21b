/** What a profile card reads of a Zoi: the About facts, the traits with their quirks, and the likes. */
import { orElse } from '../../core/async';
import { isRecord } from '../../core/basics/text';
import type { ProfileFacts } from '../../core/brain/chat';
import type { VoiceBrain } from '../../core/brain/voice';
import { link } from '../link';
import { traitsOf } from '../substitutes/people';
import { keep, keptFor } from './kept-answers';

/**
 * A failed request and an empty answer both fall back on the kept facts; a real answer replaces
 * them.
 */
export async function profileFacts(id: string): Promise<ProfileFacts | null> {
  const facts = await orElse(() => link.request('facts', { id: String(id) }), null);
  if (!facts) return keptFor(id).facts ?? null;
  keep(id, { facts });
  return facts;
}

/**
 * Answers at once from what traits() kept, so a list is empty until the traits have been fetched.
 * The items themselves are not checked.
 */
const quirkList =
  <Quirk>(name: 'flavors' | 'habits' | 'growth' | 'growthLines') =>
  (id: string): Quirk[] => {
    const { quirks } = keptFor(id);
    const list = isRecord(quirks) && quirks[name];
    return Array.isArray(list) ? list : [];
  };

export const voice: VoiceBrain = {
  async traits(id) {
    const traits = await traitsOf(id);
    if (!traits) return keptFor(id).traits ?? null;
    // Quirks are passed only if they came: keep() spreads the new answers over the old, and an
    // undefined would wipe the kept ones.
    keep(id, traits.quirks ? { traits, quirks: traits.quirks } : { traits });
    return traits;
  },
  flavorsOf: quirkList('flavors'),
  habitsFor: quirkList('habits'),
  growthOf: quirkList('growth'),
  growthLines: quirkList('growthLines'),
  // Likes are not kept, so they are null while the game is closed.
  likesNow: (id) => orElse(() => link.request('likes', { id: String(id) }), null),
};
