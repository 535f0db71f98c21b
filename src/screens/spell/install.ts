import { $ } from '../../core/basics/dom';
import { publish } from '../../core/services';
import { onTimer } from '../../core/timers';
import { closeOnPressElsewhere } from './bubble';
import { spell } from './engine';
import { attach, followBoxes } from './overlay';
import { loadWords } from './word-list';

declare module '../../core/services' {
  interface Services {
    HalcyraSpell: typeof spell & { attach: typeof attach };
  }
}

/** The spell check of the two message boxes. It takes no help from the system, so both hosts behave alike. */
export function installSpell(): void {
  for (const id of ['chat-input', 'msg-input']) attach($<HTMLTextAreaElement>(id));
  document.addEventListener('mousedown', closeOnPressElsewhere, true);
  onTimer('word list', loadWords);
  onTimer('spell check', followBoxes);
  publish('HalcyraSpell', { ...spell, attach });
}
