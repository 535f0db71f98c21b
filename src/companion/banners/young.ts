import { $, isHidden, setHidden, setText } from '../../core/basics/dom';
import { firstNameIn } from '../../core/session';
import { calling } from '../../screens/ports';
import { playedId, replica } from '../replica/record';

/** By then the swap lock has come down, and has drawn the cover itself. */
const AFTER_SWAP_MS = 3000;

const cover = { owner: null as string | null, wait: undefined as ReturnType<typeof setTimeout> | undefined };

export const youngShows = (): boolean => !isHidden($('young'));

/**
 * The cover over every screen while a child is played. Unless forced, it never shows over the Zoi before. A call that
 * outlasts the swap to the child keeps its End button in reach: the cover comes when it is over.
 */
export function drawYoung(force = false): void {
  const { tooYoung, ownerName = '' } = replica.session;
  const owner = playedId();
  clearTimeout(cover.wait);
  if (!force && cover.owner && owner && owner !== cover.owner) {
    cover.wait = setTimeout(drawYoung, AFTER_SWAP_MS, true);
    return;
  }
  cover.owner = owner ?? cover.owner;
  setHidden($('young'), !tooYoung || calling.live());
  if (tooYoung) setText($('young-name'), firstNameIn(ownerName) || 'This Zoi');
}
