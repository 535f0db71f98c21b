/** Looks in a row, a second apart, in which the game was asked and answered nothing. */
const OUTAGE_LOOKS = 5;

const watch = { asked: false, quietLooks: 0, failed: new Set<string>() };

/** The game refuses everything or says nothing. Counted in looks: a clock that jumps is no outage. */
export const inOutage = (): boolean => watch.quietLooks >= OUTAGE_LOOKS;

export function noteAsked(): void {
  watch.asked = true;
}

export function noteAnswered(): void {
  watch.asked = false;
  watch.quietLooks = 0;
  watch.failed.clear();
}

export function lookForOutage(): void {
  if (watch.asked) watch.quietLooks++;
}

/** False for a command that has failed in this outage before: the polls alone would fill both log files. */
export function failureIsNews(command: string): boolean {
  if (!inOutage()) return true;
  const known = watch.failed.has(command);
  watch.failed.add(command);
  return !known;
}
