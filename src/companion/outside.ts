/** What the phone app finds around it. Any of it may be missing, so each is looked up when it is called. */
declare module '../core/services' {
  interface Services {
    HalcyraLink: { request(op: string, args: unknown): Promise<unknown> };
    HalcyraRemoteHost: { drawYoung?(atOnce: boolean): void };
    /** The native plugin, which also owns the window behind the system bars. */
    NimblaSpeech: {
      setBackdrop?(paint: { colors: readonly string[]; ms: number }): Promise<unknown>;
      getInsets?(): Promise<{ top: number; full: number }>;
    };
  }
}

export {};
