import type { BondKind, Conversation } from '../../src/core/records/conversation';
import { minuteCount, type Weather } from '../world/calendar';
import type { LifeStage, Mood } from '../world/person';
import { activityOf } from '../world/routine';
import type { SaveName } from '../world/saves';
import { chatKey, storedChat } from '../world/saves/chats';
import { befall, type Fate, now, setBond, swapNumbers, tieBetween } from '../world/world';
import { zoiFor } from './commands/answers';
import { possess } from './commands/play';
import type { Fault, FaultScope, Refusal } from './faults';
import { type Game, loadSave, readModState, worldChanged, writeModState } from './game';
import { startLua, stopLua } from './lua-half';
import { promote } from './promotion';
import type { BlockingScreen, GameWindow } from './screens';
import { isOnScreen, isSliding, type PhoneApp, panelStands, slidePhone } from './smartphone';

/** The mod's data in a save. */
export interface ModState {
  convos?: Record<string, Conversation>;
  [key: string]: unknown;
}

/** The mod's entry in a Zoi's Smartphone menu. */
export const MENU_ENTRY = 'Self_Nimbla_Open';

function peopleLevers(game: Game) {
  const strike = (id: number, fate: Fate): void => {
    befall(game.world, zoiFor(game, id).id, fate);
    worldChanged(game);
  };
  return {
    /** Swaps the played Zoi; null plays nobody. */
    play: (id: number | null) => possess(game, id === null ? null : zoiFor(game, id).id),
    kill(id: number) {
      strike(id, { dead: true });
      const params = { entity_id: id, Reason: 'Sandbox', became_ghost: false };
      game.signals.event.emit({ type: 'game_event', event: 'zoi.died', params });
    },
    promote: (id: number) => promote(game, zoiFor(game, id)),
    jail: (id: number, jailed = true) => strike(id, { jailed }),
    /** False keeps them awake at any hour; null gives them back to their routine. */
    sleep: (id: number, asleep: boolean | null = true) => strike(id, { asleep: asleep ?? undefined }),
    putInCar: (id: number, inCar = true) => strike(id, { inCar }),
    setMood: (id: number, mood: Mood) => strike(id, { mood }),
    setStage: (id: number, stage: LifeStage) => strike(id, { stage }),
    /** Between `id` and the played Zoi. */
    swapNumbers(id: number) {
      swapNumbers(game.world, zoiFor(game).id, id);
      worldChanged(game);
    },
    /** One direction only. */
    setBond(from: number, to: number, kind: BondKind, value: number) {
      setBond(game.world, from, to, kind, value);
      worldChanged(game);
    },
  };
}

function timeLevers(game: Game) {
  const setMinute = (minute: number): void => {
    game.world.minute = minute;
    worldChanged(game);
  };
  return {
    setClock: (hour: number, minute = 0, day = now(game.world).day) =>
      setMinute(minuteCount(day, hour, minute)),
    jumpClock: (minutes: number) => setMinute(game.world.minute + minutes),
    /** Null goes back to the forecast. */
    setWeather(weather: Weather | null) {
      game.world.weather = weather;
      worldChanged(game);
    },
  };
}

function saveLevers(game: Game) {
  /** The mod gets its data anew, under the same load number. */
  const handOver = (edit: (state: ModState) => ModState): void => {
    game.signals.saving.emit();
    writeModState(game, JSON.stringify(edit(JSON.parse(readModState(game)))));
    game.signals.stateLoaded.emit();
    game.signals.changed.emit();
  };
  return {
    /** A real load, with `state` as the mod's data in that save where given. */
    loadSave(save: SaveName, state?: ModState) {
      if (state) writeModState(game, JSON.stringify(state), save);
      loadSave(game, save);
    },
    /** Loads the save again without the mod's data, as after an update of the mod. */
    loseChats() {
      writeModState(game, '{}');
      loadSave(game, game.world.save);
    },
    /** Goes over to the household of `id`, and plays them. */
    switchHousehold(id: number) {
      possess(game, zoiFor(game, id).id);
      handOver((state) => state);
    },
    restore: (state: ModState) => handOver(() => state),
    /** `id` blocks the played Zoi. A block is the mod's own data, so it arrives as a restore. */
    block(id: number, blocked = true) {
      const [mine, other] = [zoiFor(game), zoiFor(game, id)];
      const key = chatKey(mine.id, other.id);
      const block = blocked ? { by: String(id), day: now(game.world).day } : undefined;
      handOver(({ convos, ...rest }) => ({
        ...rest,
        convos: { ...convos, [key]: { ...(convos?.[key] ?? storedChat(mine, other, [])), block } },
      }));
    },
  };
}

