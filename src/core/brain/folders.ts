import type { Ask } from '../commands';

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
export interface BackupBrain {
  ID?: string;
  section?(name: string): string;
}
