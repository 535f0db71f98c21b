import { askConfirm, type ConfirmOptions } from '../../chrome/dialogs/confirm';
import type { setStatus } from '../../chrome/kit/states';
import { route, type ScreenName, screens } from '../../chrome/screens';
import { sameLoad } from '../../core/async';
import { errorText } from '../../core/basics/text';
import { saveLoaded } from '../../core/lifecycle';
import { log } from '../../core/log';
import { FAILED } from './clear-words';

export type Say = (words: string, look?: Parameters<typeof setStatus>[2]) => void;

const SAVE_PAGES: readonly ScreenName[] = ['backup', 'forget', 'cleardms'];

/** What they list, and say was done, is of the save that was left. */
export function installSavePages(): void {
  saveLoaded.on('show the data pages anew', ({ real }) => {
    const { screen } = route;
    if (real && SAVE_PAGES.includes(screen)) screens.get(screen)?.onShow?.(screen);
  });
}

/** What fails ends the line that said it was under way. */
export async function attempt(say: Say, work: () => unknown): Promise<void> {
  try {
    await work();
  } catch (failure) {
    log.warn('data', 'an action failed', { error: errorText(failure) });
    say(FAILED, 'bad');
  }
}

/**
 * Gives an `askConfirm` whose Yes holds only for the save that is loaded now. A load leaves a dialog open, and in
 * the next save the same ids are other people.
 */
export function askForThisSave(say: Say, changed = 'The game save changed. Open this option again.') {
  const unchanged = sameLoad();
  return (question: ConfirmOptions): void =>
    askConfirm({
      ...question,
      onYes: () => (unchanged() ? attempt(say, () => question.onYes?.()) : say(changed, 'bad')),
    });
}

export type Ask = ReturnType<typeof askForThisSave>;
