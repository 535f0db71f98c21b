import { isRecord } from '../../../src/core/basics/text';
import type { Settings } from '../../../src/core/records/settings-record';

type Fields = Record<string, unknown>;

const TEXT_FIELD =
  /^(name|url|key|model|kind|provider|theme|replyLang|memLen|promptStyle|player(?!PhotoAt)\w+)$/;
const RECORD_FIELD = /^(own|cloud|phoneLink|privacy|contextCaps)$/;

function fits(name: string, value: unknown): boolean {
  if (TEXT_FIELD.test(name)) return typeof value === 'string';
  if (RECORD_FIELD.test(name)) return isRecord(value);
  return name !== 'presets' || Array.isArray(value);
}

function recordsIn(name: string, value: unknown): Fields[] {
  if (name === 'presets') return (value as unknown[]).filter(isRecord);
  return RECORD_FIELD.test(name) ? [value as Fields] : [];
}

/** Gives the names of the fields that it took out. */
function takeOutMisfits(record: Fields): string[] {
  return Object.entries(record).flatMap(([name, value]) => {
    if (fits(name, value)) return recordsIn(name, value).flatMap(takeOutMisfits);
    delete record[name];
    return value === null ? [] : [name];
  });
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/** What can be read of a stored record, and the names of what cannot: the screens trust every field's type. */
export function mendSettings(text: string): { record: Settings; damaged: string[] } {
  const record = parsed(text);
  return isRecord(record) ? { record, damaged: takeOutMisfits(record) } : { record: {}, damaged: ['all'] };
}
