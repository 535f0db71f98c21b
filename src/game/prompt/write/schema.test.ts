/*
 * Checks which properties dmSchema offers for a given reply context, and that replyRules hands the
 * brain the same choice. The shared context chooses no fields and switches calls and pleading on,
 * so a case names only what it changes and expects the full list less what that takes away.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { chatOf, felixContext, setScene } from '../../../../tests/support/dm-scene';
import { withBrain } from '../../../../tests/support/node';
import type { CodeRead } from '../../../core/brain/social';
import type { ReplyContext } from '../reply-context';
import { replyRules } from './rules';
import { dmSchema, offeredFields } from './schema';

const plead = [{ id: '303', name: 'Ada' }];
/**
 * An empty object will do, since only its presence is looked at.
 */
const codeRead = {} as CodeRead;
/**
 * The order counts as well as the names, because the tests compare it with the schema's keys as an
 * ordered list.
 */
const ALL =
  'status texts thought feel mood do save bond about texter_mood tone block plead call react reply_to';
const without = (...fields: string[]) => ALL.split(' ').filter((field) => !fields.includes(field));

const contextWith = (more: Partial<ReplyContext>) =>
  felixContext(chatOf([]), { fields: undefined, canCall: true, plead, ...more });

beforeEach(() => {
  // dmSchema offers mood and do only while HalcyraActions is there, so even an empty one has to be
  // in place.
  setScene();
  withBrain({ HalcyraActions: {} });
});

it.each<[string, Partial<ReplyContext>, string[]]>([
  ['nothing chosen', {}, without()],
  ['code reading the texts', { codeRead }, without('block', 'plead')],
  ['a plan without a thought', { turn: { thought: false } }, without('thought')],
  ['acting switched off', { act: false }, without('do')],
  ['no bond', { bond: false }, without('bond', 'about', 'texter_mood', 'tone')],
  ['a first text', { initiate: 'bored', proactive: true }, ['status', 'texts', 'thought', 'reason']],
  ['a plan text', { initiate: 'lunch', proactive: true, plan: true }, ['status', 'texts', 'thought']],
  [
    'an unblock',
    { initiate: 'x', unblock: {} },
    ['unblock', 'status', 'texts', 'thought', 'bond', 'wait_days'],
  ],
])('offers its fields with %s', async (_, more, fields) => {
  expect(Object.keys(dmSchema(await contextWith(more)).schema.properties)).toEqual(fields);
});

it('asks for the same in the rules as in the schema', async () => {
  const rules = vi.fn(() => []);
  withBrain({ HalcyraChat: { replyRules: rules } });
  // Block is chosen here while code reads the texts, so offeredFields has to turn it off again on
  // both sides.
  const ctx = await contextWith({ codeRead, turn: { answer: true, maxTexts: 2 } });
  ctx.fields = { ...offeredFields(ctx), block: true, react: false };
  replyRules(ctx);
  expect(rules).toHaveBeenCalledWith(
    expect.objectContaining({ react: false, block: false, plead: [], answer: true, act: true }),
  );
  const { properties } = dmSchema(ctx).schema;
  expect(Object.keys(properties)).toEqual(without('react', 'block', 'plead'));
  expect(properties).toMatchObject({ status: { enum: ['reply'] }, texts: { maxItems: 2, minItems: 1 } });
});
