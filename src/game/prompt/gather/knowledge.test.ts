import { beforeEach, expect, it, vi } from 'vitest';
import {
  chatOf,
  JULES,
  jules,
  MIA,
  mia,
  miasContext,
  setScene,
  statsOf,
  withBrain,
} from '../../../../tests/support/dm-scene';
import { goodWords } from '../ports';
import { skHeardInChats, skNameRe } from './knowledge';

const miaWith = (id: string, name: string, last: number, texts: string[]) =>
  chatOf(
    texts.map((t, i) => mia(t, { from: i === 0 ? id : MIA })),
    { ids: [MIA, id], names: { [id]: name }, last },
  );

beforeEach(() => void setScene());

it.each([
  ['Jules Han', "JULES's car", true],
  ['Jules Han', 'Julesé and éJules', false],
  ['Jo Han', 'ask Jo', false],
  ['Jo  Han', 'ask jo han!', true],
  ['A.J. Lee', 'ask AxJx', false],
  ['Jo', 'Jo', undefined],
])('%s in "%s": %s', (name, text, found) => {
  expect(skNameRe(name)?.test(text)).toBe(found);
});

it("takes four lines from the Zoi's other chats, the newest chat first", () => {
  chatOf([mia('Jules!')], { last: 9 });
  miaWith('303', 'Ada Kim', 1, ['old Jules 1', 'old Jules 2']);
  miaWith('404', 'Ben Oh', 5, [`Jules ${'x'.repeat(200)}`, 'nobody', 'saw  Jules', 'Jules again']);
  expect(skHeardInChats(MIA, JULES, 'Jules Han')).toEqual([
    `In your chat with Ben, Ben texted: Jules ${'x'.repeat(134)}…`,
    'In your chat with Ben, you texted: saw Jules',
    'In your chat with Ben, you texted: Jules again',
    'In your chat with Ada, Ada texted: old Jules 1',
  ]);
});

it('tells family knowledge as steady and hearsay as changing, each with its source', async () => {
  withBrain({
    HalcyraChat: { sharedKnowledge: () => [{ line: 'Has a twin.' }] },
    HalcyraMemory: {
      heardAbout: () => [
        { t: 'quit the job', about: 'talk', when: 'yesterday' },
        { t: 'cried', about: '303', seen: true },
      ],
    },
  });
  const { facts, factsNow } = await miasContext(chatOf([]));
  expect(facts).toEqual(["What you know about Jules Han's family, because you are close:\n- Has a twin."]);
  expect(factsNow[1]?.split('\n').slice(1)).toEqual([
    '- quit the job (from talking with the player, yesterday)',
    '- cried (what you saw yourself)',
  ]);
});

it('answers a question by code, without counting the question as known', async () => {
  const asked = vi.fn(() => ({ line: 'knows', item: 'the move', again: true }));
  withBrain({ HalcyraNewsAct: { asked } });
  const ctx = await miasContext(chatOf([mia('hey'), jules('heard about Ada?')]));
  expect(ctx.askedNote).toBe('<dm.asked.knows item=the move> <dm.asked.again>');
  expect(asked).toHaveBeenCalledWith(MIA, JULES, 'heard about Ada?', {
    names: ['Mia'],
    skip: ['Mia Park', 'Jules Han'],
    docs: ['hey', '', '', '', '', ''],
    probe: false,
  });
});

it('offers a good word only with blockers who have a name, and only in a reply', async () => {
  setScene(statsOf({ Friendship: 60 }));
  vi.spyOn(goodWords, 'blocksOnMe').mockReturnValue([
    { id: '505', name: 'Unknown' },
    { id: '303', name: 'Ada' },
    { id: '404', name: 'Ben', dm: '101_404' },
  ]);
  withBrain({
    HalcyraVoice: { closeness: () => 'close' },
    HalcyraGoodWord: { canSpeak: (tier) => tier === 'close' },
    HalcyraTextRead: { askedGoodWord: () => ({ asked: true, name: 'Ben' }) },
  });
  const conv = chatOf([jules('can you talk to Ben for me')]);
  const ctx = await miasContext(conv);
  expect([ctx.plead.map(({ name }) => name), ctx.pleadNote]).toEqual([
    ['Ada', 'Ben'],
    '<dm.plead.fact blocker=Ben>',
  ]);
  expect((await miasContext(conv, { initiate: 'missed them' })).plead).toEqual([]);
});
