/*
 * Plays the sandbox game through the same host object that the mod gets, and checks what its
 * commands answer. Each test boots its own game, sends commands with ask and uses levers to change
 * or read the game without a command. State carries from one boot to another only where both get
 * the same storage. The clock is faked for every test, so anything timed happens only when the
 * test moves time on.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { unwrap } from '../../src/core/answer';
import type { GameEvent, Host, ModHost, Params } from '../../src/core/host-env';
import { installModHost } from '../host/mod-host';
import { CAST } from '../world/saves/park';
import { type Backing, openDisk } from './disk';
import { execute } from './execute';
import { APP_FOLDER, GAME_FOLDER, MOD_ID } from './folders';
import { createGame } from './game';
import { createLevers } from './levers';
import { runGame } from './run';

/**
 * Hand one of these to two boots and the second finds what the first wrote.
 */
function browserStorage(): Backing {
  const items = new Map<string, string>();
  return { getItem: (key) => items.get(key) ?? null, setItem: (key, value) => void items.set(key, value) };
}

/** A run of the game as the mod meets it. */
function boot(storage?: Backing) {
  // Without storage the disk lives in memory alone, so such a game starts from the unplayed park
  // save.
  const game = createGame(openDisk(storage));
  const host: Host = {};
  const elements = {} as Pick<ModHost, 'root' | 'content'>;
  installModHost(host, game, (command, params) => execute(game, command, params), elements)();
  runGame(game);
  const wf = host.wf as ModHost;
  const ask = async <T = Params>(command: string, params: Params = {}) =>
    unwrap(await wf.cli(command, params)) as T;
  return { host, wf, ask, levers: createLevers(game) };
}

const setting = (section: string, key: string, value?: string) => ({ mod_id: MOD_ID, section, key, value });
const pair = { owner_id: CAST.played, target_id: CAST.spouse };
const friendship = (Value: number) => ({ ...pair, relationship_id: 'Friendship', Value });

// This has to precede boot, since timers started under the real clock would not follow
// vi.advanceTimersByTime.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('the world', () => {
  it('keeps ties apart by direction until a write sets both sides', async () => {
    const { ask } = boot();
    const sides = () =>
      Promise.all(
        [pair, { owner_id: CAST.spouse, target_id: CAST.played }].map((way) =>
          ask('relationships.get_value_between', way),
        ),
      );
    const valued = (...values: number[]) => values.map((value) => ({ stats: { Friendship: { value } } }));
    expect(await sides()).toMatchObject(valued(78, 84));
    expect(await ask('relationships.set_value_between', friendship(50))).toEqual({ stats_set: 1 });
    expect(await sides()).toMatchObject(valued(50, 50));
  });

  it('announces a death, and drops the dead from the living but not from phones', async () => {
    const { ask, host, levers } = boot();
    const events: GameEvent[] = [];
    host.inzoi?.trigger?.onActivated?.((event) => events.push(event));
    levers.kill(CAST.mother);
    const ids = async (params: Params) =>
      (await ask<{ characters: Params[] }>('world.list_characters', params)).characters.map(
        (one) => one.entity_id,
      );
    expect(events).toMatchObject([{ event: 'zoi.died', params: { entity_id: CAST.mother } }]);
    expect(await ids({})).not.toContain(CAST.mother);
    expect(await ids({ alive_only: false })).toContain(CAST.mother);
    const { contactMap } = await ask('entity.reflect', {
      entity_id: CAST.played,
      component: 'MobileMessage',
    });
    // The array makes the whole text one key; a plain string would be parsed as a path.
    expect(contactMap).toHaveProperty([`(Value=${CAST.mother})`]);
    expect(contactMap).not.toHaveProperty([`(Value=${CAST.knownWithoutNumber})`]);
  });

  it('runs its clock over midnight into a new season, and stops it in a pause', async () => {
    const { ask, levers } = boot();
    levers.setClock(23, 59, 1006);
    // The start is 23:59 on day 1006 and the end 0:00 on day 1007, so these four seconds bring
    // exactly one game minute, and the sixty after the pause bring none.
    vi.advanceTimersByTime(4000);
    levers.pause();
    vi.advanceTimersByTime(60_000);
    const sunday = { day: 1007, hour: 0, minute: 0, day_of_week: 'Sunday', season: 'Summer', paused: true };
    expect(await ask('environment.get_state')).toMatchObject(sunday);
  });
});

