/*
 * Switches the theme by pressing its real buttons on a started host page, then compares the icon
 * files and wallpaper colours that result. The host has to be up before the modules are imported,
 * hence the awaited imports. The list of swapped icons is also held against the icon files.
 */
import { expect, it, vi } from 'vitest';
import { mouse, startHost } from '../../../tests/support/node';
import { iconFiles } from '../../../tools/icons/plugin';

await startHost();
const { icon } = await import('../../chatkit/thread/icon');
const { $, el } = await import('../../core/basics/dom');
const { DK_ICONS } = await import('./dark-icons');
const { paintWall } = await import('./wallpaper');

const choose = (theme: string) => mouse(document.querySelector(`[data-theme="${theme}"]`), 'click');

it('has a dark twin for every icon that it swaps', () => {
  const files = iconFiles();
  expect([...DK_ICONS].filter((name) => !files.has(`${name}-dk.svg`))).toEqual([]);
});

it('darkens wallpapers and icons, those drawn later too, but no reaction button', async () => {
  const [early, late, reaction, plain] = [icon('compose'), icon('mn-copy'), icon('rx-like-c'), icon('trash')];
  const names = () => [early, late, reaction, plain].map((image) => image.getAttribute('src')?.slice(6, -4));
  document.body.append(early, plain);
  document.body.appendChild(el('button', 'tb')).append(reaction);
  paintWall($('lock'), 0);

  choose('dark');
  document.body.append(late);
  // The late icon missed the sweep of the switch itself, so it waits for the debounced one.
  await vi.waitFor(() => expect(names()).toEqual(['compose-dk', 'mn-copy-dk', 'rx-like-c', 'trash']));
  // The first channel is (12 × 207 + 88 × 31) / 100 = 52, hex 34.
  expect($('lock').style.backgroundImage).toContain('#343c4e 0%, #3d384f 55%, #433d3f 100%');

  choose('light');
  expect(names()).toEqual(['compose', 'mn-copy', 'rx-like-c', 'trash']);
});
