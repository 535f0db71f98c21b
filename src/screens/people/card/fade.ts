import { $, isHidden } from '../../../core/basics/dom';
import { clamp } from '../../../core/basics/numbers';
import { FRAME_MS, lowered } from '../rows/motion';
import { cardShows } from '../rows/scope';

export interface Fade {
  from: number;
  to: number;
  ms: number;
  /** How far below their place the parts start, in px. */
  rise?: number;
}

let pfFade: { parts: HTMLElement[]; timer: ReturnType<typeof setInterval> } | null = null;

export function pfFadeEnd(): void {
  clearInterval(pfFade?.timer);
  for (const { style } of pfFade?.parts ?? []) Object.assign(style, { opacity: '', transform: '' });
  pfFade = null;
}

/** Fades parts of the card. `done` does not run when the fade is cut short or the card is left. */
export function pfFadeRun(ids: readonly string[], { from, to, ms, rise }: Fade, done?: () => void): void {
  pfFadeEnd();
  const parts = ids.map((id) => $(id)).filter((part) => !isHidden(part));
  const startedAt = Date.now();
  function frame(): void {
    const progress = parts.length > 0 ? clamp((Date.now() - startedAt) / ms, 0, 1) : 1;
    const eased = 1 - (1 - progress) ** 2;
    for (const { style } of parts) {
      style.opacity = (from + (to - from) * eased).toFixed(3);
      if (rise) style.transform = lowered(rise * (1 - eased));
    }
    if (progress < 1 && cardShows()) return;
    pfFadeEnd();
    if (cardShows()) done?.();
  }
  pfFade = { parts, timer: setInterval(frame, FRAME_MS) };
  frame();
}
