/** A module that makes an instance of itself around the screens' hooks. Each record of hooks stands with its maker's caller. */
export interface Maker<Instance> {
  create(hooks: object): Instance;
}

export interface Ticking {
  tick(): unknown;
}

export interface Outcome {
  ok: boolean;
  why?: string;
}

/** An operation that the screens only pass on, from one module to another. */
export type PassedOn = (...args: unknown[]) => unknown;
