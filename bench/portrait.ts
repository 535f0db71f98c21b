import { hdResize } from '../src/world/portraits/resample';
import { type Bench, compare } from './figure';

/** The size of the game's portraits, and of the sharp copy that a list's row gets. */
const SIDE = 128;
const ROW_WIDTH = 96;
const SHARPEN = 0.12;

function sumOf(bytes: Uint8ClampedArray): number {
  let sum = 0;
  for (let at = 0; at < bytes.length; at++) sum += bytes[at] ?? 0;
  return sum;
}

export default {
  title: 'A face that a list shows for the first time, in Node',
  async measure() {
    const data = Uint8ClampedArray.from({ length: SIDE * SIDE * 4 }, (_, at) => (at * 31) % 251);
    const shrink = () => hdResize({ data, width: SIDE, height: SIDE }, ROW_WIDTH, SHARPEN);
    const what = `Shrink and sharpen a portrait, ${SIDE} to ${ROW_WIDTH} px`;
    return [await compare(what, shrink, 'reading its bytes once', () => sumOf(data))];
  },
} satisfies Bench;
