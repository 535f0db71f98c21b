/*
 * Checks the style sheets as plain text, without a browser. One test looks for font sizes that
 * bypass the type scale, the other works out the contrast of the palette's word colours on their
 * grounds. Both gather all offenders into a list and expect it to be empty, so a failure names
 * each of them.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';

const SRC = join(import.meta.dirname, '../../..');
const read = (file: string) => readFileSync(join(SRC, file), 'utf8');
const palette = read('chrome/palette.css');

it('takes every type size from the scale, or says why not', () => {
  // The lookahead picks the names where they are declared, before a colon, and leaves the colon
  // out.
  const steps = palette.match(/--type-[a-z]+(?=:)/g) ?? [];
  const allowed = (line: string) =>
    line.includes('/* off the scale: ') || steps.some((step) => line.includes(`var(${step})`));
  const strays = readdirSync(SRC, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(css|html)$/.test(file))
    .flatMap((file) =>
      (read(file).match(/font-size:.*|font:[^;]*\dpx/g) ?? [])
        .filter((line) => !allowed(line))
        .map((line) => `${file}: ${line}`),
    );
  expect(strays).toEqual([]);
});

/** Words, and the grounds that they stand on. */
const SKY = ['sky-1', 'sky-2', 'sky-3', 'surface-solid'];
const PAIRS = {
  'ink-soft': SKY,
  'ink-faint': SKY,
  link: SKY,
  accent: [...SKY, 'accent-soft'],
  danger: [...SKY, 'danger-soft'],
  good: [...SKY, 'good-soft'],
  caution: [...SKY, 'caution-soft'],
};

/**
 * Takes six hex digits without the "#", two for each of red, green and blue; "ffffff" gives 1.
 */
function luminance(hex: string): number {
  const channel = (at: number) => ((Number.parseInt(hex.slice(at, at + 2), 16) / 255 + 0.055) / 1.055) ** 2.4;
  return 0.2126 * channel(0) + 0.7152 * channel(2) + 0.0722 * channel(4);
}

it.each([':root {', ':root.hc-dark {'])('keeps words at a contrast of 4.5 or more under %s', (selector) => {
  const theme = palette.slice(palette.indexOf(selector));
  const light = (name: string) => luminance(theme.match(`--${name}: #(\\w{6});`)?.[1] ?? '') + 0.05;
  const contrast = (a: string, b: string) => Math.max(light(a) / light(b), light(b) / light(a));
  // Written as "not at least 4.5" because a colour that isn't found gives NaN: `< 4.5` would let
  // it pass, while this reports it.
  const faint = Object.entries(PAIRS).flatMap(([ink, grounds]) =>
    grounds.filter((ground) => !(contrast(ink, ground) >= 4.5)).map((ground) => `${ink} on ${ground}`),
  );
  expect(faint).toEqual([]);
});
