import { expect, it } from 'vitest';
import { hideInLog, redact } from './redact';

const hex = (length: number) => 'a1'.repeat(length / 2);

it.each([
  ['Authorization: bearer abc.def, next', 'Authorization: Bearer ***, next'],
  ['used gsk_abcdef12 and sk-or-v1-abcdef', 'used gsk-*** and sk-***'],
  [`id x${hex(40)}y`, 'id x<hash>y'],
  [`cut at ${hex(16)}`, 'cut at <hash>'],
  ['entity 1234567890123456789', 'entity 1234567890123456789'],
  ['{"pollToken": "abcdefgh.ijkl"}', '{"pollToken": "***"}'],
  ['token=abcdefghijk', 'token=abcdefghijk'],
  ['https://ann:hunter2@example.com/v1', 'https://***@example.com/v1'],
  ['https://plaintoken@example.com?to=a@b', 'https://***@example.com?to=a@b'],
  [
    JSON.stringify({ value: JSON.stringify({ key: 'plain', url: 'u' }) }),
    String.raw`{"value":"{\"key\":\"***\",\"url\":\"u\"}"}`,
  ],
  ['{"x-goog-api-key" : "plain"}', '{"x-goog-api-key":"***"}'],
  ['Limit for API_KEY: plain; wait', 'Limit for API_KEY: ***; wait'],
  ['https://own.example/v1?key=plain&x=1 refused', 'https://own.example/v1?key=***&x=1 refused'],
  [`AIza${'x'.repeat(20)} refused`, 'AIza*** refused'],
  [String.raw`C:\\Users\\Ann O'Lee\\Documents`, String.raw`C:\\Users\\<user>\\Documents`],
  ['C:/users/ann: access denied', 'C:/users/<user>: access denied'],
])('%s', (text, hidden) => {
  expect(redact(text)).toBe(hidden);
  expect(redact(hidden)).toBe(hidden);
});

it('hides an account id wherever it turns up later, also when it first ended a text', () => {
  const id = '0f'.repeat(16);
  expect(redact(`game_uid=${id}`)).not.toContain(id);
  expect(redact(`saves/${id.toUpperCase()}/slot`)).toBe('saves/<game_uid>/slot');
});

it('hides a key in use each time that it stands in a line', () => {
  hideInLog('typed7f3a9c1e5b');
  expect(redact('typed7f3a9c1e5b? No typed7f3a9c1e5b here')).toBe('***? No *** here');
});
