import type { GameEvent, Params } from '../../src/core/host-env';
import { SAVES, type SaveName } from '../world/saves';
import { newWorld, type World } from '../world/world';
import { type Disk, openDisk, readJson } from './disk';
import type { Fault } from './faults';
import type { BlockingScreen, GameWindow } from './screens';
import { type SettingsStore, settingsStore } from './settings-store';
import { type Signal, signal } from './signal';
import { newSmartphone, type Rect, type Smartphone } from './smartphone';

export interface SentCommand {
  command: string;
  params: Params;
  /** Real time. */
  at: number;
  outcome: 'waiting' | 'answered' | 'refused' | 'unanswered';
}

export interface Toast {
  message: string;
  /** In seconds. */
  lifetime: number;
}

/** The running game. It knows no page: the page draws it, and the mod host in the app's frame talks to it. */
export interface Game {
  disk: Disk;
  settings: SettingsStore;
  world: World;
  /** Grows at every real load. */
  loadSeq: number;
  paused: boolean;
  /** Time stands still although the game is not paused. */
  clockHeld: boolean;
  /** Nobody starts a chat of their own accord. */
  hushed: boolean;
  phone: Smartphone;
  /** The ids of those who have their own phone in their hands. */
  phonesOut: Set<number>;
  lua: { running: boolean; session: string; taps: number; tick: number };
  screen: BlockingScreen | null;
  windows: Set<GameWindow>;
  /** What the played Zoi was told to do: the first one plays, the rest wait. */
  interactions: string[];
  /** The mod's view: where it is drawn and takes clicks, and whether it has the keyboard. */
  view: { rect: Rect; keyboard: boolean; hasState: boolean };
  /** How many portraits each exported folder holds. */
  exported: Map<string, number>;
  faults: Fault[];
  sent: SentCommand[];
  toasts: Toast[];
  clipboard: string;
  signals: {
    /** Something that the page shows is different now. */
    changed: Signal<void>;
    /** The mod should write its data into the save. */
    saving: Signal<void>;
    /** The mod's data must be read again: after a load, a restore or a household switch. */
    stateLoaded: Signal<void>;
    event: Signal<GameEvent>;
    toast: Signal<Toast>;
    copied: Signal<string>;
  };
}

const LAST_SAVE = 'last-save';
const worldFile = (save: SaveName): string => `saves/${save}/world`;
const modFile = (save: SaveName): string => `saves/${save}/mod`;

const readWorld = (disk: Disk, save: SaveName): World => ({
  ...newWorld(save),
  ...readJson<World>(disk, worldFile(save)),
});

/** Carries on with the save that was played last. */
export function createGame(disk: Disk = openDisk()): Game {
  const last = disk.read(LAST_SAVE) ?? '';
  return {
    disk,
    settings: settingsStore(disk, openDisk()),
    world: readWorld(disk, last in SAVES ? (last as SaveName) : 'park'),
    loadSeq: 1,
    paused: false,
    clockHeld: false,
    hushed: false,
    phone: newSmartphone(),
    phonesOut: new Set(),
    lua: { running: false, session: '', taps: 0, tick: 0 },
    screen: null,
    windows: new Set(),
    interactions: [],
    view: { rect: [0, 0, 0, 0], keyboard: false, hasState: false },
    exported: new Map(),
    faults: [],
    sent: [],
    toasts: [],
    clipboard: '',
    signals: {
      changed: signal(),
      saving: signal(),
      stateLoaded: signal(),
      event: signal(),
      toast: signal(),
      copied: signal(),
    },
  };
}

/** Call it after changing the world: the game saves as it goes. */
export function worldChanged(game: Game): void {
  game.disk.write(worldFile(game.world.save), JSON.stringify(game.world));
  game.signals.changed.emit();
}

/** The mod's data in a save, as JSON. */
export const readModState = (game: Game, save = game.world.save): string =>
  game.disk.read(modFile(save)) ?? JSON.stringify({ convos: SAVES[save].chats() });

export function writeModState(game: Game, json: string, save = game.world.save): void {
  game.disk.write(modFile(save), json);
}

/** Whatever the mod had not saved is lost, as in any game. */
export function loadSave(game: Game, save: SaveName): void {
  game.world = readWorld(game.disk, save);
  game.loadSeq += 1;
  game.interactions = [];
  game.disk.write(LAST_SAVE, save);
  game.signals.stateLoaded.emit();
  game.signals.changed.emit();
}

export function showToast(game: Game, toast: Toast): void {
  game.toasts.push(toast);
  game.signals.toast.emit(toast);
}
