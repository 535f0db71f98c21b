/** What the paired phone sends is only ever read through these. */
import { authorityOf } from '../../../ai/providers/headers';
import { isRecord } from '../../../core/basics/text';
import type { Connection, Preset, WireKind } from '../../../core/records/settings-record';
import { tidyUrl } from '../../../screens/provider/services';
import { losesEncryption, NAME_MAX, timeoutTyped } from '../rules';

const KINDS: readonly WireKind[] = ['openai', 'anthropic', 'gemini'];
const PRESET_ID = /^preset:(\d+)(?::(.+))?$/s;

export const MODEL_MAX = 120;

export const plainText = (value: unknown, max: number): string =>
  typeof value === 'string' ? value.trim().slice(0, max) : '';

export function readArguments(sent: unknown) {
  const args = isRecord(sent) ? sent : {};
  return {
    id: typeof args.id === 'string' ? args.id : '',
    url: tidyUrl(plainText(args.url, 300)),
    key: plainText(args.key, 400),
    model: plainText(args.model, MODEL_MAX),
    kind: KINDS.find((kind) => kind === args.kind),
    timeoutS: args.timeoutS === undefined ? undefined : timeoutTyped(args.timeoutS),
    name: plainText(args.name, NAME_MAX),
    was: plainText(args.was, NAME_MAX),
    tier: plainText(args.tier, 60),
    asNew: args.asNew === true,
    reset: args.reset === true,
  };
}

export type Typed = ReturnType<typeof readArguments>;

/** A saved key goes only to the host and port that it was saved with, whatever address the phone names. */
export function keyFor({ url, key }: Pick<Typed, 'url' | 'key'>, saved: Connection): string {
  const place = (address: string) => authorityOf(address) || address;
  const elsewhere = url && saved.url && (place(url) !== place(saved.url) || losesEncryption(saved.url, url));
  return key || (elsewhere ? '' : (saved.key ?? ''));
}

export const presetId = ({ name }: Preset, index: number): string => `preset:${index}:${name}`;

/** The name decides, so that a list reordered meanwhile never leads to another provider and its key. */
export function presetNamedBy(id: unknown, presets: readonly Preset[]): Preset | undefined {
  const [, index, name] = PRESET_ID.exec(String(id).replace(/^(preset:\d+):$/, '$1')) ?? [];
  return name === undefined ? presets[Number(index)] : presets.find((preset) => preset.name === name);
}
