/*
 * Checks that unlinking wipes what the game left on the phone, whichever end does it.
 * `linkedPhone` starts the app against a fake game with recognisable answers and fills the
 * replica, the kept answers and the key vault. Each case first proves that those traces are there,
 * then unlinks and looks for them again.
 */
import { expect, it, vi } from 'vitest';
import { MINA, pass, read, SORA, screen, startCompanion } from '../../../tests/support/node';

// The page has no canvas here.
vi.mock('../pictures/cut', () => ({ shrink: async (address: string) => address, cutPhoto: () => '' }));

async function linkedPhone() {
  const vault = new Map<string, string>();
  const speech = {
    addListener() {},
    keyStatus: async ({ slot = '' }) => ({ set: vault.has(slot) }),
    keySet: async ({ slot = '', value = '' }) => void vault.set(slot, value),
    keyClear: async ({ slot = '' }) => void vault.delete(slot),
  };
  const notify = { clearAll: vi.fn(), addListener: vi.fn(), launch() {} };
  const app = await startCompanion({
    plugins: { NimblaSpeech: speech, NimblaNotify: notify },
    before: (game) =>
      game.answer({
        'provider.info': {
          options: [
            { kind: 'cloud', id: 'cloud', name: 'Nimbla AI', active: true, keySet: true, keyTag: 'tag' },
          ],
        },
        'voice.key': { key: 'a key' },
        portrait: { data: 'a face' },
        facts: { home: 'a house' },
        'bond.get': { scenario: 'a story' },
      }),
  });
  // Plays a tap on a notification by calling the first listener the app registered.
  const openSoras = () =>
    notify.addListener.mock.calls[0]?.[1]({ key: 'k', app: 'dms', other: SORA, zoi: MINA });
  void app.globals.HalcyraChat.profileFacts?.(SORA);
  void app.door.chat.bondGet(MINA);
  openSoras();
  await pass(1000);
  return { ...app, vault, notify, openSoras };
}

/**
 * The error frame and `forget` take different paths through the link, but both end in an empty
 * secret, which runs `linkEnded`.
 */
const UNLINKS = {
  'the game': ({ game }) => game.sendRaw('{"t":"error","error":"unpaired"}'),
  'the phone': ({ globals }) => globals.HalcyraLink.forget(),
} satisfies Record<string, (phone: Awaited<ReturnType<typeof linkedPhone>>) => void>;

/**
 * Eight alternatives, so a set of eight distinct matches below means that every one was stored
 * before the unlink.
 */
const OF_THE_GAME = /Lunch|Sora|Mina|Robin|a (face|house|story)|vk_tag/;

it.each(Object.entries(UNLINKS))('keeps nothing of the game when %s unlinks them', async (_, unlink) => {
  const phone = await linkedPhone();
  const { game, vault, notify, openSoras } = phone;
  const kept = () => JSON.stringify({ ...localStorage }).match(new RegExp(OF_THE_GAME, 'g')) ?? [];
  expect([screen(), vault.get(''), new Set(kept()).size]).toEqual(['thread', 'a key', 8]);

  // Forgets the calls made so far, so that the 1 expected below counts the unlink alone.
  notify.clearAll.mockClear();
  unlink(phone);
  // A push that comes after the unlink must not fill the phone again.
  game.push();
  await pass(15);
  game.setRelay(false);
  await pass(1000);
  expect([screen(), vault.size, kept(), notify.clearAll.mock.calls.length]).toEqual(['hub', 0, [], 1]);
  expect(read('#hub-clock')).toEqual(['']);
  // An old notification must not lead back into a thread that is gone.
  openSoras();
  await pass(1000);
  expect(screen()).toBe('hub');
  phone.globals.HalcyraNav('settings');
  expect(read('#set-provider-value')).toEqual(['']);
});
