import { clockText } from '../../chatkit/thread/rules/clock';
import { oneLine } from '../../chatkit/words';
import { weatherLine } from '../../chrome/sheet/clock-line';
import { cutAt } from '../../core/basics/text';
import { nowLabel } from '../../core/clock';
import { clock } from '../../core/session';

const LOOSE_END = /[\s,.;:!-]+$/;

/** At most `max` characters, cut at the end of a word unless that would lose half of them. */
export function hubClip(text: string, max: number): string {
  const line = oneLine(text);
  if (line.length <= max) return line;
  const cut = cutAt(line, max - 1);
  const wordEnd = cut.lastIndexOf(' ');
  return `${(wordEnd > max / 2 ? cut.slice(0, wordEnd) : cut).replace(LOOSE_END, '')}…`;
}

/** "TUE · 7:40 PM · CLEAR 18° · FALL", of which the clock may know only a part. */
export function hubStatusLine(): string {
  const parts = [
    clock.day_of_week.slice(0, 3),
    clock.hour !== null && clockText(nowLabel()),
    weatherLine(clock.weather, clock.temperature, ' '),
    clock.season,
  ];
  return parts.filter(Boolean).join(' · ').toUpperCase();
}
