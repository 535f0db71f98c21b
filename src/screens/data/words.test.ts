/*
 * Pins the wording and merging rules behind the backup and clearing screens: how dates and sizes
 * read, what a restore may write over the current settings, and how chats to be cleared are
 * described. Each test hands plain values to one function and compares the result, so no page or
 * game is set up. For settingsPatch the backup comes first and the settings in use now come
 * second.
 */
import { expect, it } from 'vitest';
import { CLOUD } from '../../ai/providers/cloud';
import type { Settings } from '../../core/records/settings-record';
import { settingsPatch, sizeText, whenText } from './backup-rules';
import { chatLine, clearQuestion } from './clear-words';

it('writes when a backup was made and how big it is', () => {
  // Date counts months from 0, so 9 is October. The time is built from local parts, so the
  // expected text holds in whatever time zone the test runs.
  expect(whenText(new Date(2026, 9, 3, 7, 5).getTime())).toBe('Oct 3, 07:05');
  // An empty file still reads as 1 KB, and 1536 bytes are 1.5 KB, rounded to 2. The unit changes
  // at exactly 1,048,576 bytes: one byte less still reads 1024 KB.
  expect([0, 1536, 1_048_575, 1_048_576].map(sizeText)).toEqual(['1 KB', '2 KB', '1024 KB', '1.0 MB']);
});

const privacy = { id: 'old', clearLocal: true, done: false, scope: 'all' };
const linkWait = { position: 4 };

it.each<[string, Settings, Settings]>([
  ['a reinstall gets its request and its place back', {}, { theme: 'dark', privacy, linkWait }],
  [
    'newer ones stay, an ended place too',
    { privacy: { ...privacy, done: true }, linkWait: null },
    { theme: 'dark' },
  ],
])('restored settings never hold the phone link, and %s', (_, current, patch) => {
  // The backup holds a phone link in both cases, and toEqual fails if the patch carries it over.
  const phoneLink = { on: true, url: 'wss://relay.test' };
  expect(settingsPatch({ theme: 'dark', privacy, linkWait, phoneLink }, current)).toEqual(patch);
});

// In the first case the patch has to name provider and key itself, or those of the current cloud
// choice would stay beside the old address. In the second case address and provider are unchanged,
// so the patch leaves the key out.
it.each<[Settings, Settings]>([
  [{ url: 'https://old.test' }, { url: 'https://old.test', provider: 'own', key: '' }],
  [
    { url: 'https://ai.test', provider: 'cloud' },
    { url: 'https://ai.test', provider: 'cloud' },
  ],
])('restored settings %j leave no other provider’s choice or key behind', (backup, patch) => {
  const current = { url: 'https://ai.test', provider: 'cloud', key: 'service-key' } as const;
  expect(settingsPatch(backup, current)).toEqual(patch);
});

it('restored providers whose keys are lost take those that are saved now for the same address', () => {
  // Without a third argument the key is undefined, which stands for a key the backup has lost.
  const at = (name: string, host: string, key?: string) => ({ name, url: `https://${host}.test`, key });
  const current = { presets: [at('One', 'ai', 'first'), at('Two', 'ai', 'second')] };
  // The address alone gives the top entry the first saved key. "Two" gets "second" because its
  // name decides between two presets of one address, "Old" keeps its own key, and "Else" finds no
  // saved address to borrow from.
  const backup = { ...at('', 'ai'), presets: [at('Two', 'ai'), at('Old', 'ai', 'own'), at('Else', 'other')] };
  expect(settingsPatch(backup, current)).toMatchObject({
    key: 'first',
    presets: [{ key: 'second' }, { key: 'own' }, { key: undefined }],
  });
});

it('restored settings leave the saved service key alone, in use or not', () => {
  const current = { url: 'https://ai.test', provider: 'own', cloud: { key: 'new', tier: 'Gold' } } as const;
  const backup: Settings = { url: CLOUD.url, provider: 'cloud', key: 'ended', cloud: { key: 'ended' } };
  expect(settingsPatch(backup, current)).toMatchObject({
    provider: 'cloud',
    key: 'new',
    cloud: current.cloud,
  });
  expect(settingsPatch({ ...backup, provider: 'own', key: 'mine' }, current)).toMatchObject({
    key: 'mine',
    cloud: current.cloud,
  });
  // With nothing saved now, the key from the backup is the one there is, so it is kept.
  expect(settingsPatch(backup, {})).toMatchObject({ key: 'ended', cloud: { key: 'ended' } });
});

it.each([
  [1, null, '1 text'],
  [2, { time: '09:30' }, '2 texts · last at 09:30'],
  [2, { time: '09:30', day: 9 }, '2 texts · last yesterday at 09:30'],
])('describes a chat of %i with the last text %o', (texts, last, line) => {
  // Day 9 seen from day 10 is yesterday. A last text without a day gets its time alone.
  expect(chatLine({ texts, last }, { day: 10, weekday: 'Tuesday' })).toBe(line);
});

it('names three of the chats to clear, and counts the rest', () => {
  // Five names make three first names and 5 - 3 = 2 more.
  const { title, msg } = clearQuestion('dms', ['A a', 'B b', 'C c', 'D d', 'E e'], '');
  expect(title).toBe('Clear 5 chats?');
  expect(msg).toContain('between your Zoi and A, B, C and 2 more, for both of them.');
});
