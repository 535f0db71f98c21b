/*
 * Guides a newcomer to the app and remembers on the game's disk that this is done. While the card
 * is visible, each changed signal rewords its step to suit the phone, until the app's panel shows.
 * Then the mark is written and the card hidden, which also silences the handler.
 */
import type { Game } from '../game/game';
import { panelShows } from '../game/smartphone';
import { playedZoi } from '../world/world';
import { byId, fill, make } from './dom';

const WELCOMED = 'welcomed';
const PHONE_OUT_AFTER_MS = 600;

function nextStep({ world, phone }: Game): (Node | string)[] {
  const who = `You are ${playedZoi(world)?.first ?? 'just visiting'}. `;
  return phone.out
    ? [who, 'Tap ', make('b', {}, 'Nimbla'), ' on the phone to begin.']
    : [who, 'Take your ', make('b', {}, 'phone'), ' out with the button in the corner.'];
}

/** Until somebody has opened the app once, the phone comes out by itself and a card says what to do. */
export function installWelcome(game: Game): void {
  if (game.disk.read(WELCOMED)) return;
  const card = byId('welcome');
  const show = (on: boolean): void => {
    card.hidden = !on;
    document.body.classList.toggle('welcoming', on);
  };
  game.signals.changed.on(() => {
    if (card.hidden) return;
    if (panelShows(game.view.rect)) {
      game.disk.write(WELCOMED, 'yes');
      show(false);
    } else fill(byId('welcome-step'), [game.world.played, game.phone.out], () => nextStep(game));
  });
  // The card is shown before the phone is taken out, because the handler above ignores changes
  // while the card is hidden.
  setTimeout(() => {
    show(true);
    sandbox.phoneOut();
  }, PHONE_OUT_AFTER_MS);
}
