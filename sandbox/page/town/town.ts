import type { Game } from '../../game/game';
import { PLACES } from '../../world/places';
import { activityOf } from '../../world/routine';
import { everyone, now, type World, type Zoi } from '../../world/world';
import { byId, fill, make } from '../dom';
import { portraitOf } from '../portraits';
import { buildings } from './buildings';
import { lots, type Point, STREET, shopAt, standingPlace } from './lots';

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
  face.style.animationDelay = `${-zoi.id * 0.37}s`;
  return button;
}

const stateMark = (zoi: Zoi, asleep: boolean): string =>
  zoi.jailed ? '🔒' : zoi.inCar ? '🚗' : asleep ? '💤' : '';

function placePeople(world: World): void {
  const present = everyone(world).filter((zoi) => !zoi.dead);
  const faces = present.map(({ id, mood }) => [id, mood]);
  fill(byId('townsfolk'), [world.save, faces], () => present.map(figure));
  const busy = present.map((zoi) => ({ zoi, ...activityOf(world, zoi) }));
  for (const lot of lots(world.save)) {
    const there = busy.filter(({ site }) => site.id === lot.siteId);
    there.forEach(({ zoi, asleep }, index) => {
      const button = byId(`zoi-${zoi.id}`);
      moveTo(button, standingPlace(lot, index, there.length));
      button.classList.toggle('played', zoi.id === world.played);
      button.dataset.mark = stateMark(zoi, asleep);
      button.dataset.stage = zoi.stage;
    });
  }
}

function draw({ world }: Game): void {
  const { hour, weather, season } = now(world);
  const light = LIGHT.find(([until]) => hour < until)?.[1];
  Object.assign(document.body.dataset, { light, weather, season });
  const street = byId('buildings');
  if (street.dataset.save !== world.save) street.innerHTML = buildings(world.save);
  street.dataset.save = world.save;
  placePeople(world);
}

export function installTown(game: Game): void {
  byId('signs').append(...signs());
  game.signals.changed.on(() => draw(game));
}
