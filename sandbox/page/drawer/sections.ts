/*
 * Describes the drawer sections that show and change the state of the game: who is played,
 * somebody else, time, the phone and the screens. Each builder returns a plain section whose
 * getters read the live state, so a refresh also shows changes made outside the drawer. Changes go
 * out through the global sandbox object or playAs. Only the neighbours section holds state of its
 * own, the person last chosen.
 */
import type { Game } from '../../game/game';
import { MENU_ENTRY } from '../../game/levers';
import type { BlockingScreen, GameWindow } from '../../game/screens';
import { DAY_MINUTES, SEASON_DAYS, spaced, WEATHERS, type Weather } from '../../world/calendar';
import { fullName, LIFE_STAGES, type LifeStage, MOODS, type Mood } from '../../world/person';
import { activityOf } from '../../world/routine';
import { SAVE_NAMES, SAVES } from '../../world/saves';
import { chatKey } from '../../world/saves/chats';
import { living, playedZoi, type Zoi } from '../../world/world';
import { SCREEN_WORDS, WINDOW_WORDS } from '../overlays';
import { playAs } from '../town/person-card';
import { buttons, type Control, note, type Option, type Section } from './controls';

/**
 * The id stays the value that setters receive; spacing touches the label alone.
 */
const named = (ids: readonly string[]): Option[] => ids.map((id) => [id, spaced(id)]);

/**
 * Option values are text, so ids are turned into strings here and back into numbers in the
 * setters.
 */
const townsfolk = ({ world }: Game): Option[] => living(world).map((zoi) => [String(zoi.id), fullName(zoi)]);

const player = (game: Game): Section => ({
  title: 'Who you play',
  controls: [
    {
      kind: 'choice',
      label: 'Played Zoi',
      // The empty value stands for playing nobody.
      options: () => [...townsfolk(game), ['', 'Nobody']],
      get: () => String(game.world.played ?? ''),
      // An empty string is falsy but "0" is not, so a person with id 0 would still be played.
      set: (id) => (id ? playAs(game, Number(id)) : sandbox.play(null)),
    },
    {
      kind: 'switch',
      label: 'In a car',
      // With nobody played this compares undefined with true, which leaves the switch off.
      get: () => playedZoi(game.world)?.inCar === true,
      // Compared with null and not by truth, so id 0 counts. With nobody played the switch does
      // nothing and the next refresh unticks it.
      set: (on) => game.world.played !== null && sandbox.putInCar(game.world.played, on),
    },
    buttons(
      ...SAVE_NAMES.map((save): [string, () => void] => [
        `Load “${SAVES[save].title}”`,
        () => sandbox.loadSave(save),
      ]),
    ),
    note(
      'Somebody from another home is a household switch. The two saves give the same ids to other people.',
    ),
  ],
});

function neighbours(game: Game): Section {
  let chosen = 0;
  // Works out the person afresh on each call, as the one chosen may since have died or become the
  // played one. With others 4 and 7 and 7 chosen it gives 7; once 7 is played it falls back to 4,
  // the first left. The starting 0 normally matches nobody and so also gives the first.
  function them(): Zoi {
    const others = living(game.world).filter(({ id }) => id !== game.world.played);
    return sandbox.zoi(others.find(({ id }) => id === chosen)?.id ?? others[0]?.id ?? chosen);
  }
  // Makes a switch about the chosen person. Both directions look the person up again, so the
  // switch follows the choice above it, and the getter may return anything truthy.
  const flag = (
    label: string,
    get: (zoi: Zoi) => unknown,
    set: (id: number, on: boolean) => void,
  ): Control => ({
    kind: 'switch',
    label,
    get: () => Boolean(get(them())),
    set: (on) => set(them().id, on),
  });
  // Counts only a block whose by field is this person's id as text, so one placed by the player
  // leaves the switch off. A chat with no record or no block gives undefined and so false.
  const blocks = ({ id }: Zoi): boolean =>
    sandbox.savedState().convos?.[chatKey(game.world.played ?? 0, id)]?.block?.by === String(id);
  return {
    title: 'Somebody else',
    controls: [
      {
        kind: 'choice',
        label: 'Who',
        // The played person is left out, matching the filter in them(), so the list and the
        // fallback agree.
        options: () => townsfolk(game).filter(([id]) => Number(id) !== game.world.played),
        // Shows the person actually in use, not the stored choice, so a fallback is visible in the
        // list.
        get: () => String(them().id),
        set(id) {
          chosen = Number(id);
        },
      },
      {
        kind: 'choice',
        label: 'Mood',
        options: () => named(MOODS),
        get: () => them().mood,
        set: (mood) => sandbox.setMood(them().id, mood as Mood),
      },
      {
        kind: 'choice',
        label: 'Life stage',
        options: () => named(LIFE_STAGES),
        get: () => them().stage,
        set: (stage) => sandbox.setStage(them().id, stage as LifeStage),
      },
      flag('Asleep', (zoi) => activityOf(game.world, zoi).asleep, sandbox.sleep),
      flag('In jail', (zoi) => zoi.jailed, sandbox.jail),
      flag('Has blocked you', blocks, sandbox.block),
      buttons(['Kill', () => sandbox.kill(them().id)]),
    ],
  };
}

