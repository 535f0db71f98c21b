import type { Exchange } from './exchange';
import type { Answer, ExchangeHandle } from './hooks';
import { draw, PACE } from './times';

/** The quiet spell that callers give for a text the player sent. */
export const BURST_MS = 5000;
export const BURST_MAX_MS = 30_000;

export interface Burst extends Pick<ExchangeHandle, 'absorb' | 'hold'> {
  /** Absent when there is no burst window to wait for. */
  closed?: Promise<void>;
}

export const NO_BURST: Burst = { absorb: () => false, hold() {} };

/** Several texts in a row make one request: the burst closes after a quiet spell, or at its cap. */
export function openBurst<A extends Answer>(exchange: Exchange<A>): Burst {
  const { hooks } = exchange;
  let gathering = true;
  let wake = () => {};
  let dropQuiet = () => {};
  const closed = new Promise<void>((resolve) => {
    wake = resolve;
  });
  const dropCap = exchange.after(hooks.maxWait || BURST_MAX_MS, close);
  const isOpen = () => gathering && !exchange.isOver();

  function close(): void {
    gathering = false;
    dropCap();
    dropQuiet();
    exchange.tell('gathered');
    wake();
  }

  function hold(): void {
    if (!isOpen()) return;
    dropQuiet();
    dropQuiet = exchange.after(hooks.quiet ?? 0, close);
  }

  function takeText(): void {
    hold();
    exchange.after(draw(PACE.delivery), () => {
      if (gathering) exchange.tell('receipt', 'delivered');
    });
  }

  function absorb(): boolean {
    if (!isOpen()) return false;
    exchange.tell('absorbed');
    exchange.tell('receipt', 'sent');
    takeText();
    return true;
  }

  takeText();
  return { closed, absorb, hold };
}
