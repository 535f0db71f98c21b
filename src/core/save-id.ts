import { host, saveGame, saveRead } from './host-env';

const SAVE_ID_TAILS = 36 ** 3;

/**
 * What tells one save from another. Whoever needs it first makes it, and it never changes. Empty until the game
 * has handed the save over: an id made before that would be thrown away with the stand-in record.
 */
export function saveId(): string {
  const state = host.wf?.state;
  if (!state) return '';
  if (state.hcSaveId) return String(state.hcSaveId);
  if (!saveRead()) return '';
  state.hcSaveId = `S${Date.now().toString(36)}${Math.floor(Math.random() * SAVE_ID_TAILS).toString(36)}`;
  saveGame();
  return state.hcSaveId;
}