/**
 * The jump buttons count in minutes, which is why an hour is 60 and a season is a day's minutes
 * times its days.
 */
const time = (game: Game): Section => ({
  title: 'Time and weather',
  controls: [
    { kind: 'switch', label: 'Paused', get: () => game.paused, set: sandbox.pause },
    {
      kind: 'choice',
      label: 'Hour',
      // Gives 24 options, from "0" shown as 0:00 to "23" shown as 23:00.
      options: () => Array.from({ length: 24 }, (_, hour) => [String(hour), `${hour}:00`]),
      get: () => String(sandbox.now().hour),
      set: (hour) => sandbox.setClock(Number(hour)),
    },
    {
      kind: 'choice',
      label: 'Weather',
      options: () => [['', 'As forecast'], ...named(WEATHERS)],
      get: () => game.world.weather ?? '',
      // The empty option becomes null, which hands the weather back to the forecast.
      set: (weather) => sandbox.setWeather((weather as Weather) || null),
    },
    buttons(
      ['+ 1 hour', () => sandbox.jumpClock(60)],
      ['+ 1 day', () => sandbox.jumpClock(DAY_MINUTES)],
      ['+ 1 season', () => sandbox.jumpClock(DAY_MINUTES * SEASON_DAYS)],
    ),
  ],
});

const phone = (game: Game): Section => ({
  title: "The game's phone",
  controls: [
    {
      kind: 'switch',
      label: 'Out',
      get: () => game.phone.out,
      set: (out) => (out ? sandbox.phoneOut() : sandbox.phoneAway()),
    },
    { kind: 'switch', label: 'Lua half running', get: () => game.lua.running, set: sandbox.setLua },
    {
      kind: 'switch',
      label: 'Smartphone menu: Open Nimbla',
      // On for as long as the menu entry is among the game's interactions, whoever started it.
      get: () => game.interactions.includes(MENU_ENTRY),
      set: (on) => (on ? sandbox.startInteraction() : sandbox.endInteraction()),
    },
    note('Without the Lua half, Nimbla measures the phone and draws its own icon.'),
  ],
});

/**
 * One blocking screen is held at a time, so it is a choice with an empty value for none. Windows
 * are held as a set and can be open together, so each gets its own switch.
 */
const screens = (game: Game): Section => ({
  title: "The game's screens",
  controls: [
    {
      kind: 'choice',
      label: 'Blocking screen',
      options: () => [
        ['', 'None'],
        ...Object.entries(SCREEN_WORDS).map(([screen, [title]]): Option => [screen, title]),
      ],
      get: () => game.screen ?? '',
      set: (screen) => (screen ? sandbox.raiseScreen(screen as BlockingScreen) : sandbox.clearScreen()),
    },
    ...(Object.keys(WINDOW_WORDS) as GameWindow[]).map(
      (name): Control => ({
        kind: 'switch',
        label: WINDOW_WORDS[name][0],
        get: () => game.windows.has(name),
        set: (open) => (open ? sandbox.openWindow(name) : sandbox.closeWindow(name)),
      }),
    ),
  ],
});

/**
 * The order here is the order in the drawer. The builders run once per call, so anything that
 * changes later has to be read inside a getter.
 */
export const gameSections = (game: Game): Section[] =>
  [player, neighbours, time, phone, screens].map((section) => section(game));
