/** Reads the file in which the mod's Lua half reports, which costs the game no command. */
export interface LiveFeed {
  /** Refreshes the reader's copy of the file; the other members answer from that copy. */
  read(): Promise<unknown>;
  /** The id of the Zoi that the file names as played. */
  played(): string | null | undefined;
  /** The phone report line, the same text as the settings store's; null when the file cannot answer. */
  phone(): string | null;
  /** Whether the played Zoi is at the app's entry of the Smartphone menu; null when the file has no word. */
  menu(): boolean | null;
}

export interface LiveFeedBrain {
  /** `onChange` hears when the file starts or stops answering. */
  create?(hooks: { onChange(inUse: boolean): void }): LiveFeed;
  /** The one reader, left here for the other brain modules. */
  live?: LiveFeed;
}
