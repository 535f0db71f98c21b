import { byId } from './dom';

/** Escape closes what the player has opened over the town: the levers, and somebody's card. */
export function installEscape(): void {
  addEventListener('keydown', ({ key }) => {
    if (key !== 'Escape') return;
    if (!byId('drawer').hidden) byId('levers-button').click();
    byId('person-card').querySelector<HTMLElement>('.close')?.click();
  });
}
