/** A mix of Kokoro voices as the voice server takes it: "af_bella(5)+af_sky(2)". The first decides the language. */

const MEMBER = /^([a-z]{2}_[a-z0-9_]+)(?:\((\d{1,2}(?:\.\d)?)\))?$/;

export interface Member {
  id: string;
  w: number;
}

export const isMix = (voice: string): boolean => voice.includes('+');

export const readMix = (voice: string): Member[] =>
  voice.split('+').flatMap((piece) => {
    const [, id, weight = 1] = MEMBER.exec(piece.trim()) ?? [];
    return id ? { id, w: Number(weight) } : [];
  });

export const writeMix = (mix: readonly Member[]): string =>
  mix.map(({ id, w }) => (mix.length > 1 ? `${id}(${w})` : id)).join('+');

export function shareOf({ w }: Member, mix: readonly Member[]): string {
  const sum = mix.reduce((total, member) => total + member.w, 0);
  return `${Math.round((w / (sum || 1)) * 100)}%`;
}
