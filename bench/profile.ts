import type { Page } from 'playwright-core';
import { isAppScript } from './shipped';

const SAMPLE_EVERY_US = 250;

interface CallNode {
  id: number;
  callFrame: { url: string };
  children?: number[];
}

/** The app's own scripts, and those of the game and the brain while the app has called them. */
type Spender = 'app' | 'asked';

/** A built-in has no address: its time, a forced layout included, goes to the script that called it. */
function spenders(nodes: readonly CallNode[]): Map<number, Spender> {
  const byId = new Map(nodes.map((node) => [node.id, node]));
  const found = new Map<number, Spender>();
  function walk(node: CallNode | undefined, caller?: Spender): void {
    if (!node) return;
    const { url } = node.callFrame;
    const spender = isAppScript(url) ? 'app' : url && caller ? 'asked' : caller;
    if (spender) found.set(node.id, spender);
    for (const child of node.children ?? []) walk(byId.get(child), spender);
  }
  walk(nodes[0]);
  return found;
}

/** The milliseconds that scripts run for while `during` lasts. What the game and the brain do unasked is left out. */
export async function scriptMs(page: Page, during: () => Promise<unknown>): Promise<Record<Spender, number>> {
  const profiler = await page.context().newCDPSession(page);
  await profiler.send('Profiler.enable');
  await profiler.send('Profiler.setSamplingInterval', { interval: SAMPLE_EVERY_US });
  await profiler.send('Profiler.start');
  await during();
  const { nodes, samples = [], startTime, endTime } = (await profiler.send('Profiler.stop')).profile;
  const spenderOf = spenders(nodes);
  const sampleMs = (endTime - startTime) / 1000 / samples.length;
  const spentBy = (who: Spender) => samples.filter((node) => spenderOf.get(node) === who).length * sampleMs;
  return { app: spentBy('app'), asked: spentBy('asked') };
}
