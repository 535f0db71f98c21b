import { msSince } from '../../core/basics/numbers';
import { link } from '../link';
import type { ArgsOf } from '../link/protocol/ops';

const HOLD_GAP_MS = 1500;

/** Makes the function that tells the game that the player is still typing, however often it is called. */
export function typingBeat<Name extends 'talk.hold' | 'threads.hold'>(op: Name) {
  let beatAt = -Infinity;
  return (args: ArgsOf<Name>): void => {
    if (msSince(beatAt) < HOLD_GAP_MS) return;
    beatAt = Date.now();
    link.request(op, args).catch(() => {});
  };
}
