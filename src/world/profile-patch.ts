import type { ProfileCard, ProfilePatch, ProfileSection } from '../core/brain/memory';

function withSection(
  sections: readonly ProfileSection[],
  [id, part]: [string, Partial<ProfileSection> | null],
): ProfileSection[] {
  const before = sections.find((section) => section.id === id);
  const after = { id, t: part?.t?.trim() ?? before?.t ?? '', v: part?.v?.trim() ?? before?.v ?? '' };
  if (!part || (!after.t && !after.v)) return sections.filter((section) => section !== before);
  return before ? sections.map((section) => (section === before ? after : section)) : [...sections, after];
}

function withUnlinked(ids: readonly string[], [id, unlinked]: [string, boolean]): string[] {
  return unlinked ? [...new Set([...ids, id])] : ids.filter((other) => other !== id);
}

/** The Ruza whose names in a card's texts are not to be linked. */
export const unlinkedOf = (card: ProfileCard): string[] =>
  Array.isArray(card.unlinked) ? card.unlinked.map(String) : [];

/** What a person's profile record becomes by a patch. The record given is left as it is. */
export function patchedProfile(
  card: ProfileCard,
  { sections, unlinked, ...texts }: ProfilePatch,
): ProfileCard {
  const patched: ProfileCard = { ...card, ...texts };
  if (sections) patched.sections = Object.entries(sections).reduce(withSection, card.sections ?? []);
  if (unlinked) patched.unlinked = Object.entries(unlinked).reduce(withUnlinked, unlinkedOf(card));
  return patched;
}
