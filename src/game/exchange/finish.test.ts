import { expect, it, vi } from 'vitest';
import { brain, CAST, FELIX, MINA, pass, until } from '../../../tests/support/node';
import { exchange, replies, startTexting } from '../../../tests/support/texting';

const EVENTFUL = replies({
  texts: ['on my way'],
  thought: 'Finally.',
  mood: 'happy 2',
  do: 'go to the park',
  feel: 'glad she asked',
  tone: 'kind',
  bond: { Friendship: 1 },
  about: { who: 'Ann', friendship: 1 },
});

/**
 * Listed in the order in which an ending first calls them, because the test compares the order as
 * well.
 */
const MEMBERS = [
  'mood',
  'act',
  'spot',
  'saveContact',
  'setOpinion',
  'codeTone',
  'pushNudge',
  'findKnown',
  'maybeFoldConv',
  'afterAct',
] as const;

it.each(MEMBERS)('every other effect happens though %s throws', async (broken) => {
  const page = await startTexting();
  const called: string[] = [];
  // The action has to succeed and report its end at once, or the steps that depend on it would not
  // come about. The other members answer undefined.
  const answers: Record<string, (...args: (() => void)[]) => unknown> = {
    act: async () => true,
    afterAct: (_, done) => done(),
  };
  const { mood, spot, codeTone, pushNudge, ...rest } = Object.fromEntries(
    MEMBERS.map((name) => [
      name,
      (...args: (() => void)[]) => {
        // Noted before the throw, so the broken member counts as called too.
        called.push(name);
        if (name === broken) throw new Error('broken');
        return answers[name]?.(...args);
      },
    ]),
  );
  vi.stubGlobal('HalcyraActions', { mood, parseTags: () => ({ mood: 'happy' }) });
  vi.stubGlobal('HalcyraPlans', { spot });
  vi.stubGlobal('HalcyraVoice', { codeTone, pushNudge });
  Object.assign(brain.HalcyraChat, rest, { tagsOf: () => ({ go: 'park' }) });
  Object.assign(brain.HalcyraMemory, rest);

  await exchange(page, 'come to the park', EVENTFUL);
  // Without an action there is nothing to wait for.
  expect([...new Set(called)]).toEqual(MEMBERS.filter((name) => broken !== 'act' || name !== 'afterAct'));
  expect(page.savedLines().slice(1)).toEqual([
    'Felix: on my way',
    'thought: Finally.',
    'note: Friendship +2',
  ]);
});

it("an answer changes the phone book and the feelings of the Zoi who gives it, and nobody else's", async () => {
  const page = await startTexting();
  // Mina does not know him.
  page.sandbox.setBond(CAST.ten, CAST.townsperson, 'Friendship', 40);
  // The -2 in the reply takes 4 off his side, 40 to 36.
  page.sandbox.setBond(CAST.townsperson, CAST.ten, 'Friendship', 40);
  const saveContact = vi.spyOn(brain.HalcyraMemory, 'saveContact');
  const setOpinion = vi.spyOn(brain.HalcyraMemory, 'setOpinion');
  const effects = { save: 'Otto', feel: 'sorry for her', about: { who: 'Otto', friendship: -2 } };
  await exchange(page, 'Otto was rude', replies({ texts: ['oh no'], ...effects }));
  expect(saveContact.mock.calls).toEqual([
    [FELIX, MINA, 'zoi'],
    [FELIX, String(CAST.townsperson), 'zoi'],
  ]);
  expect(setOpinion.mock.calls).toEqual([[FELIX, MINA, 'sorry for her', 'ai']]);
  expect(page.sandbox.tie(CAST.ten, CAST.townsperson).values.Friendship).toBe(36);
});

it('the next answer waits until an action has played out', async () => {
  const page = await startTexting();
  Object.assign(brain.HalcyraChat, {
    // An answer without an action gives null here, so the later "ok" sets no new hold.
    tagsOf: (action: string | null) => action && { go: 'park' },
    act: async () => true,
    afterAct: (_: unknown, done: () => void) => setTimeout(done, 9000),
  });
  page.ai.next(replies({ texts: ['coming'], do: 'go to the park' }));
  page.threads.send(FELIX, 'come');
  await until(() => page.state().actHold);
  page.threads.send(FELIX, 'hurry');
  // Still short of the 9000 ms after which the action reports its end, so "hurry" must be neither
  // read nor answered yet.
  await pass(8000);
  expect(page.lines().slice(1)).toEqual(['Felix: coming', 'Mina: hurry (delivered)']);
  await page.settle();
  expect(page.lines().slice(2)).toEqual(['Mina: hurry (read)', 'Felix: ok']);
});

it.each([
  { yes: true, done: [{ by: 'code' }] },
  { yes: false, done: [] },
])("code's verdict on a suggestion holds over the reply's own action ($yes)", async ({ yes, done }) => {
  const page = await startTexting();
  const acted: unknown[] = [];
  Object.assign(brain.HalcyraChat, {
    suggestion: async () => ({ yes, tags: { by: 'code' }, line: 'You have decided.' }),
    tagsOf: () => ({ by: 'model' }),
    // push returns the new length, which is truthy, so the action counts as done.
    act: async (tags: unknown) => acted.push(tags),
  });
  await exchange(page, 'dance with me', replies({ texts: ['well'], do: 'dance' }));
  expect(page.prompts()[0]).toContain('You have decided.');
  expect(acted).toEqual(done);
});

it('a thought comes at most once in eight texts', async () => {
  const page = await startTexting();
  // A turn adds two texts. Turn 4 is only six texts after the first thought, turn 5 is eight, so
  // its thought shows again.
  for (let turn = 1; turn <= 5; turn++)
    await exchange(page, 'and?', replies({ texts: [`so ${turn}`], thought: `turn ${turn}` }));
  expect(page.lines().filter((line) => line.startsWith('thought'))).toEqual([
    'thought: turn 1',
    'thought: turn 5',
  ]);
});
