/*
 * Checks which parts systemPrompt writes and in what order, for replies, calls and texts the Zoi
 * starts. With the scene's prompt texts, T answers with its key and variables in angle brackets,
 * and the brain stubs return marker words. That lets outline cut a prompt down to one word per
 * paragraph, to be compared with an expected line.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { chatOf, felix, felixContext, mina, setScene } from '../../../../tests/support/dm-scene';
import { changeBrain, FELIX, withBrain } from '../../../../tests/support/node';
import type { ReplyContext } from '../reply-context';
import { systemPrompt } from './system';

/**
 * Fills nearly every optional part, so that a missing word in an outline means a part was left out
 * on purpose. Values that are printed bare, such as 'who' or 'moments', serve as their own
 * markers. Clearing sections lets the looks through.
 */
const FULL: Partial<ReplyContext> = {
  content: 'content',
  voice: 'voice',
  personality: 'p',
  ownFacts: 'o',
  facts: ['steady'],
  factsNow: ['changing'],
  liveWho: 'who',
  live: 'l',
  otherFacts: 'o',
  otherFeelings: 'f',
  memory: 'wholeMemory',
  memorySteady: 'memory',
  opinion: 'o',
  notes: 'n',
  gameMem: 'g',
  knows: 'k',
  moments: { steady: 'moments', live: 'liveMoments' },
  named: 'named',
  looks: ['tall'],
  extras: 'extras',
  kin: 'siblings',
  sections: undefined,
};

const KNOWLEDGE =
  'dm.ownFacts dm.facts who dm.otherFacts memory dm.notes dm.gameMem dm.knows moments dm.looks';
const LIMITS = 'romance romance.kin loyalty';

async function promptFor(more: Partial<ReplyContext>): Promise<string> {
  // Seven thoughts of the answering Zoi are two more than the prompt shows, and the one from the
  // other side must not show up at all.
  const thoughts = [1, 2, 3, 4, 5, 6, 7].map((n) => felix(`t${n}`, { k: 'thought' }));
  const conv = chatOf([...thoughts, mina('theirs', { k: 'thought' })]);
  return systemPrompt(await felixContext(conv, more), conv, FELIX);
}

/** The first word of each paragraph. */
const outline = (prompt: string): string =>
  prompt
    .split('\n\n')
    .map((part) => /[\w.]+/.exec(part)?.[0])
    .join(' ');

beforeEach(() => {
  setScene();
  withBrain({
    HalcyraChat: {
      groundingText: ({ v2 }) => (v2 ? 'groundingV2' : 'grounding'),
      romanceRules: (_ties, _other, _partner, flirt) => `romance flirt=${flirt}`,
      loyaltyText: () => 'loyalty',
      // The empty rule in the middle shows that a blank one leaves no paragraph behind.
      replyRules: () => ['rule1', '', 'rule2'],
      langLine: (_other, first) => `language first=${first}`,
    },
  });
});

