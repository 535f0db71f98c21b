import { easeOut } from '../../../core/basics/frames';
import { clamp } from '../../../core/basics/numbers';
import { firstId } from '../rules/ids';

const MESSAGE_IN_MS = 360;
const STEP_MS = 16;
const KEY_ATTRIBUTE = 'data-hc-motion';

interface Entrance {
  at: number;
  mine: boolean;
}

/** By scope and message id, not by element: a redraw may build the element anew while it moves. */
const entrances = new Map<string, Entrance>();
let timer: ReturnType<typeof setInterval> | undefined;

function draw(node: HTMLElement, { at, mine }: Entrance, now: number): void {
  const progress = clamp((now - at) / MESSAGE_IN_MS, 0, 1);
  if (progress === 1) {
    Object.assign(node.style, { opacity: '', transform: '', willChange: '' });
    node.removeAttribute(KEY_ATTRIBUTE);
    return;
  }
  const eased = easeOut(progress);
  const away = 1 - eased;
  node.style.opacity = String(0.25 + 0.75 * eased);
  node.style.transform = `translate(${(mine ? 12 : -10) * away}px, ${12 * away}px)`;
  node.style.willChange = 'transform, opacity';
}

function tick(): void {
  const now = Date.now();
  for (const node of Array.from(document.querySelectorAll<HTMLElement>(`[${KEY_ATTRIBUTE}]`))) {
    const entrance = entrances.get(node.getAttribute(KEY_ATTRIBUTE) ?? '');
    if (entrance) draw(node, entrance, now);
  }
  for (const [key, { at }] of entrances) if (now - at >= MESSAGE_IN_MS) entrances.delete(key);
  if (entrances.size > 0) return;
  clearInterval(timer);
  timer = undefined;
}

/** Eases a `fresh` message in; one that is drawn again on its way goes on from where it was. */
export function messageMotion(
  node: HTMLElement,
  scope: string,
  id: string,
  mine: boolean,
  fresh: boolean,
): void {
  const key = `${scope}:${firstId(id)}`;
  const entrance = entrances.get(key) ?? (fresh ? { at: Date.now(), mine } : null);
  if (!entrance) return;
  entrances.set(key, entrance);
  node.setAttribute(KEY_ATTRIBUTE, key);
  draw(node, entrance, Date.now());
  timer ??= setInterval(tick, STEP_MS);
}
