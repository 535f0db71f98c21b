import type { AskAny } from '../../commands';

/** Where the middle of the round frame sits on a picture (0 to 1 across and down), and how far in (1 = the whole short side). */
export interface Crop {
  x: number;
  y: number;
  z: number;
}

export type EditorParts = Record<'stage' | 'track' | 'fill' | 'knob' | 'minus' | 'plus', HTMLElement> & {
  picture: HTMLImageElement;
  /** The round frame's width in pixels. */
  frame: number;
};

export interface PhotoEditor {
  open(width: number, height: number, crop?: Crop | null): void;
  shut(): void;
  crop(): Crop;
}

/** Photos that are a picture file in the app's folder, and a crop. */
export interface PhotoFitBrain {
  /** Whether a Base64 JPEG has its end. */
  whole?(jpeg: string): boolean;
  /** The text that is stored for such a photo. */
  value?(key: string, crop: Crop): string;
  parse?(value: string): { key: string; crop: Crop } | null;
  address?(value: string): string | null;
  read?(address: string): { file: string; crop?: Crop } | null;
  /** Draws a chosen photo with its own move and zoom; `clear` takes those off the element again. */
  show?(image: HTMLImageElement, address: string): void;
  clear?(image: HTMLImageElement): void;
  editor?(parts: EditorParts): PhotoEditor;
}

export type PickFailure =
  | 'no_plane'
  | 'save_changed'
  | 'no_reach'
  | 'off_lot'
  | 'no_folder'
  | 'no_copy'
  | 'no_window'
  | 'none'
  | 'paused';

export interface PhotoPicker {
  busy(): boolean;
  /** Opens the game's file window. */
  chooseLocal(told: {
    waiting(): void;
    landed(key: string): void;
  }): Promise<{ ok: true; src: string } | { ok: false; why: PickFailure }>;
  /** Removes a photo plane that a crash left behind. */
  sweep(): unknown;
  /** Makes the picture again from the game's own copy, when it is missing. */
  ensure(key: string): unknown;
}

export interface PhotoPickBrain {
  create(needs: {
    call: AskAny;
    appRoot(): Promise<string | null>;
    dataRoot(): Promise<string | null>;
    modId: string;
    log(level: 'debug' | 'info' | 'warn' | 'error', message: string, data?: unknown): void;
    front(ms: number): void;
    owner(): string | null;
    /** A picture file was made. */
    made(): void;
    load(): number;
    /** Places the surface that the game's file window puts a picture on. */
    plane(owner: string): unknown;
  }): PhotoPicker;
}
