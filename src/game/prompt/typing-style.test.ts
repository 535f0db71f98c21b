/*
 * Checks how a Zoi's typing habits reshape texts after the model has written them, and when code
 * must leave a text alone. A helper stubs the habits, then runs the whole shaping chain; the tests
 * vary seed, language setting and readability around it. Stubs go in before shaping, which reads
 * the services while it runs.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { setScene } from '../../../tests/support/dm-scene';
import { FELIX, withBrain } from '../../../tests/support/node';
import type { TextingHabits } from '../../core/brain/voice';
import { log } from '../../core/log';
import { caseFor, voiceByCode } from './typing-style';

function shaped(texts: string[], habitsOf: () => TextingHabits, seed = 'seed'): string[] {
  withBrain({ HalcyraVoice: { habitsOf } });
  return voiceByCode(texts, FELIX, 'friend', [], seed, []);
}

beforeEach(() => void setScene());

it('gives one seed one shape', () => {
  const habits = () => ({ habits: ['lmao', 'dots', 'typoleave', 'caps', 'smash'] });
  const shapes = () =>
    [...'abcdef'].map((seed) => shaped(['That concert was amazing. Come along'], habits, seed).join());
  expect(shapes()).toEqual(shapes());
  // Equal lists alone would also pass if the seed were ignored, so six seeds must give at least
  // two shapes.
  expect(new Set(shapes()).size).toBeGreaterThan(1);
});

it('leaves faces and laughs to a voice that the player wrote', () => {
  // `own` skips the laugh step and lets faces through; without it, "lol" and ":)" both go.
  expect(shaped(['lol fine :)'], () => ({ habits: [], laugh: 'none', own: true }))).toEqual(['lol fine :)']);
  expect(shaped(['lol fine :)'], () => ({ habits: [], laugh: 'none' }))).toEqual(['fine']);
});

it.each([
  ['meine oma ist gestern gestorben', false],
  ['나 암이래', false],
  ['zo veel lol gehad :)', false],
  ['omg the concert was amazing', true],
])('adds nothing to "%s" unless code can read it', (text, changes) => {
  const habits = ['lmao', 'haha', 'caps', 'smash', 'emoticons', 'typoleave'];
  const voice = () => ({ habits, faces: [':)'], laugh: 'none' as const });
  // Only the last row holds "the". This stub has to outlast the `withBrain` in `shaped`, since a
  // missing reader counts as readable.
  withBrain({ HalcyraTextRead: { readable: ([first]) => /the/.test(String(first)) } });
  const shapes = [...'abcdefgh'].map((seed) => shaped([text], voice, seed).join());
  expect(shapes.some((shape) => shape !== text)).toBe(changes);
});

it.each([
  ['Polish', true, 'No i OK, ola tu jest'],
  ['', false, 'No i OK, ola tu jest'],
  ['British English', true, 'No I OK. Ola tu jest lmao'],
])('goes by "Ruza reply in" "%s" before what a text reads like', (replyLang, readable, typed) => {
  withBrain({
    HalcyraChat: { getCfg: () => ({ replyLang }) },
    HalcyraTextRead: { readable: () => readable },
    HalcyraVoice: { caseOf: () => 'punctuation' },
  });
  // Cased before `shaped` installs its own voice stub, which has no `caseOf`.
  const cased = caseFor(FELIX)('no i OK — ola tu jest');
  const voice = () => ({ habits: ['lmao'], dash: 'period' as const });
  const shapes = [...'abcdefgh'].map((seed) => shaped([cased], voice, seed).join());
  expect(shapes).toContain(typed);
});

it('loses no reply to habits that it cannot read', () => {
  // Without a `habits` list the first step throws on `habits.includes`, and the catch returns a
  // copy of the texts.
  expect(shaped(['fine :)'], () => ({}) as TextingHabits)).toEqual(['fine :)']);
});

it('keeps the words of a text out of the log of a shipped build', () => {
  vi.spyOn(log, 'chatTextOn').mockReturnValue(false);
  const debug = vi.spyOn(log, 'debug');
  shaped(['my secret :)'], () => ({ habits: [] }));
  // A line is logged because the face was dropped and the texts differ; unchanged texts log
  // nothing.
  expect(debug.mock.calls).toEqual([['voice', 'texts shaped by code for 10', { habits: '' }]]);
});
