import type { NoFields, NoParams } from './shared';

/** What holds the game's screen, if anything does. */
export interface BlockingReport {
  blocked?: boolean;
  loading?: boolean;
  cat_talk?: boolean;
  primary_kind?: string;
  primary_detail?: string;
  input_block_ui_type?: string;
  pause_reasons?: string[];
  popup_count?: number;
}

export interface GameWindow {
  ui_type?: string;
  /** The instance name. Some windows give `name` or `id` instead. */
  window?: string;
  name?: string;
  id?: string;
  layer?: string;
  z_order?: number;
  occluded?: boolean;
  counts?: { nodes?: number; interactive?: number; scrollables?: number };
}

export interface WindowReport {
  windows?: GameWindow[];
  screen?: [width: number, height: number];
  dpi_scale?: number;
  blocking?: BlockingReport;
}

/** One of the game's own widgets, as a search gives it. */
export interface Widget {
  /** The widget's path. */
  ref?: string;
  /** In screen pixels. */
  rect?: readonly [x: number, y: number, width: number, height: number];
  text?: string;
}

/** The game's own interface. */
export interface UiCommands {
  'ui.list_windows': { params: NoParams; answer: WindowReport };
  'ui.get_blocking': { params: NoParams; answer: BlockingReport };
  /** As text, the list begins at the first "[". */
  'ui.find': {
    params: { name?: string; text?: string; window?: string | null; limit: number };
    answer: { matches?: Widget[] } | Widget[] | string;
  };
  'ui.click': { params: { ref: string; force: boolean }; answer: NoFields };
  /** `lifetime` is in seconds. */
  'toast.show': { params: { message: string; lifetime?: number }; answer: NoFields };
  'clipboard.copy': { params: { text: string }; answer: NoFields };
}
