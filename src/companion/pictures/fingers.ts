import { msSince } from '../../core/basics/numbers';

/** A finger that has lain still this long was lifted without a report. */
const LOST_AFTER_MS = 1500;

interface Touch {
  pointerId: number;
  clientX: number;
  clientY: number;
}

/** Turns the pointers on a surface into drags and pinches. A third finger stops both. */
export function createFingers(hear: { drag(dx: number, dy: number): void; pinch(by: number): void }) {
  const down = new Map<number, { x: number; y: number; at: number }>();

  const note = ({ pointerId, clientX, clientY }: Touch) =>
    down.set(pointerId, { x: clientX, y: clientY, at: Date.now() });

  /** 0 unless exactly two are down. */
  function spread(): number {
    const [a, b, third] = down.values();
    return a && b && !third ? Math.hypot(a.x - b.x, a.y - b.y) : 0;
  }

  return {
    press(touch: Touch): void {
      if (down.size > 1) for (const [id, { at }] of down) if (msSince(at) > LOST_AFTER_MS) down.delete(id);
      note(touch);
    },
    move(touch: Touch): void {
      const [from, before] = [down.get(touch.pointerId), spread()];
      if (!from) return;
      note(touch);
      if (down.size === 1) hear.drag(touch.clientX - from.x, touch.clientY - from.y);
      else if (before) hear.pinch(spread() / before);
    },
    lift: ({ pointerId }: Touch): void => void down.delete(pointerId),
    liftAll: (): void => down.clear(),
  };
}
