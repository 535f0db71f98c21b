/*
 * Checks how the loaded playthrough is found and its portraits copied, with two save folders whose
 * households look the same. `twoPlaythroughs` fakes the game's answers, and each test steers it
 * through `lua.names`, the save name that the Lua half reports, and `saves`, the list of slots.
 * What the code did is then read from the exports it asked for and the addresses it offers. An
 * empty `lua.names` means silence, which costs a sync three seconds before it falls back on test
 * exports.
 */
import { expect, it, vi } from 'vitest';
import { gameAlone } from '../../../tests/support/node';

const slot = (folder: string, file: string, saved_time: string) => ({
  folder,
  file,
  saved_time,
  first_name: 'Mina',
});
/**
 * The newest slot belongs to `New`, so a test that expects `Old` cannot pass by taking the newest
 * save.
 */
const SAVES = [slot('New', 'new_1', '3'), slot('Old', 'old_2', '2'), slot('Old', 'old_1', '1')];

/** Two playthroughs of the same family; only `holder`'s slots have the played household's portraits. */
async function twoPlaythroughs(holder: string) {
  // `tag` holds the last question, because an answer counts only if it starts with the tag of its
  // own question. For `old_1` the reply is the tag, a bar and `6f6c645f31`.
  const lua = { names: '', tag: '' };
  const saves = [...SAVES];
  // Changes to `saves` must be made in place, since the answer hands out this same array. An
  // export reports one copied portrait if its path runs through the holder's folder, otherwise
  // none.
  const game = gameAlone({
    'game.list_saves': () => saves,
    'household.get_members': () => ({ household_id: 7, members: [{ first_name: 'Mina' }] }),
    'gedcom.export': ({ portrait_dir }) => ({
      portraits_copied: Number(String(portrait_dir).includes(`/${holder}/`)),
    }),
    'uimod.cfg_load': () => ({ value: lua.names && `${lua.tag}|${Buffer.from(lua.names).toString('hex')}` }),
    'uimod.cfg_save'({ section, key, value }) {
      // The refused write gives away where the data folder is: `C:/game/Mods/../Kept` folds to
      // `C:/game/Kept`, the root of the targets expected below.
      if (key === 'where<>') throw new Error(`Failed to write C:/game/Mods/../Kept/${section}/${key}.cfg`);
      if (key === 'savefile') lua.tag = String(value);
    },
  });
  vi.stubGlobal('HalcyraModFolder', { create: () => ({ find: async () => 'C:/game/Mods/app' }) });
  vi.stubGlobal(
    'XMLHttpRequest',
    class {
      open() {}
      send() {}
    },
  );
  // Leaves out exports that carry a `household_id`; those are the tests that find out which slot
  // holds the household's portraits.
  const exported = () =>
    game.sent('gedcom.export').flatMap((sent) => (sent.household_id ? [] : sent.portrait_dir));
  return {
    ...(await import('./sync')),
    ...(await import('./playthrough')),
    ...(await import('./addresses')),
    game,
    lua,
    saves,
    exported,
  };
}

it("copies the named save's slots oldest first, and later only the one that the game has saved since", async () => {
  const { syncPortraits, portraitAddresses, lua, saves, exported } = await twoPlaythroughs('New');
  // Names a slot of `Old`, although `New` is the newest and the only one with matching portraits:
  // the name outweighs both.
  lua.names = 'old_1';
  expect(portraitAddresses('101')).toEqual([]);
  await syncPortraits();
  await syncPortraits({ background: true });
  const toTheView = ['C:/game/Kept/Portraits/Old/portraits', 'C:/game/Kept/Custom_Portraits/Old'];
  const first = [
    'C:/game/SaveGames/Old/old_1/Portrait',
    'C:/game/SaveGames/Old/old_2/Portrait',
    ...toTheView,
  ];
  // The second sync has added nothing, as no slot was new to it.
  expect(exported()).toEqual(first);
  const addresses = [`pics/p2/Old/portraits/101.png?v=${Date.now()}`];
  expect(portraitAddresses('101')).toEqual(addresses);

  saves.push(slot('Old', 'old_3', '4'));
  // Moves the clock on, so that an address renewed without need would show by its `v`.
  await vi.advanceTimersByTimeAsync(1000);
  await syncPortraits();
  expect(exported()).toEqual([...first, 'C:/game/SaveGames/Old/old_3/Portrait', ...toTheView]);
  // It held no portrait.
  expect(portraitAddresses('101')).toEqual(addresses);
});