describe('saves', () => {
  it('replaces the state at a load and loses what was not saved', async () => {
    const { wf, host, ask, levers } = boot();
    host._onStateLoaded = vi.fn();
    wf.state.hcSaveId = 'saved';
    // Only the value at this save reaches the park file; the one set next is lost when the other
    // save loads.
    wf.save();
    wf.state.hcSaveId = 'unsaved';
    levers.loadSave('holt');
    expect(vi.mocked(host._onStateLoaded).mock.lastCall?.[0]).toBe(wf.state);
    expect([wf.state.hcSaveId, wf.loadSeq?.()]).toEqual([undefined, 2]);
    expect(await ask('entity.get_character_info', { entity_id: CAST.played })).toMatchObject({
      last_name: 'Holt',
    });
    levers.loadSave('park');
    expect([wf.state.hcSaveId, wf.loadSeq?.()]).toEqual(['saved', 3]);
  });

  it('hands the same data over in a new object at a household switch, under the same load number', () => {
    const { wf, levers } = boot();
    // Object.assign returns wf.state itself, so before is the object the mod held, not a copy.
    const before = Object.assign(wf.state, { hcSaveId: 'kept' });
    levers.switchHousehold(CAST.bestFriend);
    expect(wf.state).not.toBe(before);
    // The switch asks the mod to save first, which is why the value survives without a call to
    // wf.save.
    expect([wf.state, wf.loadSeq?.(), levers.played()]).toEqual([before, 1, CAST.bestFriend]);
  });

  it('carries the loaded save, its world and the settings into the next run', async () => {
    const storage = browserStorage();
    const first = boot(storage);
    first.levers.loadSave('holt', { hcSaveId: 'S1' });
    // A lever that changes the world also writes it to disk, so the sentence needs no save by the
    // mod.
    first.levers.jail(103);
    await first.ask('uimod.cfg_save', setting('notes', 'one', 'kept'));
    const { wf, ask } = boot(storage);
    expect(wf.state).toEqual({ hcSaveId: 'S1' });
    expect(await ask('crime.get_status', { entity_id: '103' })).toEqual({ serving_sentence: true });
    expect(await ask('uimod.cfg_load', setting('notes', 'one'))).toMatchObject({ value: 'kept' });
  });

  it('plays on when the browser has no room left', async () => {
    const setItem = (): never => {
      throw new Error('quota exceeded');
    };
    // Reads find nothing and writes throw, so the value below can come only from memory.
    const { ask } = boot({ getItem: () => null, setItem });
    await ask('uimod.cfg_save', setting('notes', 'one', 'for now'));
    expect(await ask('uimod.cfg_load', setting('notes', 'one'))).toMatchObject({ value: 'for now' });
  });

  it('passes portraits on from a slot through any folder they were exported to', async () => {
    const { ask } = boot();
    const copy = (portrait_dir: string, folder: string) =>
      ask('gedcom.export', { portrait_dir, output_path: `${folder}/tree.ged`, household_id: 0 });
    // Nothing was exported to kept yet, hence 0. Once the slot's portraits have gone there, the
    // same copy passes on 9.
    expect(await copy('kept/portraits', APP_FOLDER)).toEqual({ portraits_copied: 0 });
    await copy(`${GAME_FOLDER}/SaveGames/Holt_01/Holt_slot_3/Portrait`, 'kept');
    expect(await copy('kept/portraits', APP_FOLDER)).toEqual({ portraits_copied: 9 });
  });
});

