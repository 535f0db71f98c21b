/*
 * Starts the watch on the game's keyboard messages and the listeners on text boxes, then publishes
 * four functions as services, with refocus going by the name HalcyraKeepBox.
 */
import { publish } from '../../core/services';
import { chatDrawn, focusField, refocus } from './focus';
import { watchKeyboard } from './link';
import { boxGuard, releaseField } from './release';
import { listenToBoxes } from './rules';
import { takeBox } from './take';

export { boxGuard, chatDrawn, focusField, refocus, releaseField, takeBox };

declare module '../../core/services' {
  interface Services {
    HalcyraFocusField: typeof focusField;
    HalcyraTakeBox: typeof takeBox;
    HalcyraKeepBox: typeof refocus;
    HalcyraChatDrawn: typeof chatDrawn;
  }
}

/** Keeps the game's keyboard with whichever text box the player is typing in. */
export function installKeyboard(): void {
  // Goes first: it wraps the engine's call, so that what the game is told afterwards is overheard.
  watchKeyboard();
  listenToBoxes();
  publish('HalcyraFocusField', focusField);
  publish('HalcyraTakeBox', takeBox);
  publish('HalcyraKeepBox', refocus);
  publish('HalcyraChatDrawn', chatDrawn);
}
