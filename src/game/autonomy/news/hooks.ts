/*
 * Supplies the functions through which the news modules ask about the game: names, ages,
 * friendship, moods, traits and who matters to the player. Session, world and services are looked
 * up when a hook is called, so the answers follow a change of save or of played Zoi. Ids arrive as
 * numbers or strings and are turned into strings before they are compared.
 */
import { shownName } from '../../../conversations/names';
import { bgCall } from '../../../core/command';
import { saveGame, saveState } from '../../../core/host-env';
import { services } from '../../../core/services';
import { clock, contactById, session } from '../../../core/session';
import { getConv } from '../../store/records';
import { world } from '../../town/world';
import { friendship, levelledLogOf, listIn, played } from '../hooks';
import { buffsOf } from './grief';

const TOP_VALUES = 2;
/**
 * Exclusive: a value of exactly 60 is not a core value.
 */
const CORE_VALUE_ABOVE = 60;

/**
 * The cached name wins over the conversation's. A result equal to the id means that no name was
 * found, and becomes an empty string, so callers can test it for truth.
 */
export function nameOf(zoi: string): string {
  const id = String(zoi);
  const name = session.nameCache[id] || shownName(getConv(id), id);
  return name === id ? '' : name;
}

export const age = (id: string): string => world.ageById[id] ?? '';

export const named = (): string[] => Object.keys(session.nameCache).filter((id) => session.nameCache[id]);

/** What every news module gets. */
export const recordHooks = () => ({
  news: services.HalcyraNews,
  state: saveState,
  save: saveGame,
  log: levelledLogOf('news'),
  nameOf,
});

/** The same, for a module that goes by the time and by who is played. */
export const townHooks = () => ({ ...recordHooks(), played, age, clock: () => clock });

export const between = async (a: string, b: string) => ({ Friendship: await friendship(bgCall, a, b) });

/**
 * Looks at the conversation that `a` has with `b`, not the reverse. Having no conversation yet
 * counts as being able to text.
 */
export const canText = (a: string, b: string): boolean => !getConv(b, false, String(a))?.block;

/** What the others know stays in the record without effect. */
export function newsMatters(zoi: string): boolean {
  const [id, me] = [String(zoi), session.ownerId];
  // With nobody played there is no household to measure by, so everything matters.
  if (!me || id === me || contactById(id)) return true;
  // The first test is needed because two Zois without a known home would otherwise match,
  // undefined being equal to undefined.
  return Boolean(world.homeOf[me]) && world.homeOf[id] === world.homeOf[me];
}

export const snoopHooks = {
  known: (bag: string): boolean => Boolean(services.HalcyraNewsMoves?.m?.[bag]),
  // The tags are accepted under either capitalisation of the field.
  async rowTags(bag: string): Promise<string[]> {
    const row = await bgCall('data.table_get', { alias: 'InteractionBag', row: bag });
    return listIn(row?.interactionBagTags ?? row?.InteractionBagTags);
  },
  // Moods without a row are passed on with an empty id; the day is dropped.
  buffs: async (id: string) => (await buffsOf(id)).map(({ row, other }) => ({ id: row, other })),
  watched: (): string[] =>
    [session.ownerId, ...session.contacts.map(({ entity_id }) => entity_id)].filter(Boolean).map(String),
};

/** A Zoi's leanings, from their traits and what they value most. */
export async function dials(id: string): Promise<unknown> {
  const [character, views] = await Promise.all([
    bgCall('entity.reflect', { entity_id: Number(id), component: 'Trait' }),
    bgCall('entity.reflect', { entity_id: Number(id), component: 'Perspective' }),
  ]);
  const ranked = Object.entries(views?.perspectives ?? {})
    .map(([key, view]) => ({ key, value: view?.value ?? 0 }))
    .sort((a, b) => b.value - a.value);
  // With Fun 60, Love 90 and Rules 10, `top` is Love and Fun, while `core` is Love alone.
  const values = {
    top: ranked.slice(0, TOP_VALUES).map(({ key }) => key),
    core: ranked.filter(({ value }) => value > CORE_VALUE_ABOVE).map(({ key }) => key),
  };
  const traits = [...listIn(character?.traitIdList), ...listIn(character?.characteristics)];
  return services.HalcyraCastRules?.dials?.({ traits, values }) ?? {};
}
