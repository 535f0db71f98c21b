/*
 * Draws the town and everybody alive in it. Signs are placed once, while each changed signal
 * updates the light, weather and season on the body, the buildings and the people. People take two
 * passes: first their picture buttons are provided, then each is moved to a spot on the lot where
 * their activity puts them and given its mark. Movement therefore needs no new portrait.
 */
import type { Game } from '../../game/game';
import { PLACES } from '../../world/places';
import { type Activity, activityOf } from '../../world/routine';
import { everyone, isHurt, now, type Zoi } from '../../world/world';
import { byId, fill, make } from '../dom';
import { portraitOf } from '../portraits';
import { buildings } from './buildings';
import { lots, type Point, STREET, shopAt, standingPlace } from './lots';

/**
 * The hours are exclusive upper limits in rising order, and the first one above the current hour
 * wins: 5 is dawn, 18 is dusk and 20 is night. Night appears twice because it spans midnight.
 */
const LIGHT: [until: number, name: string][] = [
  [5, 'night'],
  [8, 'dawn'],
  [18, 'day'],
  [20, 'dusk'],
  [24, 'night'],
];

const SIGN_HEIGHT = 86;

const moveTo = ({ style }: HTMLElement, [x, y]: Point): void =>
  void style.setProperty('translate', `${x}px ${y}px`);

function signs(): HTMLElement[] {
  return STREET.map((shop) => {
    const sign = make('span', {}, PLACES[shop].name);
    const [x, y] = shopAt(shop);
    // Lifts the sign from the shop's ground line: the school stands at 135, 722, so its sign goes
    // to 135, 636.
    moveTo(sign, [x, y - SIGN_HEIGHT]);
    return sign;
  });
}

function figure(zoi: Zoi): HTMLElement {
  const face = make('img', { src: portraitOf(zoi), alt: '' });
  const button = make(
    'button',
    { id: `zoi-${zoi.id}`, value: String(zoi.id) },
    face,
    make('span', {}, zoi.first),
  );
  // A negative delay starts the animation partway through, so people do not move in unison. Id 3
  // begins 1.11 seconds in.
  face.style.animationDelay = `${-zoi.id * 0.37}s`;
  return button;
}

/** The first that holds. */
const MARKS: [mark: string, holds: (zoi: Zoi & Activity, game: Game) => unknown][] = [
  ['🔒', ({ jailed }) => jailed],
  ['🚗', ({ inCar }) => inCar],
  ['📱', ({ id }, { phonesOut }) => phonesOut.has(id)],
  ['💤', ({ asleep }) => asleep],
  ['🤕', (zoi, { world }) => isHurt(world, zoi)],
];

function placePeople(game: Game): void {
  const { world } = game;
  const present = everyone(world).filter((zoi) => !zoi.dead);
  const faces = present.map(({ id, mood }) => [id, mood]);
  // The key holds what the pictures depend on, the save and each id with its mood. This has to
  // come before the loop below, which looks the buttons up by id.
  fill(byId('townsfolk'), [world.save, faces], () => present.map(figure));
  const placed = present.map((zoi) => ({ ...zoi, ...activityOf(world, zoi) }));
  for (const lot of lots(world.save)) {
    // Index and count come from this lot's own visitors, so the rows stay centred when somebody
    // arrives or leaves.
    const there = placed.filter(({ site }) => site.id === lot.siteId);
    there.forEach((zoi, index) => {
      const button = byId(`zoi-${zoi.id}`);
      moveTo(button, standingPlace(lot, index, there.length));
      button.classList.toggle('played', zoi.id === world.played);
      button.dataset.mark = MARKS.find(([, holds]) => holds(zoi, game))?.[0] ?? '';
      button.dataset.stage = zoi.stage;
    });
  }
}

function draw(game: Game): void {
  const { world } = game;
  const { hour, weather, season } = now(world);
  const light = LIGHT.find(([until]) => hour < until)?.[1];
  Object.assign(document.body.dataset, { light, weather, season });
  const street = byId('buildings');
  // The markup depends on the save alone, so it is rebuilt only when the save differs from the one
  // noted on the element.
  if (street.dataset.save !== world.save) street.innerHTML = buildings(world.save);
  street.dataset.save = world.save;
  placePeople(game);
}

export function installTown(game: Game): void {
  byId('signs').append(...signs());
  game.signals.changed.on(() => draw(game));
}
