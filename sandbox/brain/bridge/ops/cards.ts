import type { ResultOf } from '../../../../src/companion/link/protocol/ops';
import { globals } from '../../surroundings';
import { type Answers, door, member, need, person, phone, record, text, zoi } from '../reach';

type Names = 'feelings' | 'gameMem' | 'traits' | 'looks' | 'facts' | 'likes' | 'calendar' | 'plan.cancel';

const chat = <Answer>(name: string, ...args: unknown[]) =>
  need(member<Answer>(globals.HalcyraChat, name))(...args);
const news = <Answer>(name: string, ...args: unknown[]) =>
  need(member<Answer>(globals.HalcyraNews, name))(...args);

/** The phone has no brain to ask for these, so they travel with the traits. */
function quirksOf(id: string, traits: unknown) {
  const listed = (name: string) => member(globals.HalcyraVoice, name)?.(id, traits) ?? [];
  return {
    flavors: listed('flavorsOf'),
    habits: listed('habitsFor'),
    growth: listed('growthOf'),
    growthLines: listed('growthLines'),
  };
}

export const cardAnswers: Answers<Names | `bond.${string}` | `knows${string}`> = {
  feelings: ({ id }) => door().chat.feelingsData(zoi(id)),
  gameMem: ({ id, other }) => door().chat.gameMemories(zoi(id), other ? person(other) : undefined),
  looks: ({ id, name }) => door().looks.parts(zoi(id), text(name ?? '')),
  likes: ({ id }) => door().voice.likesNow(zoi(id)),
  facts: ({ id }) => chat<ResultOf<'facts'>>('profileFacts', zoi(id)),
  async traits({ id }) {
    const traits = await door().voice.traits(zoi(id));
    return traits && { ...traits, quirks: quirksOf(zoi(id), traits) };
  },

  'bond.get': ({ id }) => door().chat.bondGet(zoi(id)),
  'bond.set': ({ id, key, custom }) => chat<ResultOf<'bond.set'>>('bondSet', zoi(id), text(key), custom),
  'bond.edit': ({ id, edit }) => chat<ResultOf<'bond.edit'>>('bondEdit', zoi(id), record(edit)),
  'bond.reset': ({ id }) => door().chat.bondReset(id === null ? null : zoi(id)),

  calendar: ({ id }) => need(phone().calendarForPhone)(zoi(id)),
  'plan.cancel': ({ id }) => need(phone().planCancelFromPhone)(text(id)),

  knows: ({ id }) => news<ResultOf<'knows'>>('knownBy', zoi(id)),
  'knows.set': ({ id, key, patch }) => news('setKnowledge', zoi(id), text(key), record(patch)),
  'knows.forget': ({ id, key }) => news('forget', zoi(id), text(key)),
  'knows.item': ({ key, patch }) => news('editItem', text(key), record(patch)),
  'knows.add': ({ id, item }) => news('addKnowledge', zoi(id), record(item)),
  'knows.unlink': ({ key, who, on }) => news('setUnlinked', text(key), zoi(who), on === true),
};
