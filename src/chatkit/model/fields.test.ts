/*
 * Checks which optional fields and prompt sections are chosen from the facts of a chat, and which
 * JSON schema the options lead to. The choices are compared as lists of the names switched on, in
 * the order the code returns them.
 */
import { describe, expect, it } from 'vitest';
import { type FieldFacts, fieldsFor, type SectionFacts, sectionsFor } from './fields';
import { type ReplySchemaOptions, replySchema } from './schema';

const asked = (flags: Record<string, boolean>) => Object.keys(flags).filter((name) => flags[name]);

// One seed serves all rows, so the rolls are the same in each: the call roll passes the 0.35 of a
// partner but not the 0.25 of a best friend. "cellar" is not the whole word "cell", and a
// friendship of -9 stays just above the -10 that asks for a block.
it.each<[FieldFacts, string[]]>([
  [{ burst: ['cellar'], friendship: -9, tier: 'best' }, []],
  [{ burst: ['try', '(555) 123-4567'], tier: 'partner' }, ['save', 'call', 'replyTo']],
  [{ english: false, friendship: -10 }, ['act', 'save', 'block']],
  [{ hostileLately: true, codeRead: true, named: true, telling: true }, ['about', 'texterMood']],
  [{ asked: true, canAct: false }, []],
])('asks %j for the fields %j', (facts, fields) => {
  // The facts are spread last, so a row can take an ability away, as the last one does with
  // canAct.
  const able = { canAct: true, canSave: true, canCall: true, canBlock: true };
  expect(asked(fieldsFor({ seed: 'abc', ...able, ...facts }))).toEqual(fields);
});

// "<30" is no heart because a digit follows the 3. "cute" is both a looks and a flirt word, but
// closed romance drops flirt even for texts that code cannot read.
it.each<[SectionFacts, string[]]>([
  [{ burst: ['sunday hotel <30'] }, []],
  [{ burst: ['you<3', 'I turned 30 in the rain'] }, ['flirt', 'weather', 'birthday']],
  [{ burst: ['so cute'], romanceClosed: true }, ['looks']],
  [{ english: false, romanceClosed: true }, ['looks', 'weather', 'birthday', 'family']],
])('sends %j the sections %j', (facts, sections) => expect(asked(sectionsFor(facts))).toEqual(sections));

describe('replySchema', () => {
  it.each<[ReplySchemaOptions, properties: string, required: string]>([
    [{}, 'status texts thought feel react reply_to', 'status texts'],
    [
      {
        thought: false,
        react: false,
        replyTo: false,
        call: true,
        news: true,
        bond: true,
        bondReq: true,
        act: true,
      },
      'status texts feel do bond about texter_mood call',
      'status texts bond',
    ],
    [{ kind: 'initiate', reason: true }, 'status texts thought reason', 'status texts'],
    [
      { kind: 'unblock', waitDays: true },
      'unblock status texts thought wait_days feel',
      'unblock status texts',
    ],
    [
      { kind: 'unblock', waitDays: true, keepBond: true },
      'unblock status texts thought bond wait_days',
      'unblock status texts',
    ],
  ])('orders the properties of %j', (options, properties, required) => {
    // Joining the keys checks their order as well as their presence.
    const { schema } = replySchema(options);
    expect(Object.keys(schema.properties).join(' ')).toBe(properties);
    expect(schema.required.join(' ')).toBe(required);
  });

  // The 2.7 is rounded down to 2.
  it('leaves a Zoi who must answer no way out', () => {
    expect(replySchema({ answer: true, maxTexts: 2.7 }).schema.properties).toMatchObject({
      status: { enum: ['reply'] },
      texts: { maxItems: 2, minItems: 1 },
    });
  });
});
