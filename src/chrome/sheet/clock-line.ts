import { clockText } from '../../chatkit/thread/rules/clock';
import { $, el } from '../../core/basics/dom';
import { nowLabel } from '../../core/clock';
import { clock } from '../../core/session';

/** The game's weather names, and the words shown for them. */
const WEATHER: Record<string, string> = {
  Clear: 'Clear',
  Sun: 'Sunny',
  Sunny: 'Sunny',
  Cloud: 'Cloudy',
  Cloudy: 'Cloudy',
  Rain: 'Rain',
  Rainy: 'Rain',
  Snow: 'Snow',
  Snowy: 'Snow',
  Storm: 'Storm',
  Thunder: 'Storm',
  Fog: 'Fog',
  Foggy: 'Fog',
  Wind: 'Windy',
};

/** "Partly Cloudy, 20°", without whichever of the two is unknown. */
export function weatherLine(weather: string, temperature: number | null, between = ', '): string {
  const word = WEATHER[weather] ?? weather.replace(/([a-z])([A-Z])/g, '$1 $2');
  return [word, temperature === null ? '' : `${Math.round(temperature)}°`].filter(Boolean).join(between);
}

let written = '';

/** Writes the large clock and its date line on the lock and on the start-up cover, when either has changed. */
export function fillLockTop(): void {
  const now = nowLabel();
  const time = clockText(now, true);
  const amPm = clockText(now)
    .replace(/\d{1,2}:\d{2}/, '')
    .trim();
  const date = [clock.day_of_week, weatherLine(clock.weather, clock.temperature)].filter(Boolean).join(' · ');
  const key = [time, amPm, date].join('|');
  if (key === written && $('lock-time').textContent) return;
  written = key;
  // Only the game has the cover.
  for (const sheet of ['lock', 'boot'].filter((id) => document.getElementById(id))) {
    $(`${sheet}-time`).textContent = time;
    if (amPm) $(`${sheet}-time`).append(el('span', 'lock-ampm', amPm));
    $(`${sheet}-date`).textContent = date.toUpperCase();
  }
}
