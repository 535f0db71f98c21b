/** The phone app's own modules. They load after the screens, and only there, so each is looked up when it is called. */
declare module './services' {
  interface Services {
    HalcyraLink: { request(op: string, args: unknown): Promise<unknown>; status(): { game: boolean } };
    HalcyraRemoteHost: { state?: { aiReady?: boolean }; drawYoung?(atOnce: boolean): void };
    /** The kept picture as a data address; "" while it is being fetched. */
    HalcyraPortraits: { src(id: string): string };
    HalcyraCall: {
      live?(): boolean;
      /** The phase is "idle" while no call rings out or runs. */
      _state?(): { phase: string };
      callContact?(id: string, name: string): void;
    };
    HalcyraProviderPreview(mode: string): void;
    /** The native plugin, which also owns the window behind the system bars. */
    NimblaSpeech: {
      setBackdrop?(paint: { colors: readonly string[]; ms: number }): Promise<unknown>;
      getInsets?(): Promise<{ top: number; full: number }>;
    };
  }
}

export {};
