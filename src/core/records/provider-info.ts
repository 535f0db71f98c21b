/** What the game tells the paired phone about its AI providers. None of it is an address, a key or a token. */
import type { WireKind } from './settings-record';

export interface ProviderOption {
  /** "cloud", "own", or "preset:{place}:{name}". */
  id: string;
  kind: 'cloud' | 'custom' | 'preset';
  /** Not on the maker's service. */
  type?: WireKind;
  name: string;
  model: string;
  active: boolean;
  host: string;
  keySet: boolean;
  // Only on the maker's service
  needsKey?: boolean;
  keyTag?: string;
  /** A developer has set another address or model. */
  custom?: boolean;
  tier?: string;
}

export interface ProviderInfo {
  options: ProviderOption[];
  linkWait: { waiting: boolean; position: number; present: number; inLine: number };
  keyDead: boolean;
  keyReason: string;
  keyMsg: string;
  news: string;
}