describe('failures', () => {
  it.each([
    ['entity.get_character_info', { entity_id: 999 }, 'not found: 999'],
    ['uimod.cfg_load', setting('notes', 'never'), 'Key not found'],
  ])('rejects %s for what is not there', (command, params, words) =>
    expect(boot().ask(command, params)).rejects.toThrow(words),
  );

  it.each([
    ['where<>', ''],
    ['big', 'x'.repeat(100_000)],
  ])('refuses to write the setting %s, naming its file', async (key, value) => {
    const message = `Failed to write ${APP_FOLDER}/notes/${key}.cfg`;
    expect(await boot().ask('uimod.cfg_save', setting('notes', key, value))).toEqual({
      success: false,
      message,
    });
  });

  it('changes nothing by a refused or unanswered write, and only strikes once', async () => {
    const { ask, levers } = boot();
    const write = () => ask('relationships.set_value_between', friendship(1));
    // The oldest matching fault is taken and used up by one command, so three writes meet these in
    // order: a refused answer, a rejection, then silence. The fourth finds none left.
    levers.refuse('relationships.*');
    levers.refuse('*', 'rateRejection');
    levers.silence('relationships.set_value_between');
    expect(await write()).toMatchObject({ success: false });
    await expect(write()).rejects.toThrow('rate limit');
    // Not awaited, because this promise never settles.
    void write();
    // Read through a lever, so the check adds no command to the log compared below.
    expect(levers.tie(CAST.played, CAST.spouse).values.Friendship).toBe(78);
    await write();
    expect(levers.commands().map(({ outcome }) => outcome)).toEqual([
      'refused',
      'refused',
      'unanswered',
      'answered',
    ]);
  });

  it('answers late with what was true when it was asked', async () => {
    const { ask, levers } = boot();
    const answered = vi.fn();
    levers.delay('entity.get_possessed', 1000);
    void ask('entity.get_possessed').then(answered);
    // The delayed command has already been answered inside the game, so this change of player must
    // not show in it.
    levers.play(CAST.spouse);
    // The async form also lets promise callbacks run, without which answered would not be called
    // in time.
    await vi.advanceTimersByTimeAsync(999);
    expect(answered).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(answered).toHaveBeenCalledWith({ entity_id: CAST.played });
  });
});

describe("the game's phone", () => {
  it('slides through moving rectangles, and leaves the window list only once it is away', async () => {
    const { ask, levers } = boot();
    // The first match is the close button because phoneWidgets lists it before the icons.
    const closeButton = async () =>
      (
        await ask<{ matches: { ref: string; rect: number[] }[] }>('ui.find', {
          name: 'BW_Button',
          window: 'Phone_1',
        })
      ).matches[0];
    const listed = async () => JSON.stringify(await ask('ui.list_windows')).includes('Smartphone');
    levers.phoneOut();
    vi.advanceTimersByTime(100);
    expect((await closeButton())?.rect[0]).toBeGreaterThan(1786);
    vi.advanceTimersByTime(200);
    expect((await closeButton())?.rect).toEqual([1786, 150, 40, 40]);
    await ask('ui.click', { ref: (await closeButton())?.ref, force: true });
    // Listed at 399 ms and gone at 400: the phone counts as on screen until its slide is over.
    vi.advanceTimersByTime(399);
    expect(await listed()).toBe(true);
    vi.advanceTimersByTime(1);
    expect(await listed()).toBe(false);
  });

  it('is reported by the Lua half for as long as that runs, which also names the save', async () => {
    const { ask, levers } = boot();
    await ask('uimod.cfg_save', setting('lua_in', 'savefile', 'tag'));
    levers.phoneOut();
    levers.tapLuaIcon();
    vi.advanceTimersByTime(400);
    levers.setLua(false);
    vi.advanceTimersByTime(1000);
    // The phone's last report stays in the settings after the Lua half stops, though a second more
    // goes by.
    expect(levers.setting('lua_out', 'phone')).toBe('1,1,1732,528,56,56,1464,158,352,760,1,1,2');
    // The answer repeats the text of the request, then gives the save's slot in hex.
    expect(levers.setting('lua_out', 'savefile')).toBe(`tag|${Buffer.from('Park_slot_1').toString('hex')}`);
  });
});
