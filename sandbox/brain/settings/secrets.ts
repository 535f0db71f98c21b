import type { Settings } from '../../../src/core/records/settings-record';

/** The built-in member's key. It is no secret: it opens nothing but the sandbox's own service. */
export const NO_KEY_NEEDED = 'sandbox';

const SECRET_FIELDS = ['key', 'token', 'secret'];

type Holder = Record<string, unknown>;

export interface Secret {
  /** From the settings record down to the record that holds it. */
  path: string[];
  field: string;
  value: unknown;
  /** The address it was given for. */
  url: unknown;
}

const isHolder = (value: unknown): value is Holder => typeof value === 'object' && value !== null;

const isSecret = (field: string, value: unknown): boolean =>
  SECRET_FIELDS.includes(field) && Boolean(value) && value !== NO_KEY_NEEDED;

export const withoutSecrets = (settings: Settings): string =>
  JSON.stringify(settings, (field, value) => (isSecret(field, value) ? undefined : value));

export function secretsIn(holder: unknown, path: string[] = []): Secret[] {
  if (!isHolder(holder)) return [];
  return Object.entries(holder).flatMap(([field, value]) =>
    isSecret(field, value) ? [{ path, field, value, url: holder.url }] : secretsIn(value, [...path, field]),
  );
}

/** A secret never goes to another address than its own, nor over one that was typed meanwhile. */
export function putBack(settings: Settings, secrets: Secret[]): void {
  for (const { path, field, value, url } of secrets) {
    const holder = path.reduce<unknown>((above, name) => isHolder(above) && above[name], settings);
    if (isHolder(holder) && holder.url === url) holder[field] ??= value;
  }
}
