import { saveGame, saveState } from '../core/host-env';

declare module '../core/host-env' {
  interface SaveState {
    /** By `noRomanceKey`: the pairs for whom the player has switched romance off. The brain reads it too. */
    hcNoRomance?: Record<string, 1>;
  }
}

/** The smaller number first, unlike the pair key of a chat, which sorts as text. */
const noRomanceKey = (a: string, b: string): string => (Number(a) <= Number(b) ? `${a}_${b}` : `${b}_${a}`);

export const noRomanceOn = (a: string, b: string): boolean =>
  Boolean(saveState().hcNoRomance?.[noRomanceKey(a, b)]);

export function setNoRomance(a: string, b: string, on: boolean): void {
  const state = saveState();
  state.hcNoRomance ??= {};
  if (on) state.hcNoRomance[noRomanceKey(a, b)] = 1;
  else delete state.hcNoRomance[noRomanceKey(a, b)];
  saveGame();
}
