import type { Page } from 'playwright-core';
import { isAppScript } from './shipped';

const SAMPLE_EVERY_US = 250;

interface CallNode {
  id: number;
  callFrame: { url: string };
  children?: number[];
}

/** A built-in has no address: its time, a forced layout included, goes to the script that called it. */
function nodesOfApp(nodes: readonly CallNode[]): Set<number> {
  const byId = new Map(nodes.map((node) => [node.id, node]));
  const found = new Set<number>();
  function walk(node: CallNode | undefined, callerUrl: string): void {
    if (!node) return;
    const url = node.callFrame.url || callerUrl;
    if (isAppScript(url)) found.add(node.id);
    for (const child of node.children ?? []) walk(byId.get(child), url);
  }
  walk(nodes[0], '');
  return found;
}

/** The milliseconds that the app's own scripts run for while `during` lasts: not the game's, nor the brain's. */
export async function appScriptMs(page: Page, during: () => Promise<unknown>): Promise<number> {
  const profiler = await page.context().newCDPSession(page);
  await profiler.send('Profiler.enable');
  await profiler.send('Profiler.setSamplingInterval', { interval: SAMPLE_EVERY_US });
  await profiler.send('Profiler.start');
  await during();
  const { nodes, samples = [], startTime, endTime } = (await profiler.send('Profiler.stop')).profile;
  const ofApp = nodesOfApp(nodes);
  const share = samples.filter((node) => ofApp.has(node)).length / samples.length;
  return (share * (endTime - startTime)) / 1000;
}
