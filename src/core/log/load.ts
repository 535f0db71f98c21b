import { askSave, book, setPrevious, timeStamp, write } from './book';
import { KEY, KEY_PREV, readFile } from './files';
import { sessionMarker } from './head';

const LOAD_WAIT_MS = 15_000;
const LOAD_FAST_TRIES = 8;
const LOAD_SAVE_MS = 1000;

const load = { tries: 0, previousSeen: null as string | null, lateUsed: false };

const warn = (message: string) => write('WARN', 'log', message);

function open(
  previous: string | null,
  start: Pick<typeof book, 'lines' | 'sessionAt' | 'freshMarker'>,
): void {
  Object.assign(book, start, { loaded: true, prevKnown: previous !== null, prevText: previous ?? '' });
}

function continueOldFile(current: string, previous: string | null): void {
  const old = current ? current.split('\n') : [];
  open(previous, {
    lines: [...old, '', sessionMarker(), ...book.lines],
    sessionAt: old.length,
    freshMarker: '',
  });
  if (previous === null) warn('the previous log file could not be read; it is left alone this session');
  askSave(LOAD_SAVE_MS);
}

function startFreshFile(): void {
  const freshMarker = sessionMarker(`, ${timeStamp()} (a fresh file: the old one could not be read)`);
  open(load.previousSeen, { lines: [freshMarker, ...book.lines], sessionAt: 0, freshMarker });
  warn(
    `the old log file could not be read in ${load.tries} tries; this session is written to a fresh file, ` +
      'and the old lines go to the previous file if they still come',
  );
  askSave(LOAD_SAVE_MS);
}

/** The previous file with the old lines in their place: after what is older, before this play session. */
function withOldLines(old: string, previous: string | null): string[] {
  const { prevText, freshMarker } = book;
  if (!book.prevKnown && previous !== null) return [previous, old, prevText];
  if (book.lines.includes(freshMarker)) return [prevText, old];
  const sessionAt = Math.max(0, prevText.indexOf(freshMarker));
  return [prevText.slice(0, sessionAt), old, prevText.slice(sessionAt)];
}

function takeLateAnswer(old: string | null, previous: string | null): void {
  if (!book.freshMarker || load.lateUsed || old === null) return;
  load.lateUsed = true;
  // The read may have found this session's own fresh file.
  if (!old.trim() || old.includes(book.freshMarker)) return;
  const pieces = withOldLines(old, previous).map((piece) => piece.replace(/\n+$/, ''));
  setPrevious(pieces.filter((piece) => piece.trim()));
  book.prevKnown ||= previous !== null;
  if (book.prevKnown)
    write('INFO', 'log', 'the old log file came late; its lines are kept in the previous file');
  else
    warn(
      'the old log file came late, but the previous file could not be read: the old lines are in the copied log only',
    );
  askSave(LOAD_SAVE_MS);
}

function tryFailed(): void {
  if (book.loaded) return;
  if (load.tries === 1) {
    warn('the old log file has not been read yet; this session is kept in memory and written once it is');
  }
  if (load.tries >= LOAD_FAST_TRIES) startFreshFile();
  else setTimeout(() => book.loaded || loadOldFiles(), LOAD_WAIT_MS);
}

/** Reads the two stored files, so that this play session is written after them and never over them. */
export async function loadOldFiles(): Promise<void> {
  load.tries++;
  let gaveUp = false;
  const giveUp = setTimeout(() => {
    gaveUp = true;
    tryFailed();
  }, LOAD_WAIT_MS);
  const [current, previous] = await Promise.all([readFile(KEY), readFile(KEY_PREV)]);
  clearTimeout(giveUp);
  if (book.loaded) return takeLateAnswer(current, previous);
  load.previousSeen = previous ?? load.previousSeen;
  if (current !== null) continueOldFile(current, previous);
  else if (!gaveUp) tryFailed();
}
