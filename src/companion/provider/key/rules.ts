export interface Copy {
  /** The vault holds a key. */
  held: boolean;
  /** The fingerprint of the key that the page put there; empty for one that came some other way. */
  tag: string;
}

/** A field is absent when the game has not said. */
interface GameKey {
  /** The game is still putting its saved keys back, so a missing key says nothing yet. */
  pending?: boolean;
  keySet?: boolean;
  keyTag?: string;
}

const isOurs = ({ held, tag }: Copy): boolean => held && tag !== '';

export function nextStep(copy: Copy, game: GameKey, force: boolean): 'keep' | 'clear' | 'fetch' {
  if (game.pending) return 'keep';
  if (game.keySet === false) return isOurs(copy) ? 'clear' : 'keep';
  const same = copy.held && (!game.keyTag || game.keyTag === copy.tag);
  return same && !force ? 'keep' : 'fetch';
}

/** Whether the game's fingerprint, empty for no key, is a reason to ask it. */
export const tagIsNews = (copy: Copy, tag: string): boolean =>
  tag ? !copy.held || copy.tag !== tag : isOurs(copy);
