import { isRecord, pad2 } from '../../../core/basics/text';
import { device } from '../../../core/host-env';

/** How the game writes a time. Stored times stay "HH:MM"; only what is shown follows this. */
interface ClockFormat {
  h12: boolean;
  /** The hour has a leading zero. */
  pad: boolean;
  am: string;
  pm: string;
  /** The word stands before the time. */
  before: boolean;
}

/** One of a pair names the other half of the day too, before the game has shown it. */
const HALF_DAYS = [
  ['AM', 'PM'],
  ['오전', '오후'],
  ['午前', '午後'],
  ['上午', '下午'],
  ['ص', 'م'],
  ['ÖÖ', 'ÖS'],
];

const STORAGE_KEY = 'hc_clock';
const DEFAULT_FORMAT: ClockFormat = { h12: true, pad: false, am: 'AM', pm: 'PM', before: false };
/** When the shown minutes differ from the game's by more than this, the clock moved between the two readings. */
const MINUTES_OFF_MAX = 5;

let held: ClockFormat | null = null;

const on12 = (hour: number): number => hour % 12 || 12;

export function loadClockFormat(): void {
  const stored = device.getJson<ClockFormat>(STORAGE_KEY);
  held = isRecord(stored) ? { ...DEFAULT_FORMAT, ...stored } : null;
}

/** For a host that never sees the game's status bar. It is not stored. */
export function defaultClock(h12 = true): void {
  held ??= h12 ? DEFAULT_FORMAT : { ...DEFAULT_FORMAT, h12, pad: true };
}

function wordsFor(shown: string, hour: number): Partial<ClockFormat> {
  const [am, pm] = HALF_DAYS.find((pair) => pair.includes(shown)) ?? [];
  return am && pm ? { am, pm } : { [hour < 12 ? 'am' : 'pm']: shown };
}

/** The format that `text` shows the game's time in, or null when this reading cannot tell. */
function formatOf(text: string, hour: number, minute?: number | null): ClockFormat | null {
  const read = /^([\s\S]*?)(\d{1,2}):(\d{2})([\s\S]*)$/.exec(text);
  if (!read) return null;
  const [, before = '', digits = '', minutes, after = ''] = read;
  if (typeof minute === 'number' && Math.abs(Number(minutes) - minute) > MINUTES_OFF_MAX) return null;

  const h12 = Number(digits) === on12(hour);
  const h24 = Number(digits) === hour;
  const { am, pm } = held ?? DEFAULT_FORMAT;
  const format = { h12, pad: digits.length === 2, am, pm, before: before.trim() !== '' };
  const word = before.trim() || after.trim();
  if (word) return h12 ? { ...format, ...wordsFor(word, hour) } : null;
  return h12 === h24 ? null : format;
}

/** Learns from a time as the game shows it and the game clock at that moment; true when the format changed. */
export function learnClock(text: string | null, hour: number | null, minute?: number | null): boolean {
  const learned = typeof hour === 'number' ? formatOf(text ?? '', hour, minute) : null;
  if (!learned || JSON.stringify(learned) === JSON.stringify(held)) return false;
  held = learned;
  device.setJson(STORAGE_KEY, learned);
  return true;
}

/** A stored "HH:MM" as the game would show it; `bare` like its home clock, without AM or PM. */
export function clockText(hhmm: string | null | undefined, bare = false): string {
  const read = /^(\d{1,2}):(\d{2})$/.exec(hhmm ?? '');
  if (!read || !held) return hhmm ?? '';
  const hour = Number(read[1]);
  const shown = held.h12 ? on12(hour) : hour;
  const time = `${held.pad && !(bare && held.h12) ? pad2(shown) : shown}:${read[2]}`;
  if (bare || !held.h12) return time;
  const word = hour < 12 ? held.am : held.pm;
  return held.before ? `${word} ${time}` : `${time} ${word}`;
}
