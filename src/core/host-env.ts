import { port } from './port';

export type Params = Record<string, unknown>;

/** The mod's data inside the loaded game save. A module that keeps something there adds its key with `declare module`. */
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
  /** Set by the phone app's boot module before anything else loads. */
  HalcyraRemote?: boolean;
  /** Called after each load, restore or household switch; each listener calls the one it found first. */
  _onStateLoaded?: (state: SaveState) => void;
}

/** The host's own globals, looked up at each use. */
export const host = globalThis as Host;

export const IN_GAME = host.engine !== undefined;
/** The phone app. An entry installs what differs between the hosts, so this is rarely the thing to ask. */
export const REMOTE = host.HalcyraRemote === true;
/** Neither host: a plain browser, for checking layouts. */
export const PREVIEW = !IN_GAME && !REMOTE;

/** Reports a failed write to the log. The log imports this file, so this file cannot import the log. */
export const hostTrouble = port('failed writes', 'both', {
  notKept(_what: string, _error: unknown): void {},
});

/** What is stored and can be fetched again makes room for what cannot. */
export const fullStorage = port('a full storage', 'phone', {
  /** False when there is no more to give up. */
  makeRoom: (_forKey: string): boolean => false,
});

const stateWithoutHost: SaveState = {};

export const saveState = (): SaveState => host.wf?.state ?? stateWithoutHost;

const hostPromisesData = (): boolean => Boolean(host.inzoi?.saveState);

/** The load that the record is of. Null while an empty one only stands in for the data that the host has promised. */
let recordOf = hostPromisesData() && Object.keys(saveState()).length === 0 ? null : gameLoadSeq();

export function saveHandedOver(): void {
  recordOf = gameLoadSeq();
}

/** No data has come, so an empty record is a new save's own, handed over before the page listened. */
export function takeEmptyRecord(): void {
  recordOf ??= gameLoadSeq();
}

/** Whether the record is the loaded save's own. What is written before that replaces all that the save holds. */
export const saveRead = (): boolean =>
  host.wf?.stateReady?.() ?? (!hostPromisesData() || recordOf === gameLoadSeq());

/** Writes the mod's data into the game save, once it has been read. After a failure the change goes with the next save. */
export function saveGame(): void {
  if (!saveRead()) return;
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
      if (fullStorage.makeRoom(key)) return device.set(key, value);
      hostTrouble.notKept("the device's storage", error);
      return false;
    }
  },
  /** False when the value may still be there. */
  remove(key: string): boolean {
    try {
      localStorage.removeItem(key);
      return true;
    } catch {
      return false;
    }
  },
  keys(): string[] {
    try {
      return Array.from({ length: localStorage.length }, (_, place) => localStorage.key(place) ?? '');
    } catch {
      return [];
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
