import { expect, it, vi } from 'vitest';
import { exchange, LEO, pass, says, startPage, until } from '../../../tests/support/texting';

const EVENTFUL = {
  ...says('on my way'),
  thought: 'Finally.',
  mood: 'happy 2',
  do: 'go to the park',
  feel: 'glad she asked',
  tone: 'kind',
  bond: { Friendship: 1 },
  about: { who: 'Ann', friendship: 1 },
};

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
  const page = await startPage();
  const called: string[] = [];
  const answers: Record<string, (...args: (() => void)[]) => unknown> = {
    act: async () => true,
    afterAct: (_, done) => done(),
  };
  const { mood, spot, codeTone, pushNudge, ...rest } = Object.fromEntries(
    MEMBERS.map((name) => [
      name,
      (...args: (() => void)[]) => {
        called.push(name);
        if (name === broken) throw new Error('broken');
        return answers[name]?.(...args);
      },
    ]),
  );
  vi.stubGlobal('HalcyraActions', { mood, parseTags: () => ({ mood: 'happy' }) });
  vi.stubGlobal('HalcyraPlans', { spot });
  vi.stubGlobal('HalcyraVoice', { codeTone, pushNudge });
  Object.assign(page.brain.talk, rest, { tagsOf: () => ({ go: 'park' }) });
  Object.assign(page.brain.memory, rest);

  await exchange(page, 'come to the park', EVENTFUL);
  // Without an action there is nothing to wait for.
  expect([...new Set(called)]).toEqual(MEMBERS.filter((name) => broken !== 'act' || name !== 'afterAct'));
  expect(page.savedLines().slice(1)).toEqual(['Leo: on my way', 'thought: Finally.', 'note: Friendship +2']);
});

it('the next answer waits until an action has played out', async () => {
  const page = await startPage();
  Object.assign(page.brain.talk, {
    tagsOf: (action: string | null) => action && { go: 'park' },
    act: async () => true,
    afterAct: (_: unknown, done: () => void) => setTimeout(done, 9000),
  });
  page.ai.script.push({ ...says('coming'), do: 'go to the park' });
  page.threads.send(LEO, 'come');
  await until(() => page.state().actHold);
  page.threads.send(LEO, 'hurry');
  await pass(8);
  expect(page.lines().slice(1)).toEqual(['Leo: coming', 'Mia: hurry (delivered)']);
  await page.settle();
  expect(page.lines().slice(2)).toEqual(['Mia: hurry (read)', 'Leo: ok']);
});

it.each([
  { yes: true, done: [{ by: 'code' }] },
  { yes: false, done: [] },
])("code's verdict on a suggestion holds over the reply's own action ($yes)", async ({ yes, done }) => {
  const page = await startPage();
  const acted: unknown[] = [];
  Object.assign(page.brain.talk, {
    suggestion: async () => ({ yes, tags: { by: 'code' }, line: 'You have decided.' }),
    tagsOf: () => ({ by: 'model' }),
    act: async (tags: unknown) => acted.push(tags),
  });
  await exchange(page, 'dance with me', { ...says('well'), do: 'dance' });
  expect(page.ai.requests[0]).toContain('You have decided.');
  expect(acted).toEqual(done);
});

it('a thought comes at most once in eight texts', async () => {
  const page = await startPage();
  for (let turn = 1; turn <= 5; turn++)
    await exchange(page, 'and?', { ...says(`so ${turn}`), thought: `turn ${turn}` });
  expect(page.lines().filter((line) => line.startsWith('thought'))).toEqual([
    'thought: turn 1',
    'thought: turn 5',
  ]);
});