/** Levers for what a save does not keep. */
function sessionLevers(game: Game) {
  const change = (apply: () => unknown): void => {
    apply();
    game.signals.changed.emit();
  };
  const set = (fields: Partial<Game>): void => change(() => Object.assign(game, fields));
  const plant = (fault: Fault): void => change(() => game.faults.push(fault));
  return {
    pause: (paused = true) => set({ paused }),
    /** Stops the minutes without pausing the game, so that a test can name the time. */
    holdClock: (clockHeld = true) => set({ clockHeld }),
    /** Keeps everybody from texting unasked, so that a test gets only the texts that it asks for. */
    hush: (hushed = true) => set({ hushed }),
    raiseScreen: (screen: BlockingScreen) => set({ screen }),
    clearScreen: () => set({ screen: null }),
    openWindow: (name: GameWindow) => change(() => game.windows.add(name)),
    closeWindow: (name: GameWindow) => change(() => game.windows.delete(name)),
    /** Queued behind whatever the played Zoi is doing. */
    startInteraction: (bag = MENU_ENTRY) => change(() => game.interactions.push(bag)),
    endInteraction: () => change(() => game.interactions.shift()),

    /** Somebody's own phone, which they take out to text. */
    holdPhone: (id: number, out = true) =>
      change(() => (out ? game.phonesOut.add(id) : game.phonesOut.delete(id))),
    phoneOut: () => change(() => slidePhone(game.phone, true)),
    phoneAway: () => change(() => slidePhone(game.phone, false)),
    /** One of the game's own apps; null is the home screen. */
    showPhoneApp: (app: PhoneApp | null) => change(() => Object.assign(game.phone, { app })),
    /** Switching it on while it runs restarts it. */
    setLua: (running: boolean) => change(() => (running ? startLua(game) : stopLua(game))),
    /** A tap that reaches the Lua half's icon and not the mod's view. */
    tapLuaIcon: () => change(() => game.lua.taps++),
    putSetting: (section: string, key: string, value: string) => game.settings.set(section, key, value),

    /** `command` is a name, a family such as "ui.*", or "*". It strikes once unless `scope` says more. */
    refuse: (command: string, how: Refusal = 'answer', scope?: FaultScope) =>
      plant({ kind: 'refuse', command, how, ...scope }),
    delay: (command: string, ms: number, scope?: FaultScope) =>
      plant({ kind: 'delay', command, ms, ...scope }),
    silence: (command: string, scope?: FaultScope) => plant({ kind: 'silence', command, ...scope }),
    clearFaults: () => set({ faults: [] }),
    clearCommands: () => set({ sent: [] }),
  };
}

/** Readings, which change nothing. */
function gauges(game: Game) {
  return {
    played: () => game.world.played,
    now: () => now(game.world),
    zoi: (id: number) => ({ ...zoiFor(game, id), activity: activityOf(game.world, zoiFor(game, id)) }),
    tie: (from: number, to: number) => tieBetween(game.world, from, to),
    /** The commands that reached the game, oldest first. */
    commands: (name?: string) => game.sent.filter(({ command }) => !name || command === name),
    toasts: () => game.toasts.map(({ message }) => message),
    clipboard: () => game.clipboard,
    view: () => ({ ...game.view, panelStands: panelStands(game.view.rect) }),
    phone: () => ({ onScreen: isOnScreen(game.phone), sliding: isSliding(game.phone) }),
    interactions: () => game.interactions,
    /** What the mod last wrote into a save: the loaded one unless said. */
    savedState: (save?: SaveName): ModState => JSON.parse(readModState(game, save)),
    setting: (section: string, key: string) => game.settings.get(section, key),
  };
}

/** Everything that a person or a test can do to the game. Arguments and results are plain data. */
export const createLevers = (game: Game) => ({
  ...peopleLevers(game),
  ...timeLevers(game),
  ...saveLevers(game),
  ...sessionLevers(game),
  ...gauges(game),
});

export type GameLevers = ReturnType<typeof createLevers>;
