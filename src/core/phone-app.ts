/** The phone app's own modules. They load after the screens, and only there, so each is looked up when it is called. */
declare module './services' {
  interface Services {
    HalcyraLink: { request(op: string, args: unknown): Promise<unknown>; status(): { game: boolean } };
    HalcyraRemoteHost: { state?: { aiReady?: boolean }; drawYoung?(atOnce: boolean): void };
    HalcyraCall: { live?(): boolean; callContact?(id: string, name: string): void };
  }
}

export {};
