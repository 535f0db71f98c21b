import { findList, isRefusal, unwrap } from '../../../core/answer';
import { asText } from '../../../core/basics/text';
import { cli } from '../../../core/command';
import { OWN_MOD } from '../lua/store';

const ID_CHARACTERS = `[^/\\\\\\s"',:]*`;
const OWN_MOUNT = new RegExp(`${ID_CHARACTERS}${OWN_MOD}${ID_CHARACTERS}`);

function modEntries(answer: unknown): unknown[] | null {
  if (isRefusal(answer)) return null;
  const entries = findList(answer, 'mods', 'list', 'uimods', 'matches');
  return entries?.length ? entries : null;
}

/** The UI mods that the game has mounted; null when it does not list them. */
export async function mountedMods(): Promise<unknown[] | null> {
  try {
    const raw = await cli('uimod.list');
    return isRefusal(raw) ? null : modEntries(unwrap(raw));
  } catch {
    return null;
  }
}

/** The id under which the game mounted this mod, or "". No other mod's id can come out of it. */
export const ownModId = (mods: unknown[]): string => mods.map(asText).join(' ').match(OWN_MOUNT)?.[0] ?? '';
