/*
 * Keeps each pair's last romance answer, so that callers get a state at once while a background
 * request refreshes it. Answers are tied to one game load and asked for again after ten minutes.
 */
import { convKey } from '../../../conversations/pair';
import { msSince } from '../../../core/basics/numbers';
import { gate } from '../../../core/gate';
import { gameLoadSeq } from '../../../core/host-env';
import { noRomanceOn } from '../../../world/no-romance';
import { romanceOf } from '../../social/bond/nudge';
import { romanceAgesOk } from '../../town/world';

const PRO_ROM_MS = 600_000;

/** By pair key. */
const answers = new Map<string, { state: string; at: number; load: number; asking: boolean }>();

/** The pair's romance state as last answered, and empty before that. It never waits, and asks again when due. */
export function proRomance(a: string, b: string): string {
  const [key, load] = [convKey(a, b), gameLoadSeq()];
  const kept = answers.get(key);
  // An answer from another load is replaced, not reused; a late reply to it then fills an object
  // the map no longer holds.
  const answer = kept?.load === load ? kept : { state: '', at: -Infinity, load, asking: false };
  answers.set(key, answer);
  if (!answer.asking && msSince(answer.at) > PRO_ROM_MS) {
    answer.asking = true;
    void gate
      .asBg(() => romanceOf(a, b))
      .then((state) => Object.assign(answer, { state, at: Date.now(), asking: false }));
  }
  return answer.state;
}

/**
 * False until the first answer arrives, since the empty state is not 'none'.
 */
export const mayBeRomantic = (a: string, b: string): boolean =>
  romanceAgesOk(a, b) && !noRomanceOn(a, b) && proRomance(a, b) === 'none';
