import { guarded } from '../../../core/async';
import { msSince } from '../../../core/basics/numbers';

/** Text typed longer ago than this no longer counts as typing. */
const TYPING_IDLE_MS = 10_000;
const TYPING_BEAT_MS = 2000;
const TYPING_MIN_GAP_MS = 1000;
const TYPING_EVENTS = ['input', 'keyup', 'compositionstart', 'compositionupdate', 'paste'];

interface TypingWatch {
  /** Calls `beat` now, if the player is typing and one is due. */
  fire(): void;
  stop(): void;
}

/** Calls `beat` while the player is writing in a box, through pauses and keys that report no input. */
export function typingWatch(box: HTMLElement & { value: string }, beat: () => void): TypingWatch {
  let typedAt = 0;
  let beatAt = 0;

  function fire(): void {
    if (!box.value.trim() || msSince(typedAt) > TYPING_IDLE_MS || msSince(beatAt) < TYPING_MIN_GAP_MS) return;
    beatAt = Date.now();
    guarded('chat', 'typing beat', beat);
  }

  function typed(): void {
    typedAt = Date.now();
    fire();
  }

  for (const type of TYPING_EVENTS) box.addEventListener(type, typed);
  box.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter') typed();
  });
  const heartbeat = setInterval(fire, TYPING_BEAT_MS);
  return { fire, stop: () => clearInterval(heartbeat) };
}
