import { render } from '../../chrome/screens';
import type { PhotoPicker } from '../../core/brain/mod/photos';
import { callAny } from '../../core/command';
import type { AskAny } from '../../core/commands';
import { gate } from '../../core/gate';
import { gameLoadSeq, host } from '../../core/host-env';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { session } from '../../core/session';
import { forgetHubPictures } from '../../screens/hub/pictures';
import { findAppRoot, findDataRoot } from './folders';

let picker: PhotoPicker | undefined;

/** Ahead of everything, so that a burst of reads after a swap cannot hold the photo plane back. */
const photoCall: AskAny = (command, params) => gate.first(() => callAny(command, params));

/** The brain's way to the game's own file window, made on first use. */
export function picks(): PhotoPicker | undefined {
  picker ??= services.HalcyraPhotoPick?.create({
    call: photoCall,
    appRoot: findAppRoot,
    dataRoot: findDataRoot,
    modId: host.wf?.MOD_ID ?? '',
    log: (level, message, data) => log[level]('portraits', message, data),
    front: gate.front,
    owner: () => session.ownerId,
    made() {
      forgetHubPictures();
      render();
    },
    load: gameLoadSeq,
    plane: (owner) => services.HalcyraSchedule?.create({ call: photoCall }).photoPlane?.(owner),
  });
  return picker;
}

/** An update of the mod empties its folder. */
export function photoHeal(photo: string): void {
  const key = services.HalcyraPhotoFit?.parse?.(photo)?.key;
  if (key) picks()?.ensure(key);
}
