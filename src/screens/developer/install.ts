/*
 * Sets up the developer screen and ties its rows, the Version row and the flavor lines to their
 * handlers. A tap runs its row, and the words that come back go to the status line and to the
 * host. Elements are looked up during the call, so the page must be there first.
 */
import { defineScreen } from '../../chrome/screens';
import { $ } from '../../core/basics/dom';
import { devOn } from '../../core/build';
import { services } from '../../core/services';
import { developerNotes } from '../ports';
import { addFlavorLines, flavorNote } from './flavor';
import { drawDevMode, tapVersion } from './mode';
import { devStatus, drawDevNews, drawDevPrompt, type Rows, sharedRows } from './rows';
import { voiceTester } from './voice-tester';

interface HostTools {
  rows: Rows;
  onShow?(): void;
  /** Hears what a row has said, beside the status line. */
  said?(words: string): void;
}

/** Developer mode and its screen. Only a developer copy installs them. */
export function installDeveloperTools({ rows, onShow, said }: HostTools): void {
  defineScreen({
    name: 'dev',
    onShow() {
      drawDevPrompt();
      drawDevNews();
      onShow?.();
    },
  });
  // The host's rows are spread last, so one with the same id replaces the shared row.
  for (const [id, run] of Object.entries({ ...sharedRows, ...rows })) {
    $(id).addEventListener('click', async () => {
      // The wait lets a row answer at once or later.
      const words = await run();
      if (!words) return;
      devStatus(words);
      said?.(words);
    });
  }
  $('about-build').addEventListener('click', tapVersion);
  drawDevMode(devOn());

  addFlavorLines(voiceTester);
  developerNotes.join({ flavorNote });
  // The function itself is handed over, not its result, so the mode can be asked for again later.
  services.HalcyraVoice?.setDevMode?.(devOn);
}
