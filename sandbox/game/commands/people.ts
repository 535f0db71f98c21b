/*
 * Answers the commands about people by reading the sandbox world and shaping it into the game's
 * records. The main record is built by character, which the list of characters uses whole and the
 * contacts in part; entity.reflect looks up a reader by the component's name instead. Ids are
 * resolved by zoiFor, which takes the played Zoi when none is given and throws when nobody is
 * found. Nothing here changes the world.
 */
import type { Character, GameContact, HouseholdMember } from '../../../src/core/commands/people';
import type { Component, Reflection } from '../../../src/core/commands/reflection';
import { spaced } from '../../world/calendar';
import { fullName } from '../../world/person';
import { activityOf, isPupil } from '../../world/routine';
import { isFamily } from '../../world/ties';
import {
  acquaintances,
  everyone,
  household,
  living,
  spouseOf,
  tieBetween,
  type World,
  type Zoi,
} from '../../world/world';
import { type Commands, names, ok, refused, zoiFor } from './answers';

const CAR_ID = 7001;

/** The step of a relationship that each label stands for. */
const STEPS: Record<string, string> = {
  Spouse: 'Romance7',
  Dating: 'Romance6',
  Sweetheart: 'Romance6',
  'Best Friend': 'Friendship7',
  Friend: 'Friendship5',
};

/**
 * A pupil's job is hidden before the fields are filled: the job names are then '', yet
 * `has_career` is true and `employable` is false. An adult without a job gets the same empty names
 * with `has_career` false.
 */
function character(world: World, zoi: Zoi): Character {
  const spouse = spouseOf(world, zoi.id);
  const job = isPupil(zoi) ? undefined : zoi.job;
  return {
    entity_id: zoi.id,
    ...names(zoi),
    name: fullName(zoi),
    gender: zoi.gender,
    age_group: zoi.stage,
    is_married: spouse !== undefined,
    spouse_id: spouse?.id,
    job_name: job?.name ?? '',
    job_rank_name: job?.rank ?? '',
    has_career: job !== undefined || isPupil(zoi),
    employable: !isPupil(zoi),
    household_id: zoi.household,
    group_type: zoi.fixture ? 'StaticNpc' : 'Resident',
  };
}

const COMPONENTS: Partial<Record<Component, (world: World, zoi: Zoi) => Reflection>> = {
  // Numbers stay in a phone after their owner has died.
  MobileMessage: (world, { id }) => ({
    contactMap: Object.fromEntries(
      acquaintances(world, id)
        .filter(({ tie }) => tie.hasNumber)
        .map(({ zoi }) => [`(Value=${zoi.id})`, true]),
    ),
  }),
  // Keys have the form “(Value=12)” for the Zoi with id 12. A label that STEPS does not list,
  // family labels included, falls back to 'Friendship1', so family has to be read from the flag.
  Relationship: (world, { id }) => ({
    relationshipMap: Object.fromEntries(
      acquaintances(world, id).map(({ zoi, tie }) => [
        `(Value=${zoi.id})`,
        {
          bIsFamilyRelationship: isFamily(tie),
          relationshipInfoList: [{ iD: STEPS[tie.label] ?? 'Friendship1' }],
        },
      ]),
    ),
  }),
  // Spaces are taken out of the job's name and “_A” is added: “Night Nurse” becomes
  // “NightNurse_A”. Without a job the slots are an empty object. Unlike character, this does not
  // ask whether the Zoi is a pupil.
  Career: (_, { job }) => ({
    careerSlots: job ? { Main: { careerDtId: `${job.name.replaceAll(' ', '')}_A` } } : {},
  }),
};

export const PEOPLE_COMMANDS: Commands = {
  'entity.get_character_info': (game, { entity_id }) => ok(character(game.world, zoiFor(game, entity_id))),

  'entity.reflect'(game, { entity_id, component }) {
    const zoi = zoiFor(game, entity_id);
    // A request that names no component is answered with the vehicle; -1 stands for not riding in
    // any.
    if (!component)
      return ok({ vehicleContext: { ridingVehicleEntityId: { value: zoi.inCar ? CAR_ID : -1 } } });
    const read = COMPONENTS[component];
    return read ? ok(read(game.world, zoi)) : refused(`No such component: ${component}`);
  },

  'world.list_characters'({ world }, { alive_only, limit }) {
    // The dead are listed only when `alive_only` is exactly false; leaving it out means the
    // living.
    const listed = alive_only === false ? everyone(world) : living(world);
    // The limit is 100 when none is given, while a limit of 0 is kept and gives an empty list.
    return ok({ characters: listed.slice(0, limit ?? 100).map((zoi) => character(world, zoi)) });
  },

  'contacts.get_all'({ world }) {
    // With nobody played the list is empty and the command still succeeds; zoiFor is not used
    // here, as it could throw.
    const known = world.played === null ? [] : acquaintances(world, world.played);
    const contacts = known
      .filter(({ zoi }) => !zoi.dead)
      .map(({ zoi, tie }): GameContact => {
        // Taken from the full record so that the rules for pupils and marriage hold here too: a
        // pupil's contact shows no job.
        const { job_name, job_rank_name, is_married } = character(world, zoi);
        return {
          entity_id: zoi.id,
          ...names(zoi),
          relationship_label: tie.label,
          job_name,
          job_rank_name,
          current_site: activityOf(world, zoi).site.name,
          age_group_text: spaced(zoi.stage),
          is_married,
          portrait_url: '',
        };
      });
    return ok({ contacts });
  },

  'household.get_members'(game) {
    // Called without an id, so this is the played Zoi.
    const played = zoiFor(game);
    // The played Zoi gets an empty label, as there is no tie to oneself to look up; the others are
    // labelled from the played one's side.
    const members = household(game.world, played.household).map(
      (zoi): HouseholdMember => ({
        entity_id: zoi.id,
        ...names(zoi),
        relationship_label: zoi.id === played.id ? '' : tieBetween(game.world, played.id, zoi.id).label,
      }),
    );
    return ok({ household_id: played.household, members });
  },

  'crime.get_status': (game, { entity_id }) =>
    ok({ serving_sentence: zoiFor(game, entity_id).jailed === true }),

  'emotion.get_current': (game, { entity_id }) => ok({ emotion: zoiFor(game, entity_id).mood }),
};
