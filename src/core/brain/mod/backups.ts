import type { Settings } from '../../records/settings-record';

/** One copy of the app's data in a save. */
export interface Backup {
  /** It is of the loaded save. */
  current: boolean;
  /** Real time. */
  at: number;
  /** "manual", "before" a restore, "live" for the latest; anything else is an automatic one. */
  slot: string;
  /** The save's name. */
  label: string;
  bytes: number;
  /** Of an offer: how well it matches the loaded save, and that the player should look at it first. */
  fit?: unknown;
  review?: boolean;
  /** Of a view restart: the load that it belongs to. */
  loadSeq?: number;
}

export interface SettingsBackup {
  /** A whole record, with its keys in it. */
  cfg: Settings;
  at: number;
}

/** Any answer without a date means "not yet"; with `hold` it waits for the save's name. Null is no backup. */
export type Offer = Backup | { at?: undefined; hold?: boolean } | null;

export interface BackupResult {
  ok: boolean;
  /** Words for the player. */
  error?: string;
}

/** Keeping and bringing back. Only `list`, `savedSettings`, `restartMark` and `keyLogText` may reject. */
export interface Backups {
  FOLDER?: string;
  FOLDER_PATH?: string;
  /** Newest first. */
  list?(): Promise<Backup[]>;
  backupSave?(slot: 'manual'): Promise<BackupResult & { bytes?: number }>;
  /** `abandoned` when another save loaded while the backup was read. */
  restoreSave?(backup: Backup): Promise<BackupResult & { abandoned?: boolean }>;
  /** The backups of every save, or only the loaded one's. Never the settings backup. */
  clearAll?(everySave: boolean): Promise<BackupResult & { count?: number }>;
  savedSettings?(): Promise<SettingsBackup | null>;
  backupSettings?(cfg: Readonly<Settings>): unknown;
  /** The backup that the loaded save should get back. `late` once the question has been open for long. */
  offer?(options: { late: boolean }): Promise<Offer>;
  /** The loaded save holds no chats of the app yet. */
  fresh?(): boolean;
  /** What the view held before it was restarted in the middle of play. */
  restartMark?(): Promise<Backup | null>;
  /** The key history, as text to paste. */
  keyLogText?(): Promise<string>;
}

declare module '../../host-env' {
  interface SaveState {
    /** When the chats were cleared on request. No backup from before then is brought back unasked. */
    hcPrivCleared?: number | true;
  }
}
