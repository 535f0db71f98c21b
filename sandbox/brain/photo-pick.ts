/** The browser's file chooser stands in for the game's file window. */
import type { PhotoPickBrain, PhotoPicker } from '../../src/core/brain/mod/photos';
import { gamePage } from '../host/game-page';
import { pictureFile } from './photo-fit';

const LONG_SIDE_PX = 640;

function askForFile(): Promise<File | undefined> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*' });
  return new Promise((chosen) => {
    // Closing the chooser without a choice settles the promise too, with undefined, so the caller
    // is not left waiting.
    input.onchange = input.oncancel = () => chosen(input.files?.[0]);
    input.click();
  });
}

async function shrink(file: File): Promise<HTMLCanvasElement> {
  const picture = await createImageBitmap(file);
  // The 1 keeps small pictures from being enlarged. 1280x960 is halved to 640x480, while 320x200
  // stays as it is.
  const scale = Math.min(1, LONG_SIDE_PX / Math.max(picture.width, picture.height));
  const canvas = document.createElement('canvas');
  canvas.width = picture.width * scale;
  canvas.height = picture.height * scale;
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas;
}

const pickFile: PhotoPicker['chooseLocal'] = async (told) => {
  told.waiting();
  const file = await askForFile();
  if (!file) return { ok: false, why: 'none' };
  // A file that the browser cannot decode ends as "no_copy" rather than as a rejected promise.
  const canvas = await shrink(file).catch(() => null);
  if (!canvas) return { ok: false, why: 'no_copy' };
  // The size comes from the canvas, which holds whole pixels only: 1000x333 becomes 640x213.
  // `photoFit.show` reads it back from the key to place the crop.
  const key = `${Date.now().toString(36)}-${canvas.width}x${canvas.height}`;
  const src = canvas.toDataURL('image/jpeg', 0.85);
  // The picture is stored before `landed` tells of its key, so the key can be looked up at once.
  gamePage().game.disk.write(pictureFile(key), src);
  told.landed(key);
  return { ok: true, src };
};

export const photoPick: PhotoPickBrain = {
  create() {
    let busy = false;
    return {
      busy: () => busy,
      chooseLocal(told) {
        busy = true;
        // `finally` ends the busy state after a failure as well as after a success.
        return pickFile(told).finally(() => {
          busy = false;
        });
      },
      // No plane is placed here, and no update removes a file.
      sweep() {},
      ensure() {},
    };
  },
};
