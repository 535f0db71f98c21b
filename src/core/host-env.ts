import { port } from './port';
import { services } from './services';

export type Params = Record<string, unknown>;

/** The mod's data inside the loaded game save. A room that keeps something there adds its key with `declare module`. */
export interface SaveState {
  hcSaveId?: string;
}

/** What the game's UI-mod scripts (or the phone app's boot module) offer the page. */
export interface ModHost {
  MOD_ID: string;
  APP_NAME: string;
  root: HTMLElement;
  content: HTMLElement;
  /** A new object for each loaded save. */
  state: SaveState;
  save(): unknown;
  cli(command: string, params: Params): unknown;
  /** Grows at every real load; household switches and restores leave it. */
  loadSeq?(): number;
  stateReady?(): boolean;
}

export interface GameEvent {
  type: string;
  event: string;
  params?: unknown;
}

export interface GameHost {
  cli?: { execute(command: string, params: Params): unknown; __hcGated?: boolean };
  /** Present when the save's state will be delivered. */
  saveState?: unknown;
  view?: { setContentRect?(x: number, y: number, w: number, h: number): void; hover?(on: boolean): void };
  trigger?: { onActivated?(listener: (event: GameEvent) => void): void };
}

export interface ViewEngine {
  call(name: string, ...args: unknown[]): unknown;
  __hcKb?: boolean;
}

export interface Host {
  wf?: ModHost;
  inzoi?: GameHost;
  engine?: ViewEngine;
  /** Called after each load, restore or household switch; each listener calls the one it found first. */
  _onStateLoaded?: (state: SaveState) => void;
}

/** The host's own globals, looked up at each use. */
export const host = globalThis as Host;

export const IN_GAME = host.engine !== undefined;
export const REMOTE = Boolean(services.HalcyraRemote);
/** Neither host: a plain browser, for checking layouts. */
export const PREVIEW = !IN_GAME && !REMOTE;

/** Joined by the log, which itself stands on the host. */
export const hostTrouble = port({ notKept(_what: string, _error: unknown): void {} });

const stateWithoutHost: SaveState = {};

export const saveState = (): SaveState => host.wf?.state ?? stateWithoutHost;

/** Writes the mod's data into the game save. After a failure the change goes with the next save. */
export function saveGame(): void {
  const failed = (error: unknown) => hostTrouble.notKept('the game save', error);
  try {
    Promise.resolve(host.wf?.save()).catch(failed);
  } catch (error) {
    failed(error);
  }
}

export function gameLoadSeq(): number {
  try {
    return Number(host.wf?.loadSeq?.()) || 0;
  } catch {
    return 0;
  }
}

/** The web view's local storage, which may be full or switched off: a failure reads as nothing stored. */
export const device = {
  get(key: string): string | null {
    try {
      return localStorage.getItem(key);
    } catch {
      return null;
    }
  },
  /** False when the value was not kept. */
  set(key: string, value: string): boolean {
    try {
      localStorage.setItem(key, value);
      return true;
    } catch (error) {
      hostTrouble.notKept("the device's storage", error);
      return false;
    }
  },
  /** Stored values outlive builds: check the fields before trusting them. */
  getJson<T>(key: string): Partial<T> | null {
    try {
      return JSON.parse(device.get(key) ?? 'null');
    } catch {
      return null;
    }
  },
  setJson: (key: string, value: unknown): boolean => device.set(key, JSON.stringify(value)),
};
