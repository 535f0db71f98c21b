const clock = { last: 0, ahead: 0 };

/** The time in ms, but it never runs backwards: setting the computer's clock back must not lengthen a wait. */
export function steadyNow(): number {
  const now = Date.now();
  clock.ahead += Math.max(0, clock.last - now);
  clock.last = now;
  return now + clock.ahead;
}
