/*
 * Pins down when a name counts as mentioned, which lines from other chats reach the prompt, and
 * how family knowledge, hearsay, news questions and good words end up in the context. Two tests
 * call the name matcher and the chat search directly; the others install a stub brain with
 * `withBrain` and read what `felixContext` returns. Chats, names and brain have to be in place
 * before the context is built.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { chatOf, felix, felixContext, mina, setScene, statsOf } from '../../../../tests/support/dm-scene';
import { FELIX, MINA, withBrain } from '../../../../tests/support/node';
import { session } from '../../../core/session';
import { skHeardInChats, skNameRe } from './knowledge';

const felixWith = (id: string, name: string, last: number, texts: string[]) =>
  chatOf(
    texts.map((t, i) => felix(t, { from: i === 0 ? id : FELIX })),
    { ids: [FELIX, id], names: { [id]: name }, last },
  );

// `void` drops the result of `setScene`, since Vitest would run a function returned from
// `beforeEach` as a cleanup.
beforeEach(() => void setScene());

// `undefined` stands for no pattern at all: "Jo" has two letters where a name that is not East
// Asian needs three, so `skNameRe` gives null.
it.each([
  ['Mina Park', "MINA's car", true],
  ['Mina Park', 'Minaé and éMina', false],
  ['Jo Han', 'ask Jo', false],
  ['Jo  Han', 'ask jo han!', true],
  ['A.J. Lee', 'ask AxJx', false],
  ['Jo', 'Jo', undefined],
  ['Оля Ким', 'это моя воля, я ухожу от него', false],
  ['Оля Ким', 'Оля, ты где?', true],
  ['علي حسن', 'سلام عليك', false],
  ['민준 김', '어제 김민준이랑 밥 먹었어', true],
  ['지우 박', '지우개 좀 빌려줘', false],
  ['美咲 田中', '美咲に会った', true],
  ['美咲 田中', '昨日美咲が泣いてた', true],
  ['サラ 田中', '昨日サラが泣いてた', true],
  ['サラ 田中', '昨日サラダを食べた', false],
])('%s in "%s": %s', (name, text, found) => {
  expect(skNameRe(name)?.test(text)).toBe(found);
});

// Five texts fit, three from Ben's chat and two from Ada's, and the cap of four drops "old Mina
// 2". Mina's own chat is the newest at 9 but gives nothing, because she is in it.
it("takes four lines from the Zoi's other chats, the newest chat first", () => {
  chatOf([felix('Mina!')], { last: 9 });
  felixWith('303', 'Ada Kim', 1, ['old Mina 1', 'old Mina 2']);
  felixWith('404', 'Ben Oh', 5, [`Mina ${'x'.repeat(200)}`, 'nobody', 'saw  Mina', 'Mina again']);
  // "Mina " takes 5 characters, so 135 of the 200 x's fit into the limit of 140 before the
  // ellipsis.
  expect(skHeardInChats(FELIX, MINA, 'Mina Park')).toEqual([
    `In your chat with Ben, Ben texted: Mina ${'x'.repeat(135)}…`,
    'In your chat with Ben, you texted: saw Mina',
    'In your chat with Ben, you texted: Mina again',
    'In your chat with Ada, Ada texted: old Mina 1',
  ]);
});

it('tells family knowledge as steady and hearsay as changing, each with its source', async () => {
  withBrain({
    HalcyraChat: { sharedKnowledge: () => [{ line: 'Has a twin.' }] },
    HalcyraMemory: {
      // The second item has an id in `about` as well, which shows that `seen` is looked at first.
      heardAbout: () => [
        { t: 'quit the job', about: 'talk', when: 'yesterday' },
        { t: 'cried', about: '303', seen: true },
      ],
    },
  });
  const { facts, factsNow } = await felixContext(chatOf([]));
  expect(facts).toEqual(["What you know about Mina Park's family, because you are close:\n- Has a twin."]);
  expect(factsNow[1]?.split('\n').slice(1)).toEqual([
    '- quit the job (from talking with the player, yesterday)',
    '- cried (what you saw yourself)',
  ]);
});

it('answers a question by code, without counting the question as known', async () => {
  const asked = vi.fn(() => ({ line: 'knows', item: 'the move', again: true }));
  withBrain({ HalcyraNewsAct: { asked } });
  const ctx = await felixContext(chatOf([felix('hey'), mina('heard about Ada?')]));
  expect(ctx.askedNote).toBe('<dm.asked.knows item=the move> <dm.asked.again>');
  expect(asked).toHaveBeenCalledWith(FELIX, MINA, 'heard about Ada?', {
    names: ['Felix'],
    skip: ['Felix Brandt', 'Mina Park'],
    docs: ['hey', '', '', '', '', ''],
    probe: false,
  });
});

// 505 has no name and drops out. Ada comes first in the list, yet the note is about Ben, because
// the name read from the burst wins over the first candidate.
it('offers a good word only with blockers who have a name, and only in a reply', async () => {
  setScene(statsOf({ Friendship: 60 }));
  chatOf([], { ids: [MINA, '404'], names: { 404: 'Ben Oh' }, block: { by: '404' } });
  session.nameCache[303] = 'Ada Kim';
  withBrain({
    HalcyraVoice: { closeness: () => 'close' },
    HalcyraChat: { talkBlockList: () => ['505', '303'].map((id) => ({ id, block: { by: id } })) },
    HalcyraGoodWord: { room: () => true, canSpeak: (tier) => tier === 'close' },
    HalcyraTextRead: { askedGoodWord: () => ({ asked: true, name: 'Ben' }) },
  });
  const conv = chatOf([mina('can you talk to Ben for me')]);
  const ctx = await felixContext(conv);
  expect([ctx.plead.map(({ name }) => name), ctx.pleadNote]).toEqual([
    ['Ada', 'Ben'],
    '<dm.plead.fact blocker=Ben>',
  ]);
  expect((await felixContext(conv, { initiate: 'missed them' })).plead).toEqual([]);
});
