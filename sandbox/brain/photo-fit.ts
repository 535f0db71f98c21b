/** Photos as picture files. A file is kept in the browser's storage, and its key ends in its size: "k1-640x480". */

import { clamp } from '../../src/core/basics/numbers';
import type { Crop, EditorParts, PhotoEditor, PhotoFitBrain } from '../../src/core/brain/mod/photos';
import { gamePage } from '../host/game-page';

const VALUE = /^file:([\w-]+)@([\d.]+),([\d.]+),([\d.]+)$/;
const ZOOM = { most: 4, step: 0.25 };
const CENTRED: Crop = { x: 0.5, y: 0.5, z: 1 };

export const pictureFile = (key: string): string => `photo:${key}`;

function parse(value: string) {
  // A value that does not fit gives null, which becomes an empty list, so the key is undefined.
  // The pattern asks for at least one character of key, so testing the key is enough.
  const [, key, x, y, z] = VALUE.exec(value) ?? [];
  return key ? { key, crop: { x: Number(x), y: Number(y), z: Number(z) } } : null;
}

/**
 * Takes apart what `address` puts together: the picture before the "#", the crop value after it.
 * An address without a readable value gives null.
 */
function read(address: string) {
  const [file = '', value = ''] = address.split('#');
  const photo = parse(value);
  return photo && { file, ...photo };
}

function editor({ stage, picture, track, fill, knob, minus, plus, frame }: EditorParts): PhotoEditor {
  let size: { width: number; height: number } | null = null;
  let crop = CENTRED;

  // Zoom is settled first, since the limits for x and y depend on the drawn size. With a frame of
  // 240, a 640x480 picture at zoom 1 is drawn at 320x240: x may run from 0.375 to 0.625, and y
  // stays at 0.5. That way the frame is always filled.
  function set(change: Partial<Crop>): void {
    if (!size) return;
    const { x, y, z } = { ...crop, ...change };
    const zoom = clamp(z, 1, ZOOM.most);
    const scale = (frame * zoom) / Math.min(size.width, size.height);
    const [width, height] = [size.width * scale, size.height * scale];
    const within = (at: number, side: number) => clamp(at, frame / 2 / side, 1 - frame / 2 / side);
    crop = { x: within(x, width), y: within(y, height), z: zoom };
    picture.style.cssText = `width:${width}px;height:${height}px;margin:${-crop.y * height}px 0 0 ${-crop.x * width}px`;
    // Zoom 1 puts the knob at 0%, 2.5 at 50% and 4 at 100%.
    fill.style.width = knob.style.left = `${((zoom - 1) / (ZOOM.most - 1)) * 100}%`;
  }

  function follow(element: HTMLElement, moved: (event: PointerEvent) => void): void {
    element.addEventListener('pointerdown', (event) => {
      // Capture keeps the moves coming to this element when the pointer slides off it in mid-drag.
      element.setPointerCapture(event.pointerId);
      moved(event);
    });
    // With no button held, `buttons` is 0, so mere hovering changes nothing.
    element.addEventListener('pointermove', (event) => event.buttons && moved(event));
  }

  const zoomBy = (steps: number) => set({ z: crop.z + steps * ZOOM.step });
  // Dividing by the drawn size turns pixels into fractions of the picture. The sign is minus
  // because dragging the picture to the right brings its left part into the frame.
  follow(stage, ({ movementX, movementY }) =>
    set({ x: crop.x - movementX / picture.width, y: crop.y - movementY / picture.height }),
  );
  // The left end of the track means zoom 1 and the right end 4. A pointer dragged past either end
  // is held to the range by `set`.
  follow(track, ({ clientX }) => {
    const { left, width } = track.getBoundingClientRect();
    set({ z: 1 + ((clientX - left) / width) * (ZOOM.most - 1) });
  });
  // Only the direction of the wheel counts, one step an event, however far it turned.
  stage.addEventListener('wheel', ({ deltaY }) => zoomBy(-Math.sign(deltaY)), { passive: true });
  minus.addEventListener('click', () => zoomBy(-1));
  plus.addEventListener('click', () => zoomBy(1));
  return {
    // The size has to be there before `set` runs, which does nothing without one.
    open(width, height, from) {
      size = { width, height };
      set(from ?? CENTRED);
    },
    // The listeners stay on after this. Without a size `set` ignores them, and `crop` still gives
    // the last crop.
    shut() {
      size = null;
    },
    crop: () => crop,
  };
}

/**
 * A complete JPEG ends in the bytes FF D9, so one that was cut short fails. Text that is not
 * base64 makes `atob` throw, and counts as not whole.
 */
function whole(jpeg: string): boolean {
  try {
    return atob(jpeg).endsWith('\xff\xd9');
  } catch {
    return false;
  }
}

export const photoFit: PhotoFitBrain = {
  whole,
  parse,
  read,
  editor,
  // The list turns into text with commas between its parts, and `toFixed` keeps exponents out,
  // which is the form that `VALUE` reads back.
  value: (key, { x, y, z }) => `file:${key}@${[x, y, z].map((part) => part.toFixed(4))}`,
  address(value) {
    const key = parse(value)?.key;
    return key ? `${gamePage().game.disk.read(pictureFile(key)) ?? `pics/${key}.jpg`}#${value}` : null;
  },
  show(image, address) {
    const photo = read(address);
    if (!photo) return;
    // "k1-640x480" splits into "k1", "640" and "480". Only the last two count, so more hyphens
    // earlier in the key do no harm.
    const [width = 1, height = 1] = photo.key.split(/[-x]/).slice(-2).map(Number);
    const { x, y, z } = photo.crop;
    // The crop is a square in the picture's own pixels. For 640x480 at zoom 2, centred, the side
    // is 240 and the corner is at 200, 120.
    const side = Math.min(width, height) / z;
    const seen = [x * width - side / 2, y * height - side / 2, side, side].map((px) => `${px}px`);
    image.style.setProperty('object-view-box', `xywh(${seen.join(' ')})`);
    image.src = photo.file;
  },
  // Only the crop goes; the picture's source stays as it is.
  clear: (image) => void image.style.removeProperty('object-view-box'),
};
