import { $, setHidden, setText } from '../../core/basics/dom';
import { firstWord } from '../../core/basics/text';
import { playedId, replica } from '../replica/record';

/** By then the swap lock has come down, and has drawn the cover itself. */
const AFTER_SWAP_MS = 3000;

const cover = { owner: null as string | null, wait: undefined as ReturnType<typeof setTimeout> | undefined };

/** The cover over every screen while a child is played. Unless forced, it never shows over the Zoi before. */
export function drawYoung(force = false): void {
  const { tooYoung, ownerName = '' } = replica.session;
  const owner = playedId();
  clearTimeout(cover.wait);
  if (!force && cover.owner && owner && owner !== cover.owner) {
    cover.wait = setTimeout(drawYoung, AFTER_SWAP_MS, true);
    return;
  }
  cover.owner = owner ?? cover.owner;
  setHidden($('young'), !tooYoung);
  if (tooYoung) setText($('young-name'), firstWord(ownerName) || 'This Zoi');
}
