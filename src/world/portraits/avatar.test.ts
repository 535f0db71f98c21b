// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { el } from '../../core/basics/dom';
import { setPortrait, shapeIcon } from './avatar';
import { hdAxis, hdResize } from './resample';

// `hdWanted` stays the real one, so only `pics/` and `data:image` addresses ask for the faked
// copy.
vi.mock('./sharp-copy', async (real) => ({
  ...(await real<object>()),
  hdGet: async (url: string) => `data:sharp/${url}`,
  loadImage: async () => ({}),
}));

const picture = (width: number, height: number, pixel: (x: number, y: number) => number[]) => {
  const pixels = Array.from({ length: width * height }, (_, i) => pixel(i % width, Math.floor(i / width)));
  return { width, height, data: Uint8ClampedArray.from(pixels.flat()) };
};
/**
 * The faked copies settle in microtasks, which have all run by the time a timer fires.
 */
const copiesMade = () => new Promise((done) => setTimeout(done));

it('gives each Zoi its own shape, and nobody the silhouette', () => {
  expect(['1', '123', 'player'].map(shapeIcon)).toEqual([
    'icons/av-star.svg',
    'icons/av-circle.svg',
    'icons/avatar.svg',
  ]);
});

it('moves on through the addresses and ends on the shape', () => {
  // Each error hands the remaining addresses to the next `setPortrait`; the shape clears
  // `onerror`, hence the optional call.
  const img = el('img');
  setPortrait(img, '1', ['a.png', 'b.png']);
  const tried = [1, 2, 3].map(() => {
    const shown = img.getAttribute('src');
    img.onerror?.('error');
    return shown;
  });
  expect(tried).toEqual(['a.png', 'b.png', 'icons/av-star.svg']);
});

it('never puts a late copy on an element that shows somebody else by now', async () => {
  const [kept, reused] = [el('img'), el('img')];
  for (const img of [kept, reused]) setPortrait(img, '1', ['pics/1.png']);
  // With no sources the awaited address is forgotten, so the copy still coming for `pics/1.png`
  // matches nothing and is dropped.
  setPortrait(reused, '123', []);
  await copiesMade();
  expect([kept, reused].map((img) => img.getAttribute('src'))).toEqual([
    'data:sharp/pics/1.png',
    'icons/av-circle.svg',
  ]);
});

it('repeats the edge pixel', () => {
  // The first output pixel is centred at 0.17 and reaches 2.67 either way: taps -2 to 2, the
  // negative ones clamped to 0.
  expect(hdAxis(128, 96)[0]?.map(({ pixel }) => pixel)).toEqual([0, 0, 0, 1, 2]);
  const dot = picture(1, 1, () => [200, 100, 50, 255]);
  expect(hdResize(dot, 4, 0.3)).toEqual(picture(4, 4, () => [200, 100, 50, 255]));
});

it('keeps a picture upright and in proportion', () => {
  const ramps = picture(20, 10, (x, y) => [x * 10, y * 20, 0, 255]);
  const { width, height, data } = hdResize(ramps, 10, 0);
  // Pixel (4, 2) lies over source point (8.5, 4.5), where the ramps give 85 and 90.
  const at = (2 * width + 4) * 4;
  expect([height, ...data.slice(at, at + 2)]).toEqual([5, 85, 90]);
});

it('sharpens the colours inside the border, and not the alpha', () => {
  const spot = picture(3, 3, (x, y) => Array(4).fill(x === 1 && y === 1 ? 110 : 100));
  // At equal size the resampling changes nothing, so the middle becomes 110 * 2.2 - 0.3 * 400 =
  // 122.
  expect(hdResize(spot, 3, 0.3)).toEqual(
    picture(3, 3, (x, y) => (x === 1 && y === 1 ? [122, 122, 122, 110] : [100, 100, 100, 100])),
  );
});
