/*
 * Keeps the bar over the town in step with the game. The buttons and fixed pictures are set up
 * once, and the clock and the played person are redrawn whenever the game signals a change, so
 * both stay undrawn until the first signal. The buttons only call the sandbox and leave the
 * redrawing to that signal.
 */
import type { Game } from '../game/game';
import { type Moment, timeText, type Weather } from '../world/calendar';
import { fullName } from '../world/person';
import { activityOf } from '../world/routine';
import { household, now, playedZoi, type Zoi } from '../world/world';
import { byId, fill, make, sentence } from './dom';
import { type Glyph, glyph } from './glyphs';
import { portraitOf } from './portraits';

/**
 * The type demands a pair for each kind of weather, even where day and night look the same.
 */
const WEATHER_GLYPHS: Record<Weather, [day: Glyph, night: Glyph]> = {
  Clear: ['sun', 'moon'],
  PartlyCloudy: ['cloudSun', 'moon'],
  Cloudy: ['cloud', 'cloud'],
  Rain: ['rain', 'rain'],
  Snow: ['snow', 'snow'],
};

export const dateText = ({ weekday, season, seasonDay }: Moment): string =>
  `${weekday}, ${season} ${seasonDay}`;

function showGlyph(id: string, name: Glyph): void {
  fill(byId(id), name, () => [glyph(name)]);
}

function drawClock({ world, paused }: Game): void {
  const moment = now(world);
  byId('hud-time').textContent = timeText(moment);
  byId('hud-date').textContent = `${dateText(moment)} · ${Math.round(moment.temperature)}°`;
  byId('hud-pause').title = paused ? 'Carry on' : 'Pause';
  // The second of the pair is for night, so PartlyCloudy turns from cloudSun into moon.
  showGlyph('hud-weather', WEATHER_GLYPHS[moment.weather][moment.night ? 1 : 0]);
  showGlyph('hud-pause', paused ? 'play' : 'pause');
}

const swapButton = (zoi: Zoi): HTMLElement =>
  make(
    'button',
    { title: `Play ${zoi.first}`, onclick: () => sandbox.play(zoi.id) },
    make('img', { src: portraitOf(zoi), alt: zoi.first }),
  );

function drawPlayed({ world }: Game): void {
  const played = playedZoi(world);
  // With nobody played the block is hidden and its old contents stay until somebody is.
  byId('hud-played').hidden = !played;
  if (!played) return;
  byId('hud-name').textContent = fullName(played);
  byId('hud-doing').textContent = sentence(activityOf(world, played).doing);
  const others = household(world, played.household).filter(({ id }) => id !== played.id);
  // The played person is among the facts although only the others become buttons, because the face
  // is set inside this callback and must change with them.
  fill(byId('hud-household'), [played, others], () => {
    byId<HTMLImageElement>('hud-face').src = portraitOf(played);
    return others.map(swapButton);
  });
}

export function installHud(game: Game): void {
  showGlyph('hud-skip', 'skip');
  showGlyph('phone-button', 'smartphone');
  // Reads the paused state at the click, so it reverses whatever holds then.
  byId('hud-pause').onclick = () => sandbox.pause(!game.paused);
  byId('hud-skip').onclick = () => sandbox.jumpClock(60);
  byId('phone-button').onclick = () => (game.phone.out ? sandbox.phoneAway() : sandbox.phoneOut());
  game.signals.changed.on(() => {
    drawClock(game);
    drawPlayed(game);
  });
}
