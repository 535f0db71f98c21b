/*
 * Sets up screens with one or more layers over them, presses Back again and again, and compares
 * what is seen before and after each press. A scene comes from setCall, a row's arrange step
 * brings it to its starting point, and sight puts the screen and its layers into one string. So
 * "convo picker confirm" is the convo screen with both a picker and a dialog over it, and one
 * press should take away the dialog alone.
 */
import { expect, it } from 'vitest';
import { setCall } from '../../tests/support/call-scene';
import { fill, JUN, MINA, mouse, pass, read, SORA, screen, shown, tap } from '../../tests/support/node';

type Scene = Awaited<ReturnType<typeof setCall>>;

/**
 * Elements without an id go by their first class in the strings below, so .msg-menu reads as
 * "msg-menu".
 */
const LAYERS = '#tour, #confirm, #picker, #lock, #young, #ring, .msg-menu, .sp-pop';

/** The screen, and whatever lies over it. */
const sight = (): string =>
  [screen(), ...shown(LAYERS).map(({ id, classList }) => id || classList[0])].join(' ');

async function open({ globals }: Scene, ...names: Parameters<Scene['globals']['HalcyraNav']>[0][]) {
  for (const name of names) globals.HalcyraNav(name);
  await pass(500);
}

async function openChat(scene: Scene): Promise<void> {
  await open(scene, 'list');
  await tap('#thread-list .row');
}

/**
 * An "exit" answer changes nothing on the screen, so it is added in words.
 */
async function press({ globals }: Scene): Promise<string> {
  const answer = globals.HalcyraBackPressed();
  await pass(1000);
  return answer === 'exit' ? `${sight()}, asks to leave` : sight();
}

it.each<[string, (scene: Scene) => Promise<unknown>, string[]]>([
  [
    'a message menu',
    (scene) => openChat(scene).then(() => tap('.bubble')),
    ['thread msg-menu', 'thread', 'list', 'hub', 'hub, asks to leave'],
  ],
  [
    'spelling suggestions',
    async (scene) => {
      await openChat(scene);
      await pass(5000);
      mouse(await fill('#msg-input', 'wierd'), 'mouseup');
    },
    ['thread sp-pop', 'thread', 'list'],
  ],
  [
    'a dialog over a picker',
    async (scene) => {
      await open(scene, 'settings', 'convo');
      await tap('#cv-lang');
      scene.globals.HalcyraAskConfirm({});
    },
    ['convo picker confirm', 'convo picker', 'convo', 'settings'],
  ],
  [
    'an unsaved provider',
    async (scene) => {
      // Typing another model than "m" leaves the page unsaved. The first press then asks instead
      // of leaving, and the second closes that question and stays on the page.
      const own = { id: 'own', kind: 'own', name: '', model: 'm', host: 'ai.example', active: true };
      scene.game.answer({ 'provider.info': { active: 'own', options: [own] } });
      await open(scene, 'settings', 'provider');
      await fill('#pv-model', 'another');
    },
    ['provider', 'provider confirm', 'provider'],
  ],
  ['the tour', async ({ globals }) => globals.HalcyraTour.start(3), ['profile tour', 'hub tour']],
  [
    'a ring over a question',
    async (scene) => {
      await openChat(scene);
      scene.globals.HalcyraAskConfirm({});
      // The ring takes the press and rings on, so the question under it must stay as well.
      scene.globals.HalcyraCall.ring({ id: 'r1', from: JUN, name: 'Jun', at: 0, ms: 30_000 });
    },
    ['thread confirm ring', 'thread confirm ring'],
  ],
  [
    'the lock, which a tour waits behind',
    async ({ game, globals }) => {
      globals.HalcyraTour.start(0);
      game.push({ session: { ownerId: SORA, saveId: 'S1' } });
    },
    ['hub lock', 'hub lock, asks to leave'],
  ],
  [
    'the too-young cover',
    async (scene) => {
      // Without the cover, Back would lead from settings to the hub; under it, the screen stays
      // and the answer is to leave.
      await open(scene, 'settings');
      scene.game.push({ session: { ownerId: MINA, saveId: 'S1', tooYoung: true } });
    },
    ['settings young', 'settings young, asks to leave'],
  ],
  [
    'a call that goes on for a child',
    async (scene) => {
      await scene.dial();
      scene.game.push({ session: { ownerId: JUN, saveId: 'S1', tooYoung: true } });
      // This outlasts the delay before the cover is drawn, so seeing "call" alone shows that the
      // live call holds it back. The first press ends the call, and the cover comes.
      await pass(3000);
    },
    ['call', 'hub young', 'hub young, asks to leave'],
  ],
])('spends each press on what is uppermost: %s', async (_what, arrange, expected) => {
  const scene = await setCall();
  await arrange(scene);
  await pass(1500);
  const seen = [sight()];
  // The first entry is the sight before any press, so four entries mean three presses.
  while (seen.length < expected.length) seen.push(await press(scene));
  expect(seen).toEqual(expected);
});

it('hangs up the call that it leaves, and saves the row that was being edited', async () => {
  const scene = await setCall();
  await open(scene, 'you');
  await tap('.pf-tab', 'About you');
  await tap('#pf-you-card .pf-value', 'Robin');
  await fill('.editing .pf-input', 'Wren');
  expect([await press(scene), read('#hub-you-name')]).toEqual(['hub', ['Wren']]);

  // Back returns to the screen that the call was started from, and tells the game once that it
  // ended.
  await open(scene, 'call-pick');
  await scene.dial();
  expect([await press(scene), scene.game.sent('call.end').length]).toEqual(['call-pick', 1]);
});
