export type WireKind = 'openai' | 'anthropic' | 'gemini';
export type Rate = 'low' | 'normal' | 'high';
export type MemoryLength = 'short' | 'normal' | 'long';

/** How a provider is reached. */
export interface Connection {
  /** Without a trailing slash. Empty means that no AI is set up. */
  url?: string;
  key?: string;
  model?: string;
  /** Only for an address that no known service matches. */
  kind?: WireKind;
  timeoutS?: number;
}

/** A saved provider. Its name is unique among them. */
export interface Preset extends Connection {
  name: string;
}

/** Everything the player chooses. The brain stores it; it changes only through `door.cfg.update`. */
export interface Settings extends Connection, Partial<Record<Switch, boolean | null>> {
  provider?: 'cloud' | 'own';
  /** The own provider, kept aside while the maker's service is in use. */
  own?: Connection;
  cloud?: { key?: string; tier?: string; url?: string; model?: string; keyOk?: boolean };
  presets?: Preset[];
  linkWait?: {
    token?: string;
    position?: number;
    present?: number;
    inLine?: number;
    at?: number;
    next?: number;
  } | null;
  /** The newest deletion request, sent `at`. Without an `id` the service has not answered it. */
  privacy?: {
    id: string;
    clearLocal: boolean;
    done: boolean;
    scope: string;
    save?: string;
    at?: number;
  } | null;
  /** The saves whose chats a deletion request has yet to clear, by their ids. */
  clearOwed?: string[];
  phoneLink?: { on: boolean; url: string; token?: string; secret?: string };
  /** Token budgets by model name, and "default". */
  contextCaps?: Record<string, number>;
  replyLang?: string;
  reactions?: unknown;
  bubble?: unknown;
  callRate?: Rate;
  textFirstRate?: Rate;
  memLen?: MemoryLength;
  theme?: 'light' | 'dark';
  iconShift?: number;
  promptStyle?: '' | 'classic' | 'cydonia' | 'claude';
  playerName?: string;
  playerLastName?: string;
  playerSay?: string;
  playerAge?: string;
  playerPronouns?: string;
  playerAbout?: string;
  playerFacts?: string;
  playerPhoto?: string;
  playerPhotoAt?: number;
}

const onUnlessFalse = (value: unknown): boolean => value !== false;
const offUnlessTrue = (value: unknown): boolean => value === true;

const SWITCHES = {
  enterSends: onUnlessFalse,
  spellCheck: onUnlessFalse,
  autoBackup: onUnlessFalse,
  editFeelings: offUnlessTrue,
  act: onUnlessFalse,
  phone: onUnlessFalse,
  zoiCalls: onUnlessFalse,
  textFirst: onUnlessFalse,
  planGo: onUnlessFalse,
  lastingOn: offUnlessTrue,
  deathOn: offUnlessTrue,
  context: onUnlessFalse,
  banner: onUnlessFalse,
  tourSeen: offUnlessTrue,
  newsScan: onUnlessFalse,
  promptV2: onUnlessFalse,
};

export type Switch = keyof typeof SWITCHES;

export const isOn = (settings: Readonly<Settings>, name: Switch): boolean => SWITCHES[name](settings[name]);

export function rateOf(settings: Readonly<Settings>, name: 'textFirstRate' | 'callRate'): Rate {
  const rate = settings[name];
  return rate === 'low' || rate === 'high' ? rate : 'normal';
}

/** The keys that the paired phone sees and may change. Every other key never leaves the game. */
export const PLAIN_KEYS = [
  'autoBackup',
  'banner',
  'context',
  'reactions',
  'bubble',
  'editFeelings',
  'lastingOn',
  'deathOn',
  'act',
  'phone',
  'zoiCalls',
  'callRate',
  'textFirst',
  'textFirstRate',
  'planGo',
  'memLen',
  'replyLang',
  'playerName',
  'playerLastName',
  'playerSay',
  'playerAge',
  'playerPronouns',
  'playerAbout',
  'playerFacts',
  'playerPhoto',
  'playerPhotoAt',
  'tourSeen',
  'theme',
] as const satisfies readonly (keyof Settings)[];
