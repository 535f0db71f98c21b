/** The phone app's own modules. They load after the screens, and only there, so each is looked up when it is called. */
declare module './services' {
  interface Services {
    HalcyraLink: { request(op: string, args: unknown): Promise<unknown>; status(): { game: boolean } };
    HalcyraRemoteHost: { state?: { aiReady?: boolean }; drawYoung?(atOnce: boolean): void };
    /** The kept picture as a data address; "" while it is being fetched. */
    HalcyraPortraits: { src(id: string): string };
    HalcyraCall: { live?(): boolean; callContact?(id: string, name: string): void };
  }
}

export {};
