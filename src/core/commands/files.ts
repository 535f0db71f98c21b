import type { Named, NoFields, NoParams } from './shared';

/** A key of the settings store, which is the file "<section>/<key>.cfg" in that mod's folder. */
type StoreKey = { mod_id: string | undefined; section: string; key: string };

/** One save of a playthrough. */
export interface SaveSlot extends Named {
  /** The playthrough. */
  folder?: string;
  file?: string;
  is_broken?: boolean;
  /** Compared as text: a later time is greater. */
  saved_time?: string;
}

/** The settings store, the mods, the saves and the installation. */
export interface FileCommands {
  /** Fails with "Key not found" for a key that was never written. */
  'uimod.cfg_load': { params: StoreKey; answer: { value?: string } };
  /** A refusal says "Failed to write " and the file's whole path. */
  'uimod.cfg_save': { params: StoreKey & { value: string }; answer: NoFields };
  'uimod.list': {
    params: NoParams;
    answer: { mods?: unknown[]; list?: unknown[]; uimods?: unknown[] } | unknown[] | string;
  };
  'luamod.remount': { params: { mod_id: string }; answer: NoFields | string };
  /** As text, the list begins at the first "[". The names are those of the Zoi played in each save. */
  'game.list_saves': {
    params: { include_autosave: boolean; limit: number };
    answer: { saves?: SaveSlot[]; slots?: SaveSlot[] } | SaveSlot[] | string;
  };
  /** Writes a family tree, and copies the pictures of `portrait_dir` beside it. Household 0 is everyone. */
  'gedcom.export': {
    params: { output_path: string; portrait_dir: string; household_id: number };
    answer: { portraits_copied?: number };
  };
  /** Only logged. */
  'system.get_info': { params: NoParams; answer: Record<string, unknown> };
  'system.get_paths': {
    params: NoParams;
    answer: { saved_dir?: string; log_file?: string; build_configuration?: string };
  };
}
