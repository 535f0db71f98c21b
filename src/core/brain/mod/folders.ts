import type { Ask } from '../../commands';
import type { Backups } from './backups';

/** Finds the folder that the mod is installed in. */
export interface ModFolderBrain {
  create(needs: {
    call: Ask;
    modId: string;
    qb: boolean;
    /** The folder of the mod's settings store, or null. */
    cfgFolder(): Promise<string | null>;
    log(level: 'debug' | 'info' | 'warn' | 'error', message: string, data?: unknown): void;
  }): { find(): Promise<string | null> };
}

/** The backups live under a mod id of their own, whose folder an update never touches. */
export interface BackupBrain extends Backups {
  ID?: string;
  section?(name: string): string;
  /** Keeps what must outlive a restart of the view. */
  keepForRestart?(): unknown;
  /** The copies of a playthrough's photos, by Zoi id. */
  photoAll?(folder: string): Promise<Record<string, string> | null>;
  photoPut?(folder: string, id: string, photo: string): unknown;
  photoIndexPut?(folder: string, ids: string[]): unknown;
  /** The key history: what happened to the saved keys, never a key itself. */
  keyLogAdd?(event: string, fields: object, options?: { hadKey?: boolean; explains?: boolean }): unknown;
  keyLogClear?(): Promise<unknown>;
  /** Takes the keys that `picks` names out of the encrypted copy. `path` is a key's place in the settings. */
  keyCopyDrop?(picks: (path: string, entry?: { url?: string }) => boolean): Promise<unknown>;
}
