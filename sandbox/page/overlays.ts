/*
 * Puts the game's messages on top of the page. A toast signal adds a paragraph that removes itself
 * later, while the changed signal redraws the blocking screen and the open windows from the game's
 * current state. Screens and windows share one card layout and differ in their words and in what
 * closing does. A close button calls a lever on the global sandbox and leaves the card itself
 * alone, so the game's state decides what is drawn.
 */
import type { Game, Toast } from '../game/game';
import type { BlockingScreen, GameWindow } from '../game/screens';
import { byId, fill, make } from './dom';
import { glyph } from './glyphs';

type Words = [title: string, line: string];

export const SCREEN_WORDS: Record<BlockingScreen, Words> = {
  loading: ['Loading', 'Nimbla steps aside until the town is back.'],
  cutscene: ['Cutscene', 'Something cinematic is happening. Nimbla steps aside.'],
  popup: ['Message box', 'The game has a question. Nimbla steps aside.'],
  menu: ['Game menu', "The game's own menu is up. Nimbla steps aside."],
  createAZoi: ['Create a Zoi', 'Take your time. Nimbla waits as long as this lasts.'],
  guide: ['Guide box', 'A tip from the game. Nimbla stays up for it.'],
  stuckEvent: ['Stuck event', 'An unseen box holds the game. An open Nimbla says so after 20 seconds.'],
};

export const WINDOW_WORDS: Record<GameWindow, Words> = {
  zoiCard: ['Zoi card', 'Closes Nimbla when it opens over it.'],
  relationships: ['Relationship panel', 'Closes Nimbla when it opens over it.'],
  otherMod: ["Another mod's window", "Counts as covering the game's phone."],
  cheatBox: ['Cheat box', 'Never covers the phone.'],
};

export const closeButton = (onclick: () => void): HTMLElement =>
  make('button', { className: 'round close', title: 'Close', onclick }, glyph('close'));

const notice = ([title, line]: Words, close: () => void): HTMLElement =>
  make('section', { className: 'card' }, closeButton(close), make('h2', {}, title), make('p', {}, line));

/**
 * The lifetime is in seconds, so a toast with 15 stays for 15,000 ms. Each toast has its own
 * timer, which lets several stand together and leave separately.
 */
function showToast({ message, lifetime }: Toast): void {
  const toast = make('p', {}, message);
  byId('toasts').append(toast);
  setTimeout(() => toast.remove(), lifetime * 1000);
}

function draw({ screen, windows }: Game): void {
  const blocking = byId('blocking');
  blocking.hidden = !screen;
  blocking.dataset.screen = screen ?? '';
  fill(blocking, screen, () => (screen ? [notice(SCREEN_WORDS[screen], sandbox.clearScreen)] : []));
  // The names are copied into a fresh array as the key, and each card's handler keeps its own
  // name, so closing one window leaves the others open.
  fill(byId('game-windows'), [...windows], () =>
    [...windows].map((name) => notice(WINDOW_WORDS[name], () => sandbox.closeWindow(name))),
  );
}

/** The game's toasts, blocking screens and windows. */
export function installOverlays(game: Game): void {
  game.signals.toast.on(showToast);
  game.signals.changed.on(() => draw(game));
}
