import { pickOf, type Random } from '../../../src/chatkit/style/random';
import { capitalised } from '../../../src/chatkit/words';
import { slotsOf, voicesOf } from './cues';
import { isEchoOf, isFresh, textsIn } from './fresh';
import type { Scene } from './scene';
import { type Heard, type Lines, type Slots, VOICES } from './topic';

const SLOT = /\{(\w+)\}/g;
const STARTS_A_SENTENCE = /(?:^|[.!?|] )$/;

export interface Said {
  texts: string[];
  /** The cue whose lines it came from. */
  cue?: string;
  /** What the Zoi sets out to do. */
  do?: Heard['do'];
}

function filled(line: string, slots: Slots): string | null {
  if ([...line.matchAll(SLOT)].some(([, name = '']) => !slots[name])) return null;
  return line
    .replace(SLOT, (_, name: string, at: number) => {
      const words = slots[name] ?? '';
      return STARTS_A_SENTENCE.test(line.slice(0, at)) ? capitalised(words) : words;
    })
    .replaceAll('’', "'");
}

/** Chooses lines for one reply, never one that the Zoi has used. */
export function speakerFor(scene: Scene, random: Random) {
  const { cues } = scene;
  const voices = voicesOf(scene);
  const pick = <T>(list: readonly T[]): T => pickOf(list, random());
  const slots = slotsOf(scene, pick);
  const used = [...scene.said, ...scene.thoughts];

  /** Null when every fitting line is used up. */
  function say(lines: Lines, heard: Heard = {}): Said | null {
    const cue = [...cues, heard.cue || ''].find((name) => lines[name]);
    // Better in another's voice than beside the point.
    const plain = [
      voices.flatMap((voice) => lines[voice] ?? []),
      lines.any,
      ...VOICES.map((voice) => lines[voice]),
    ];
    const pools = cue ? [lines[cue]] : plain;
    // A line that picks up the other's own words beats one that would do for anything.
    const pickingUp = Object.keys(heard.slots ?? {}).flatMap((name) =>
      pools.map((pool) => pool?.filter((line) => line.includes(`{${name}}`))),
    );
    for (const pool of [...pickingUp, ...pools]) {
      const fresh = (pool ?? [])
        .filter((line) => !isEchoOf(line.replace(SLOT, ''), used))
        .flatMap((line) => filled(line, { ...slots, ...heard.slots }) ?? [])
        .filter((line) => isFresh(line, used, scene.themName));
      if (fresh.length === 0) continue;
      const texts = textsIn(pick(fresh));
      used.push(...texts);
      return { texts, cue, do: heard.do };
    }
    return null;
  }

  return { say, pick, chance: (share: number) => random() < share };
}

export type Speaker = ReturnType<typeof speakerFor>;
