/*
 * Answers the phone's requests for what its cards show about a Zoi: feelings, traits, looks, bond,
 * calendar and knowledge. Each entry puts the arguments through the helpers of `reach` where
 * needed and hands them to the game module that owns the data, so nothing is kept here.
 */
import type { Traits } from '../../../../src/core/brain/voice';
import { globals } from '../../surroundings';
import { type Answers, door, need, person, phone, record, text, zoi } from '../reach';

type Names = 'feelings' | 'gameMem' | 'traits' | 'looks' | 'facts' | 'likes' | 'calendar' | 'plan.cancel';

/**
 * Fetched at each request and not on loading, so the news module may be set up later than this
 * one.
 */
const news = () => need(globals.HalcyraNews);

/** The phone has no brain to ask for these, so they travel with the traits. */
function quirksOf(id: string, traits: Traits) {
  // The voice module and each of its methods may be missing. The phone then gets empty lists,
  // never a missing field.
  const voice = globals.HalcyraVoice;
  return {
    flavors: voice?.flavorsOf?.(id) ?? [],
    habits: voice?.habitsFor?.(id, traits) ?? [],
    growth: voice?.growthOf?.(id) ?? [],
    growthLines: voice?.growthLines?.(id) ?? [],
  };
}

export const cardAnswers: Answers<Names | `bond.${string}` | `knows${string}`> = {
  feelings: ({ id }) => door().chat.feelingsData(zoi(id)),
  gameMem: ({ id, other }) => door().chat.gameMemories(zoi(id), other ? person(other) : undefined),
  looks: ({ id, name }) => door().looks.parts(zoi(id), text(name ?? '')),
  likes: ({ id }) => door().voice.likesNow(zoi(id)),
  facts: ({ id }) => need(globals.HalcyraChat?.profileFacts)(zoi(id)),
  async traits({ id }) {
    const traits = await door().voice.traits(zoi(id));
    // Without traits the empty result goes through as it is, with no quirks added. Otherwise a
    // copy is sent, so the quirks don't end up in the voice module's own object.
    return traits && { ...traits, quirks: quirksOf(zoi(id), traits) };
  },

  'bond.get': ({ id }) => door().chat.bondGet(zoi(id)),
  'bond.set': ({ id, key, custom }) => door().chat.bondSet(zoi(id), key, custom),
  'bond.edit': ({ id, edit }) => door().chat.bondEdit(zoi(id), record(edit)),
  'bond.reset': ({ id }) => door().chat.bondReset(id === null ? null : zoi(id)),

  calendar: ({ id }) => need(phone().calendarForPhone)(zoi(id)),
  'plan.cancel': ({ id }) => need(phone().planCancelFromPhone)(text(id)),

  knows: ({ id }) => need(news().knownBy)(zoi(id)),
  'knows.set': ({ id, key, patch }) => need(news().setKnowledge)(zoi(id), text(key), record(patch)),
  'knows.forget': ({ id, key }) => need(news().forget)(zoi(id), text(key)),
  'knows.item': ({ key, patch }) => need(news().editItem)(text(key), record(patch)),
  'knows.add': ({ id, item }) => need(news().addKnowledge)(zoi(id), record(item)),
  'knows.unlink': ({ key, who, on }) => need(news().setUnlinked)(text(key), zoi(who), on === true),
};
