export interface BootStep {
  kind: string;
  /** "going", "done", "skipped" or "kept"; the registry may have others, such as "waiting". */
  state: string;
  note?: string;
}

/** The list of start-up steps that the cover shows. Other brain modules write into it too. */
export interface BootBrain {
  /** Beginning a kind that is listed replaces its line. */
  begin(kind: string, line: string): void;
  done(kind: string, note?: string): void;
  skipped(kind: string, note: string): void;
  kept(kind: string, note: string): void;
  going(kind: string): boolean;
  steps(): BootStep[];
  /** When the first step of this start was written (ms), or 0. */
  since(): number;
  finished(): boolean;
  restart?(): void;
  onChange(handler: () => void): void;
  /**
   * Draws the card into `into`, from the pieces that the page styles:
   *
   *     .boot-card (and `long` on a long wait)
   *       .boot-band > .boot-title, .boot-count
   *       .boot-fold                  one line for rows gathered together
   *       .boot-row (and its state) > .boot-chip > img, .boot-line, .boot-note, .boot-mark
   *
   * The mark holds `icons/boot-tick.svg` when done, `icons/boot-arc.svg` while going, a `.boot-dash` when
   * skipped, else nothing. A chip's icon is `icons/boot-<kind>.svg` (`-dk.svg` when dark) for save, zoi,
   * contacts, chats, lua, keys, settings, backup and portraits, and `boot-generic` for any other kind.
   */
  draw(into: HTMLElement, look: { long: boolean; dark: boolean }): void;
}
