/*
 * Checks, case by case, when romance between two Ruza is open, closed without a stated reason, or
 * off for a reason the prompt may state, and which tier and kin word go with it. Each row sets
 * Felix's age and a stub chat module, then reads the finished context for one flirting text.
 */
import { expect, it } from 'vitest';
import { chatOf, felixContext, mina, setScene, statsOf } from '../../../../tests/support/dm-scene';
import { FELIX, withBrain } from '../../../../tests/support/node';
import type { ChatBrain } from '../../../core/brain/chat';
import type { RomanceState } from '../../../core/brain/reply';
import { world } from '../../town/world';

const reads = (state: string): Partial<ChatBrain> => ({ romanceState: async () => state as RomanceState });
/**
 * Throws at once instead of rejecting, and the row that uses it shows that a failed `romanceState`
 * does not fall back to `kinState`.
 */
const throws = (): never => {
  throw new Error('no');
};

it.each<[string, Partial<ChatBrain>, string | null, 'open' | 'closed' | 'off', string, string]>([
  ['two adults', reads('none'), 'Adult', 'open', 'romance', ''],
  ['two adults, by the family read alone', { kinState: () => 'none' }, 'Adult', 'open', 'romance', ''],
  ['a teen and an adult', reads('none'), 'HighTeen', 'off', 'close', ''],
  ["the player's switch", reads('off'), 'Adult', 'off', 'close', ''],
  ["the game's preference", reads('pref'), 'Adult', 'off', 'close', ''],
  ['siblings', { ...reads('kin'), kinOf: () => 'siblings' }, 'Adult', 'closed', 'family', 'siblings'],
  ['family without a word', reads('kin'), 'Adult', 'closed', 'family', 'family'],
  [
    'a kin word against the read',
    { ...reads('none'), kinOf: () => 'cousins' },
    'Adult',
    'closed',
    'family',
    'cousins',
  ],
  ['an unread age', reads('none'), null, 'closed', 'close', ''],
  ['a read that throws', { romanceState: throws, kinState: () => 'none' }, 'Adult', 'closed', 'close', ''],
  ['an answer nobody knows', reads('maybe'), 'Adult', 'closed', 'close', ''],
  ['a brain that cannot tell', {}, 'Adult', 'closed', 'close', ''],
])('romance between %s', async (_, chat, hisAge, gate, tier, kin) => {
  setScene(statsOf({ Romance: 80 }));
  // Null removes the age, so it counts as unknown: the gate is then closed, not off.
  if (hisAge) world.ageById[FELIX] = hisAge;
  else delete world.ageById[FELIX];
  // The stub answers `romance` unless barred, so `close` in a row proves that the bar was passed
  // on.
  withBrain({
    HalcyraChat: chat,
    HalcyraVoice: { closeness: (_stats, barred) => (barred ? 'close' : 'romance') },
  });
  expect(await felixContext(chatOf([mina('you are so cute, kiss me')]))).toMatchObject({
    romanceOpen: gate === 'open',
    romanceOff: gate === 'off',
    sections: { flirt: gate === 'open' },
    tier,
    kin,
  });
});
