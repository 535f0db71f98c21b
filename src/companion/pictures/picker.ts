/** Choose Photo: a picture from the phone is moved and zoomed in a circle. Only the small cut-out goes anywhere. */
import { dismissWithDialogs } from '../../chrome/dialogs/dialog';
import { onTap } from '../../chrome/kit/buttons';
import { sameLoad } from '../../core/async';
import { $, el, setHidden, setText } from '../../core/basics/dom';
import { loadImage } from '../../world/portraits/sharp-copy';
import { sayNotDone } from '../outbox/not-done';
import { cutPhoto } from './cut';
import { createFingers } from './fingers';
import { cropped, leastScale, movedTo, type Placed, viewSide, zoomedTo } from './geometry';

type Done = (jpeg: string) => void;

/**
 * The one crop that is showing. While it is null, `place`, `usePhoto` and `closeCrop` do nothing.
 */
let open: { picture: HTMLImageElement; placed: Placed; done: Done } | null = null;

const slider = () => $<HTMLInputElement>('crop-zoom');

/**
 * Drags, pinches and the slider all change the picture through here, so the stored placement, the
 * styles and the slider stay in step. The slider counts in percent of the least scale: where 0.5
 * just covers the square, a scale of 1.25 puts it at 250. Setting its value from code fires no
 * `input` event, so this does not call itself.
 */
function place(change: (placed: Placed) => Placed): void {
  if (!open) return;
  open.placed = change(open.placed);
  const { width, height, scale, left, top } = open.placed;
  Object.assign(open.picture.style, {
    width: `${width * scale}px`,
    height: `${height * scale}px`,
    transform: `translate(${left}px, ${top}px)`,
  });
  slider().value = String(Math.round((scale / leastScale(open.placed)) * 100));
}

const fingers = createFingers({
  drag: (dx, dy) => place((placed) => movedTo(placed, placed.left + dx, placed.top + dy)),
  pinch: (by) => place((placed) => zoomedTo(placed, placed.scale * by)),
});

export const cropShowing = (): boolean => open !== null;

/**
 * The fingers are lifted too, or one that was still down would count in the next crop and turn its
 * first drag into a pinch.
 */
export function closeCrop(): void {
  if (!open) return;
  open.picture.remove();
  URL.revokeObjectURL(open.picture.src);
  open = null;
  fingers.liftAll();
  setHidden($('crop'), true);
}

async function openCrop(file: File, done: Done, stillWanted: () => boolean): Promise<void> {
  const address = URL.createObjectURL(file);
  const picture = await loadImage(address);
  // A picture without a width of its own cannot be scaled to the square. The address is released
  // here because `closeCrop` only knows pictures that were opened.
  if (!picture?.naturalWidth || !stillWanted()) {
    URL.revokeObjectURL(address);
    if (stillWanted()) sayNotDone('That picture could not be opened. Try a JPEG or PNG.');
    return;
  }
  // An earlier crop stays until the new picture has loaded, and must close before `open` is set,
  // or this would close the new one.
  closeCrop();
  const view = viewSide({ width: innerWidth, height: innerHeight });
  open = { picture, done, placed: cropped(picture, view) };
  picture.alt = '';
  $('crop-view').append(picture);
  $('crop').style.setProperty('--view', `${view}px`);
  setText($('crop-error'), '');
  // Nothing is moved: this only draws the first placement.
  place((placed) => placed);
  setHidden($('crop'), false);
}

export function pickPhoto(done: Done): void {
  const inSameLoad = sameLoad();
  // A chooser that the player cancelled has not said so.
  document.querySelector('body > input[type=file]')?.remove();
  const chooser = Object.assign(el('input', 'hidden'), { type: 'file', accept: 'image/*' });
  chooser.addEventListener('change', () => {
    const file = chooser.files?.[0];
    chooser.remove();
    if (file) void openCrop(file, done, inSameLoad);
  });
  document.body.append(chooser);
  chooser.click();
}

function usePhoto(): void {
  if (!open) return;
  const { picture, placed, done } = open;
  const photo = cutPhoto(picture, placed.view, placed.scale, placed.left, placed.top);
  // The crop stays open, so the player can zoom or move the picture and try again.
  if (!photo)
    return setText($('crop-error'), 'That picture could not be made small enough. Try another one.');
  closeCrop();
  done(photo);
}

export function installPicker(): void {
  const layer = $('crop');
  layer.addEventListener('pointerdown', (event) => {
    // With the pointer captured by the layer, a pull at the slider would drag the picture and the
    // buttons would lose their taps.
    if ((event.target as Element).closest('button, input')) return;
    fingers.press(event);
    layer.setPointerCapture(event.pointerId);
  });
  layer.addEventListener('pointermove', fingers.move);
  // One finger can end in two of these events. The second finds nothing to delete and does no
  // harm.
  for (const end of ['pointerup', 'pointercancel', 'lostpointercapture'] as const)
    layer.addEventListener(end, fingers.lift);
  slider().addEventListener('input', () =>
    place((placed) => zoomedTo(placed, (leastScale(placed) * Number(slider().value)) / 100)),
  );
  dismissWithDialogs(closeCrop);
  onTap($('crop-cancel'), closeCrop);
  onTap($('crop-use'), usePhoto);
}
