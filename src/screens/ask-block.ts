import { askConfirm } from '../chrome/dialogs/confirm';
import { firstName } from '../conversations/names';
import { samePlayed } from '../core/async';
import { isZoi } from '../core/basics/text';
import { door } from '../core/door';
import { ownerFirst } from '../core/session';

/** Only in the game, and only somebody who has a phone. */
export const canBlock = (id: string): boolean =>
  door.threads.block !== undefined && isZoi(id) && !door.people.tooYoung(id);

/** Asks the player whether the played Zoi blocks that Zoi. `then` runs once they have. */
export function askBlock(id: string, then?: () => void): void {
  const first = firstName(door.threads.get(id), id);
  const samePhone = samePlayed();
  askConfirm({
    title: `Block ${first}?`,
    icon: 'icons/block-slash-danger.svg',
    msg: `${first} will not be able to text or call ${ownerFirst()}. Plans with ${first} are called off. ${first} will remember it. You can unblock any time.`,
    yes: 'Block',
    onYes() {
      if (!samePhone()) return;
      door.threads.block?.(id);
      then?.();
    },
  });
}
