import { route, type ScreenName } from './screens';

/** For a screen whose state changes unannounced. The function it gives draws at once, and on until the screen is left. */
export function redrawWhileShown(name: ScreenName, everyMs: number, draw: () => void): () => void {
  let timer: ReturnType<typeof setInterval> | undefined;

  function tick(): void {
    if (route.screen === name) return draw();
    clearInterval(timer);
    timer = undefined;
  }

  return () => {
    draw();
    timer ??= setInterval(tick, everyMs);
  };
}
