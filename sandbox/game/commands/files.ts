/*
 * Answers the commands about settings, mods, saves, exports and the system from the sandbox's own
 * state. Settings are read and written per mod, section and key, and a write to the section
 * 'lua_in' also signals a change. An export moves no pictures: it keeps a count for each folder,
 * so that a later export can start from that folder.
 */
import { SAVES } from '../../world/saves';
import { GAME_FOLDER, MOD_ID, portraitFolder, settingsFolder } from '../folders';
import { startLua } from '../lua-half';
import { bare, type Commands, ok, refused } from './answers';

const VALUE_MAX_BYTES = 100_000;
const NOT_IN_FILE_NAMES = /[<>:"|?*]/;

export const FILE_COMMANDS: Commands = {
  'uimod.cfg_load'({ settings }, { mod_id, section, key }) {
    const value = settings.get(section, key, String(mod_id));
    // Only null means a missing key; an empty string is a stored value and is returned. The throw
    // reaches the mod as a rejection.
    if (value === null) throw new Error(`Key not found: ${key}`);
    return bare({ success: true, value });
  },

  'uimod.cfg_save'(game, { mod_id, section, key, value }) {
    // The limit is in UTF-8 bytes, not characters, and is itself too much: 50,000 letters of two
    // bytes each make 100,000 and are refused.
    const fits = typeof value === 'string' && new TextEncoder().encode(value).length < VALUE_MAX_BYTES;
    if (!fits || NOT_IN_FILE_NAMES.test(key))
      return refused(`Failed to write ${settingsFolder(String(mod_id))}/${section}/${key}.cfg`);
    game.settings.set(section, key, value, String(mod_id));
    // The Lua half draws its icon from these.
    if (section === 'lua_in') game.signals.changed.emit();
    return ok();
  },

  'uimod.list': () => ok({ mods: [{ id: MOD_ID, path: settingsFolder(MOD_ID) }] }),

  'luamod.remount'(game, { mod_id }) {
    if (mod_id !== MOD_ID) return refused(`No such mod: ${mod_id}`);
    startLua(game);
    return ok('Remounted');
  },

  'game.list_saves': () =>
    ok({
      saves: Object.values(SAVES).map(({ folder, slot, savedTime, people, played }) => {
        // A save whose played id is not among its people is still listed, with both names
        // undefined.
        const zoi = people.find(({ id }) => id === played);
        const named = { first_name: zoi?.first, last_name: zoi?.last };
        return { folder, file: slot, is_broken: false, ...named, saved_time: savedTime };
      }),
    }),

  /** Copies the pictures of `portrait_dir` into "portraits" beside the family tree, from where they can go on. */
  'gedcom.export'({ exported }, { output_path, portrait_dir, household_id }) {
    const slot = Object.values(SAVES).find((save) => portraitFolder(save) === portrait_dir);
    const pictured = slot?.people.filter(({ household }) => !household_id || household === household_id);
    // The folder is either that of a save, where the household narrows the count, or one filled by
    // an earlier export, where the household is not looked at. A save with no match gives 0 and
    // does not fall through to the earlier counts.
    const copied = pictured?.length ?? exported.get(portrait_dir) ?? 0;
    // Replaces what follows the last slash: “out/tree.ged” becomes “out/portraits”. An export that
    // copied nothing records no folder.
    if (copied > 0) exported.set(output_path.replace(/[^/]*$/, 'portraits'), copied);
    return ok({ portraits_copied: copied });
  },

  'system.get_info': () => ok({ game: 'Sandbox', version: '1.0.0', platform: 'Windows' }),

  'system.get_paths': () =>
    ok({ saved_dir: GAME_FOLDER, log_file: `${GAME_FOLDER}/Logs/game.log`, build_configuration: 'Shipping' }),
};
