/*
 * Reads and writes the profile record of the person on the open card, with the route deciding
 * whose it is at each call, so a late caller must first check that the card is still the same.
 */
import { route } from '../../../../chrome/screens';
import type { ProfileCard, ProfilePatch, ProfileSection } from '../../../../core/brain/memory';
import { door } from '../../../../core/door';
import { profileSaved } from '../../rows/values';

/** The card keeps no copy: every draw reads the memory store. */
export const cardRecord = (): ProfileCard => (route.profileId && door.memory.profile(route.profileId)) || {};

/**
 * The one way in for writes to the record, sections included; with no profile open the patch is
 * dropped.
 */
export function patchRecord(patch: ProfilePatch): void {
  if (!route.profileId) return;
  profileSaved(door.memory.saveProfile(route.profileId, patch));
}

export const sectionsOfCard = (): ProfileSection[] => cardRecord().sections ?? [];

/**
 * Undefined for a preset not yet written and for a draft, which callers show as empty text.
 */
export const sectionOf = (id: string): ProfileSection | undefined =>
  sectionsOfCard().find((section) => section.id === id);

/** Null removes the section. */
export const saveSection = (id: string, part: { t?: string; v?: string } | null): void =>
  patchRecord({ sections: { [id]: part } });
