interface Named {
  id: string;
  name: string;
}

export interface Likes {
  like: string[];
  dislike: string[];
}

export interface Traits {
  likes?: Likes;
  values?: { core: string; top: string[] };
  skills?: { name: string }[];
  ambition?: string;
  school?: string;
  step?: string;
  nature?: Named;
  life?: Named;
  chars?: Named[];
  quirks?: unknown;
}

/** Who a Zoi is and how they text. */
export interface VoiceBrain {
  traits?(id: string): Promise<Traits | null>;
  likesNow?(id: string): Promise<Likes | null>;
  /** True when something it keeps in the save went with them. */
  forgetGone?(ids: string[]): boolean;
  onMilestone?(id: string, milestone: string, detail: string, extra: { step: string }): unknown;

  // What a reply is built from

  // What a reply sets off
}

export interface Looks {
  lasting?: string;
  current?: string;
}

export interface LooksBrain {
  parts?(id: string, name: string): Promise<Looks>;
}
