import { BUILD, BUILD_NO, devOn, EDITION, QB, SHIPPING, VERSION } from '../build';
import { book, clear, gameClock, type Level, save, setClock, write } from './book';
import { pasteText } from './copy';
import { folder } from './files';
import { redact } from './redact';

const at = (level: Level) => (source: string, message: string, data?: unknown) =>
  write(level, source, message, data);

/** The troubleshooting log, published as `HalcyraLog`. Callers never redact: every text passes `redact` here. */
export const log = {
  debug: at('DEBUG'),
  info: at('INFO'),
  warn: at('WARN'),
  error: at('ERROR'),
  setClock,
  gameClock,
  text: pasteText,
  clear,
  clearedAt: (): number => book.clearedAt,
  flush: save,
  folder,
  modsFolder: () => String.raw`%USERPROFILE%\Documents\inZOI\Mods`,
  redact,
  SHIPPING,
  EDITION,
  QB,
  BUILD,
  BUILD_NO,
  VERSION,
  /** Whether prompts, raw replies and chat text may enter the log: never in a shipped build. */
  chatTextOn: devOn,
};