it('copies the portraits of each playthrough to where only its own people look for theirs', async () => {
  const { copyPortraitsAnew, portraitAddresses, game, lua } = await twoPlaythroughs('New');
  const folders: string[] = [];
  for (const name of ['old_1', 'new_1']) {
    lua.names = name;
    // A name is remembered for one load, so a new load is needed before the changed name is asked
    // for. Which save is loaded does not matter here, as `lua.names` decides.
    game.sandbox.loadSave('park');
    await copyPortraitsAnew();
    const [address = ''] = portraitAddresses('101');
    // Leaves `pics/p2/Old` for the first name, the folder that the export must write into.
    const folder = address.split('/portraits/101.png')[0];
    expect(game.sent('gedcom.export').at(-1)?.output_path).toBe(
      `C:/game/Mods/app/ui/phone/${folder}/nimbla.ged`,
    );
    folders.push(String(folder));
  }
  expect(folders[0]).not.toBe(folders[1]);
});

it('tells apart two playthroughs whose slots have one name, and guesses none while the household is unread', async () => {
  const { syncPortraits, playthrough, game, lua, saves } = await twoPlaythroughs('Old');
  // Now `new_1` exists in both folders, and only the household's portraits can decide between
  // them.
  saves.push(slot('Old', 'new_1', '0'));
  lua.names = 'new_1';
  game.sandbox.refuse('household.get_members');
  await syncPortraits();
  // Without members there is nothing to test by, so no pick is made. The next sync reads the
  // household and finds `Old`.
  expect(playthrough()).toBe('');
  await syncPortraits();
  expect(playthrough()).toBe('Old');
});

it('keeps the faces while the loaded save is being written or its slot is gone', async () => {
  const { syncPortraits, playthrough, portraitAddresses, lua, saves } = await twoPlaythroughs('New');
  lua.names = 'old_1';
  await syncPortraits();
  const faces = portraitAddresses('101');
  // First the named slot is gone, then the whole folder, then every save. With a name that fits no
  // slot, the pick already made for this load stands.
  for (const listed of [SAVES.slice(0, 2), SAVES.slice(0, 1), []]) {
    saves.splice(0, 9, ...listed);
    await syncPortraits({ background: true });
    expect([playthrough(), portraitAddresses('101')]).toEqual(['Old', faces]);
  }
});

it('looks through all saves for one that is not among the newest, but not every minute', async () => {
  const { syncPortraits, refreshPortraits, game, lua } = await twoPlaythroughs('New');
  const limits = () => game.sent('game.list_saves').map(({ limit }) => limit);
  lua.names = 'unsaved';
  await syncPortraits();
  await syncPortraits({ background: true });
  // The first sync widens its search from 30 to 1000 in vain. The second has the same load and
  // name, so it stops at 30, while a refresh asked for outright searches all again.
  expect(limits()).toEqual([30, 1000, 30]);
  await refreshPortraits();
  expect(limits().slice(3)).toEqual([30, 1000]);
});

it('finds the data folder that the backup module leads its sections to', async () => {
  const { syncPortraits, lua, exported } = await twoPlaythroughs('New');
  vi.stubGlobal('HalcyraBackup', { section: (name: string) => `../Nimbla/${name}` });
  lua.names = 'new_1';
  await syncPortraits();
  // The section starts with `../Nimbla`, so `C:/game/Mods/../Kept/../Nimbla/Custom_Portraits`
  // folds to this path without `Kept`.
  expect(exported().pop()).toBe('C:/game/Nimbla/Custom_Portraits/New');
});

it('makes no test export for a save that has been left', async () => {
  const { syncPortraits, copyPortraitsAnew, game, lua } = await twoPlaythroughs('Old');
  void syncPortraits();
  // One second into the three that the name is waited for. The first sync must notice the new load
  // before it turns to test exports, and the second has a name that leaves one slot, so it needs
  // none.
  await vi.advanceTimersByTimeAsync(1000);
  game.sandbox.loadSave('park');
  lua.names = 'new_1';
  void copyPortraitsAnew();
  await vi.advanceTimersByTimeAsync(4000);
  expect(game.sent('gedcom.export').filter((sent) => sent.household_id)).toEqual([]);
});

it.each([
  ['a late name corrects it', 'new_1', 'New', 1],
  ['it stands after two minutes of silence', '', 'Old', 1],
  ['a late name that no save has ends it', 'unsaved', '', 0],
])('holds a pick made by test exports: %s', async (_, lateName, folder, addresses) => {
  const { syncPortraits, playthrough, playthroughPending, portraitAddresses, lua } =
    await twoPlaythroughs('Old');
  void syncPortraits();
  await vi.advanceTimersByTimeAsync(4000);
  // After the silence `Old` is only a guess: its faces are shown already, but `playthrough` stays
  // empty so that nothing is filed under it.
  expect([playthrough(), playthroughPending(), portraitAddresses('101').length]).toEqual(['', true, 1]);
  lua.names = lateName;
  // Makes 121 seconds in all, just past the two-minute limit at which an unnamed pick becomes
  // final. The name is asked for again every five seconds until then, so a late one is heard well
  // before.
  await vi.advanceTimersByTimeAsync(117_000);
  expect([playthrough(), playthroughPending(), portraitAddresses('101').length]).toEqual([
    folder,
    false,
    addresses,
  ]);
});
