import { clamp } from '../../core/basics/numbers';

/** RGBA, 8 bits a channel, rows top to bottom. */
export interface Pixels {
  data: Uint8ClampedArray;
  width: number;
  height: number;
}

interface Tap {
  pixel: number;
  weight: number;
}

type Samples = Float32Array | Uint8ClampedArray;

const CHANNELS = 4;
const ALPHA = 3;

/** Catmull-Rom. */
function hdKernel(x: number): number {
  const t = Math.abs(x);
  if (t < 1) return 1.5 * t ** 3 - 2.5 * t ** 2 + 1;
  return t < 2 ? -0.5 * t ** 3 + 2.5 * t ** 2 - 4 * t + 2 : 0;
}

/** For each of `to` pixels along one axis, which of the `from` pixels it is mixed of. */
export function hdAxis(from: number, to: number): Tap[][] {
  const ratio = from / to;
  // The filter reaches further the more a picture shrinks, or it would skip pixels.
  const scale = Math.max(1, ratio);
  return Array.from({ length: to }, (_, out) => {
    const centre = (out + 0.5) * ratio - 0.5;
    const taps: Tap[] = [];
    for (let k = Math.ceil(centre - 2 * scale); k <= centre + 2 * scale; k++) {
      taps.push({ pixel: clamp(k, 0, from - 1), weight: hdKernel((k - centre) / scale) });
    }
    const sum = taps.reduce((total, { weight }) => total + weight, 0);
    return taps.map(({ pixel, weight }) => ({ pixel, weight: weight / sum }));
  });
}

/** One pixel of a row. All four channels share one walk over the taps: this is where a copy's time goes. */
function mix(source: Float32Array, row: number, taps: Tap[], mixed: Samples, at: number): void {
  let red = 0;
  let green = 0;
  let blue = 0;
  let alpha = 0;
  for (const { pixel, weight } of taps) {
    const from = row + pixel * CHANNELS;
    red += weight * (source[from] ?? 0);
    green += weight * (source[from + 1] ?? 0);
    blue += weight * (source[from + 2] ?? 0);
    alpha += weight * (source[from + ALPHA] ?? 0);
  }
  mixed[at] = red;
  mixed[at + 1] = green;
  mixed[at + 2] = blue;
  mixed[at + ALPHA] = alpha;
}

/** Resamples every row and writes it as a column, so that two passes cover both axes and end upright. */
function turnRows(source: Float32Array, width: number, axis: Tap[][], turned: Samples): void {
  let at = 0;
  for (const taps of axis) {
    for (let row = 0; row < source.length; row += width * CHANNELS) {
      mix(source, row, taps, turned, at);
      at += CHANNELS;
    }
  }
}

function sharpen({ data, width, height }: Pixels, amount: number): Uint8ClampedArray {
  const sharp = data.slice();
  const line = width * CHANNELS;
  for (let y = 1; y < height - 1; y++) {
    for (let at = y * line + CHANNELS; at < (y + 1) * line - CHANNELS; at++) {
      if (at % CHANNELS === ALPHA) continue;
      const beside = (data[at - CHANNELS] ?? 0) + (data[at + CHANNELS] ?? 0);
      const around = beside + (data[at - line] ?? 0) + (data[at + line] ?? 0);
      sharp[at] = (data[at] ?? 0) * (1 + 4 * amount) - amount * around;
    }
  }
  return sharp;
}

/** The picture at another width, in the same proportions, sharpened by `amount`. */
export function hdResize(source: Pixels, width: number, amount: number): Pixels {
  const height = Math.max(1, Math.round((width * source.height) / source.width));
  const between = new Float32Array(width * source.height * CHANNELS);
  const resized = { data: new Uint8ClampedArray(width * height * CHANNELS), width, height };
  turnRows(new Float32Array(source.data), source.width, hdAxis(source.width, width), between);
  turnRows(between, source.height, hdAxis(source.height, height), resized.data);
  return amount ? { ...resized, data: sharpen(resized, amount) } : resized;
}
