/** The part of JSON Schema that the app's requests use. */
export interface Schema {
  type?: string;
  enum?: unknown[];
  properties?: Record<string, Schema>;
  required?: string[];
  items?: Schema;
  minItems?: number;
  maxItems?: number;
  minimum?: number;
  maximum?: number;
}

/**
 * Object() turns null or undefined into an empty object, so a missing nested object still gets its
 * required fields.
 */
function fitObject(value: unknown, { properties = {}, required = [] }: Schema): object {
  const given: Record<string, unknown> = Object(value);
  // An optional property stays only if it was given; a required one stays even when undefined, and
  // heldTo then fills it in.
  const kept = Object.entries(properties).filter(
    ([key]) => given[key] !== undefined || required.includes(key),
  );
  return Object.fromEntries(kept.map(([key, schema]) => [key, heldTo(given[key], schema)]));
}

function fitArray(value: unknown, { items = {}, minItems = 0, maxItems }: Schema): unknown[] {
  const kept = Array.isArray(value) ? value.slice(0, maxItems) : [];
  // Missing items are made from undefined: with minItems 1 and string items, [] becomes [''].
  return Array.from({ length: Math.max(kept.length, minItems) }, (_, at) => heldTo(kept[at], items));
}

/**
 * What is not a number counts as 0 before the bounds apply, so 'x' with minimum 1 gives 1.
 */
const fitNumber = (value: unknown, { minimum = -Infinity, maximum = Infinity }: Schema): number =>
  Math.min(maximum, Math.max(minimum, Number(value) || 0));

const FITS: Record<string, (value: unknown, schema: Schema) => unknown> = {
  object: fitObject,
  array: fitArray,
  number: fitNumber,
  integer: (value, schema) => Math.round(fitNumber(value, schema)),
  boolean: (value) => value === true,
  string: (value) => String(value ?? ''),
};

/** The nearest value that the schema allows: what it does not offer goes, and what it requires is filled in. */
export function heldTo(value: unknown, schema: Schema): unknown {
  if (schema.enum) return schema.enum.includes(value) ? value : schema.enum[0];
  // Without a known type the value passes as it is; undefined becomes null, since JSON would drop
  // the key.
  return FITS[schema.type ?? '']?.(value, schema) ?? value ?? null;
}
