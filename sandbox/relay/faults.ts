import type { Received } from '../../src/companion/link/protocol/frames';
import { isRecord } from '../../src/core/basics/text';

export type Role = 'phone' | 'game';

const FRAMES_KEPT = 500;

/** What a test or a person has made go wrong, and the record of what passed. */
export function createFaults() {
  const faults = {
    down: false,
    pongs: true,
    /** By op, or "hello:game" and "hello:phone": the error words that the next ones get. */
    refusals: new Map<string, string[]>(),
    /** The op whose next answer is kept back. */
    holding: '',
    held: [] as (() => void)[],
    frames: [] as { from: Role | ''; frame: Received }[],
  };

  return Object.assign(faults, {
    /** The record can be read over HTTP, so it holds no secret, and of an answer or a push only its kind. */
    note(from: Role | '', { t, id, op, args, error }: Received): void {
      const keyed = typeof op === 'string' && op.startsWith('provider.') && isRecord(args) && args.key;
      faults.frames.push({ from, frame: { t, id, op, args: keyed ? { ...args, key: '…' } : args, error } });
      faults.frames.splice(0, faults.frames.length - FRAMES_KEPT);
    },
  });
}
