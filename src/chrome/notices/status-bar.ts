import { isHidden, setHidden } from '../../core/basics/dom';
import { clamp } from '../../core/basics/numbers';
import { gameAway, gameBack } from '../../core/lifecycle';
import { publish } from '../../core/services';

const TONES = ['info', 'warn', 'limit'] as const;
type Tone = (typeof TONES)[number];

export const GAME_AWAY = 'The game is not answering right now';

const UNMEASURED_WIDTH = 360;
/** The padding on both sides, the dot and its gap. */
const TAKEN_WIDTH = 38;
const TYPE_PX = { usual: 11, least: 8 };
/** A letter's width as a share of the type size. */
const LETTER_WIDTH = 0.58;

/** Below an AI service that is down: texts still get answers without the game. */
const GAME_AWAY_PRIORITY = 26;

interface Line {
  text: string;
  tone: Tone;
  prio: number;
}

/** By reporter, in the order they were first put up. */
const lines = new Map<string, Line>();

/** Counted from the letters: the game's view does not measure an unwrapped line reliably. */
export function fittingSize(letters: number, room: number): number {
  const size = Math.floor((2 * room) / (letters * LETTER_WIDTH)) / 2;
  return clamp(size, TYPE_PX.least, TYPE_PX.usual);
}

function topLine(): Line | undefined {
  let top: Line | undefined;
  for (const line of lines.values()) if (!top || line.prio > top.prio) top = line;
  return top;
}

function pageParts() {
  const [bar, words] = [document.getElementById('status-bar'), document.getElementById('status-text')];
  return bar && words && { bar, words };
}

function redraw(): void {
  const parts = pageParts();
  if (!parts) return;
  const { bar, words } = parts;
  const line = topLine();
  document.documentElement.classList.toggle('hc-status', line !== undefined);
  words.textContent = line?.text ?? '';
  if (!line) {
    setHidden(bar, true);
    return;
  }
  bar.className = `tone-${line.tone}`;
  const room = (bar.offsetWidth || UNMEASURED_WIDTH) - TAKEN_WIDTH;
  words.style.fontSize = `${fittingSize(line.text.length, room)}px`;
  words.style.maxWidth = `${room}px`;
}

function clear(id: string): void {
  if (lines.delete(id)) redraw();
}

/** Puts up or replaces the reporter's line. Repeating it costs nothing, so report as often as you like. */
function set(id: string, text: string, tone?: string, prio?: number): void {
  if (!text) {
    clear(id);
    return;
  }
  const line = { text, tone: TONES.find((known) => known === tone) ?? 'info', prio: Number(prio) || 0 };
  const old = lines.get(id);
  if (old?.text === line.text && old.tone === line.tone && old.prio === line.prio) return;
  lines.set(id, line);
  redraw();
}

function text(): string {
  const parts = pageParts();
  return parts && !isHidden(parts.bar) ? (parts.words.textContent ?? '') : '';
}

/** The slim bar that says what is not working right now: the line of the highest priority, of all who report. */
export const statusBar = { set, clear, text, redraw };

declare module '../../core/services' {
  interface Services {
    HalcyraStatus: typeof statusBar;
  }
}

export function installStatusBar(): void {
  publish('HalcyraStatus', statusBar);
  gameAway.on('tell the player', () => set('game', GAME_AWAY, 'info', GAME_AWAY_PRIORITY));
  gameBack.on('take the notice down', () => clear('game'));
}