describe('the order of the parts', () => {
  const classic = `preamble content dm.intro grounding ${LIMITS} rule1 rule2 chat.with.dm dm.youAre voice dm.personality ${KNOWLEDGE}`;
  const whoFirst = `preamble dm.intro dm.youAre chat.with.dm voice dm.personality ${KNOWLEDGE} content groundingV2 ${LIMITS} rule1 rule2`;
  const call = `preamble content dm.intro grounding ${LIMITS} dm.youAre voice dm.personality ${KNOWLEDGE} call.dm call.reason`;
  // Here the changing parts stand among the steady ones, and wholeMemory takes the place of
  // memory. The thoughts come from the conversation and not from FULL.
  const milestone =
    'preamble content dm.intro chat.with.first dm.youAre voice dm.personality dm.ownFacts grounding romance ' +
    'romance.kin dm.facts dm.live dm.otherFacts dm.otherFeelings wholeMemory dm.opinion dm.notes dm.gameMem ' +
    'dm.knows moments liveMoments named dm.looks reply.thoughts extras dm.initiate language';
  // A text of the Zoi's own accord differs from a milestone in its grounding, has no looks, and
  // closes with a warning against repeating what was said. The space before dm.looks goes too, or
  // the outline would hold two in a row.
  const ownAccord = milestone
    .replace('grounding', 'grounding.first')
    .replace(' dm.looks', '')
    .replace('dm.initiate', 'dm.proactive talk.proactive.repeat');
  const unblock = milestone.replace('chat.with.first', 'chat.with.dm').replace('dm.initiate', 'dm.unblock');

  it.each<[string, Partial<ReplyContext>, string]>([
    ['classic', { style: 'classic' }, classic],
    ['no style', { style: '' }, classic],
    ['any other style', { style: 'cydonia' }, whoFirst],
    ['a call, whatever the style', { style: 'claude', onCall: true, callReason: 'news' }, call],
    ['a milestone', { style: 'claude', initiate: 'wedding' }, milestone],
    ['a first text', { initiate: 'bored', proactive: true, said: ['hi'] }, ownAccord],
    ['an unblock decision', { initiate: 'deciding', unblock: { since: 'a day' } }, unblock],
  ])('%s', async (_, more, expected) => {
    expect(outline(await promptFor({ ...FULL, ...more }))).toBe(expected);
  });

  it('tells somebody on a call the language that the player chose, before what to do', async () => {
    // The language line is written only when the settings hold a reply language, so the outlines
    // for calls above go without it.
    changeBrain({ HalcyraChat: { getCfg: () => ({ replyLang: 'Korean' }) } });
    expect(outline(await promptFor({ onCall: true }))).toMatch(/ language call\.dm$/);
    // A Zoi still deciding whether to call gets no language line, so the request follows straight
    // on the role.
    expect(outline(await promptFor({ onCall: true, callDecision: true }))).toMatch(
      / dm\.youAre call\.decide$/,
    );
  });

  it('wraps the tagged style in sections, and leaves out one that is empty', async () => {
    // No knowledge is given, so game_state_and_memories is gone together with its tags. A tag sits
    // one line break from its body, while parts within a section are a blank line apart, which is
    // why the pieces joined here begin and end in mid-section.
    expect(await promptFor({ style: 'claude', romanceOff: true, otherPro: 'they/them', nickname: 'J' })).toBe(
      [
        '<preamble>',
        '<frame.cl>',
        '<scene>\n<dm.youAre situation=<dm.situation.reply> nickname= <dm.nickname nickname=J>>',
        '<chat.with.dm otherPro= (they/them)>\n</scene>',
        '<rules>\ngroundingV2',
        'romance flirt=false\n<romance.off>',
        'loyalty\n</rules>',
        '<reply_instructions>\nrule1',
        'rule2\n</reply_instructions>',
      ].join('\n\n'),
    );
  });
});

it("shows a first text the Zoi's own last five thoughts and the changing facts", async () => {
  // Of t1 to t7 the last five remain, t3 to t7, oldest first.
  const prompt = await promptFor({ ...FULL, initiate: 'wedding' });
  expect(prompt).toContain('<reply.thoughts thoughts=- t3\n- t4\n- t5\n- t6\n- t7>');
  expect(prompt).toContain('<dm.facts facts=steady\nchanging>');
});

it('leaves the looks out of a reply that is not about them', async () => {
  // Unlike FULL, this keeps the scene's own sections, which hold the looks back.
  expect(await promptFor({ looks: ['tall'] })).not.toContain('dm.looks');
});

it('falls back on the prompt texts without the Talk brain, and on the context alone without those', async () => {
  withBrain({ HalcyraChat: {} });
  expect(outline(await promptFor({}))).toBe(
    'preamble dm.intro dm.youAre chat.with.dm grounding romance.rules',
  );
  // Without prompt texts T yields nothing, so just the parts that pass on a context value
  // unchanged are left.
  withBrain({ HalcyraPrompts: undefined });
  expect(await promptFor(FULL)).toBe('voice\n\nwho\n\nmemory\n\nmoments\n\ncontent');
});
