import { $, setHidden } from '../../core/basics/dom';
import { session } from '../../core/session';
import { shapeIcon } from '../../world/portraits/avatar';
import { playerPhotoSrc, portraitSources, showPic } from '../../world/portraits/sources';

/** The address last wanted on each picture: putting the same one again would make it blink. */
let wanted = new WeakMap<HTMLImageElement, string>();

/** A picture file was made anew under its old address. */
export function forgetHubPictures(): void {
  wanted = new WeakMap();
}

const withoutVersion = (address: string) => address.split('?')[0];

/** Shows the first address that loads. Until one has, the initial under the picture shows. */
function tryInTurn(picture: HTMLImageElement, [address, ...others]: string[]): void {
  setHidden(picture, true);
  picture.onload = address ? () => setHidden(picture, false) : null;
  picture.onerror = address ? () => tryInTurn(picture, others) : null;
  if (address) showPic(picture, address);
}

function put(id: string, addresses: string[]): void {
  const picture = $<HTMLImageElement>(id);
  const [best = ''] = addresses;
  if (wanted.get(picture) === best) return;
  wanted.set(picture, best);
  tryInTurn(picture, addresses);
}

/** A chosen photo, the game's portrait behind it, then the Zoi's shape. */
function zoiPictures(id: string): string[] {
  const [first = '', second = ''] = portraitSources(id);
  const behind = withoutVersion(second) === withoutVersion(first) ? '' : second;
  return [first, behind, shapeIcon(id)].filter(Boolean);
}

export const drawPlayerPhoto = (): void => put('hub-you-icon', [playerPhotoSrc()]);

export const drawZoiPortrait = (): void =>
  put('hub-portrait', session.ownerId ? zoiPictures(session.ownerId) : []);
