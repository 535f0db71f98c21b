const FRAME_MS = 16;

/** The one curve of every motion. */
export const easeOut = (progress: number): number => 1 - (1 - progress) ** 3;

/** Runs the step once, at the next frame; with `atLatestMs` also when the view's frames have stalled. */
export function nextFrame(step: () => void, atLatestMs?: number): void {
  let ran = false;
  const once = () => {
    if (ran) return;
    ran = true;
    step();
  };
  if (typeof requestAnimationFrame === 'function') requestAnimationFrame(once);
  else setTimeout(once, FRAME_MS);
  if (atLatestMs) setTimeout(once, atLatestMs);
}
