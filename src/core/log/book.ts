import { asText } from '../basics/text';
import { devOn } from '../build';
import { FILE_MAX, KEY, KEY_PREV, modId, storeFile } from './files';
import { withHead } from './head';
import { redact } from './redact';

export type Level = 'DEBUG' | 'INFO' | 'WARN' | 'ERROR';

const SAVE_MS = 5000;
const ERROR_SAVE_MS = 300;
const ROLL_TO = FILE_MAX * 0.6;
const WAIT_LINES = 1500;
const WAIT_LINES_SLACK = 100;
/** Their DEBUG lines reach the console only, or the files would hold a few minutes of pointer moves. */
const CHATTER = ['input', 'kb', 'json', 'looks'];
const CONSOLE = { DEBUG: 'log', INFO: 'log', WARN: 'warn', ERROR: 'error' } as const;

const emptyBook = () => ({
  /** The current file: older play sessions, then this one from `sessionAt` on. */
  lines: [] as string[],
  sessionAt: 0,
  prevText: '',
  prevDirty: false,
  /** The previous file is never stored while its stored content is unknown. */
  prevKnown: true,
  /** Nothing is stored until the old current file has been read or given up on. */
  loaded: false,
  /** Heads a file that was begun without the old one. */
  freshMarker: '',
  lastKey: '',
  repeats: 0,
  clearedAt: Number.NEGATIVE_INFINITY,
});

export const book = emptyBook();

let saveTimer: ReturnType<typeof setTimeout> | undefined;
let clockText = (): string => '';

export function setClock(clock: () => string): void {
  clockText = clock;
}

export function gameClock(): string {
  try {
    return clockText() || '';
  } catch {
    return '';
  }
}

export function timeStamp(): string {
  const game = gameClock();
  return new Date().toISOString().replace('T', ' ').slice(0, -1) + (game && ` [game ${game}]`);
}

export function write(level: Level, source: string, message: string, data?: unknown): void {
  const body = redact(message) + (data === undefined ? '' : ` | ${redact(asText(data))}`);
  const key = `${level} ${source}: ${body}`;
  if (key === book.lastKey) {
    book.repeats++;
    return;
  }
  const line = `${timeStamp()} ${key}`;
  try {
    console[CONSOLE[level]](`[Nimbla] ${line}`);
  } catch {}
  if (level === 'DEBUG' && CHATTER.includes(source) && !devOn()) return;
  if (book.repeats) book.lines.push(`    (previous line repeated ${book.repeats} more times)`);
  book.lines.push(line);
  book.lastKey = key;
  book.repeats = 0;
  if (!book.loaded && book.lines.length > WAIT_LINES + WAIT_LINES_SLACK)
    book.lines = book.lines.slice(-WAIT_LINES);
  askSave(level === 'ERROR' ? ERROR_SAVE_MS : SAVE_MS);
}

/** An ordinary line leaves a pending save alone; anything more urgent replaces it. */
export function askSave(ms: number): void {
  if (!book.loaded || (saveTimer !== undefined && ms >= SAVE_MS)) return;
  clearTimeout(saveTimer);
  saveTimer = setTimeout(save, ms);
}

/** How many of the oldest lines leave a file that has grown too long. This session's go last. */
function linesToRoll(lines: readonly string[], sessionAt: number): number {
  let size = lines.join('\n').length;
  let count = 0;
  const rollUpTo = (end: number) => {
    if (size <= FILE_MAX) return;
    while (size > ROLL_TO && count < Math.min(end, lines.length - 1))
      size -= (lines[count++]?.length ?? 0) + 1;
  };
  rollUpTo(sessionAt);
  rollUpTo(lines.length);
  return count;
}

export function setPrevious(pieces: readonly string[]): void {
  book.prevText = pieces.join('\n').slice(-FILE_MAX);
  book.prevDirty = true;
}

async function savePrevious(): Promise<void> {
  book.prevDirty = false;
  const stored = await storeFile(KEY_PREV, withHead(book.prevText));
  if (!stored) book.prevDirty = true;
}

/** Not waited for: after a store that fails, the next save writes the whole file again. */
export function save(): void {
  clearTimeout(saveTimer);
  saveTimer = undefined;
  if (!book.loaded) return;
  const rolled = book.lines.splice(0, linesToRoll(book.lines, book.sessionAt));
  if (rolled.length) {
    setPrevious(book.prevText ? [book.prevText, ...rolled] : rolled);
    book.sessionAt = Math.max(0, book.sessionAt - rolled.length);
  }
  if (!modId()) return;
  if (book.prevDirty && book.prevKnown) void savePrevious();
  void storeFile(KEY, withHead(book.lines.join('\n')));
}

export function clear(): void {
  Object.assign(book, emptyBook(), { loaded: true, clearedAt: Date.now() });
  void storeFile(KEY_PREV, '');
  void storeFile(KEY, '');
  write('INFO', 'log', 'Log cleared by player');
}
