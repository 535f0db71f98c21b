/** A place in the line for the maker's service. 0 is a place without a number. */
export function placeWords(position: number): string {
  if (position < 2) return position === 1 ? 'You are next' : 'Waiting for a free spot';
  return position === 2 ? '1 person is ahead of you' : `${position - 1} people are ahead of you`;
}

export const inSeconds = (ms: number): string => (ms / 1000).toFixed(1);

export const savedPresetWords = (name: string, asNew: boolean): string =>
  asNew ? `Saved as a new preset, "${name}", and in use.` : `Saved "${name}" and in use.`;
