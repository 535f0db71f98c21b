export const succeeded = (status = 0): boolean => status >= 200 && status < 300;

/** Our own words for what a voice service answered. Its words are never shown. */
export interface Reasons {
  key: string;
  busy: string;
  refused?: string;
  unusable?: string;
  other: string;
}

const KINDS: Record<number, keyof Reasons> = {
  400: 'refused',
  401: 'key',
  403: 'key',
  404: 'refused',
  422: 'unusable',
  429: 'busy',
};

export const reasonFor = (status: number | undefined, reasons: Reasons): string =>
  reasons[KINDS[status ?? 0] ?? 'other'] ?? reasons.other;
