import type { Save } from '../world/saves/save';

export const MOD_ID = 'Halcyra_5C2E91A4';

/** The game's folders on its imagined computer. The user's name is there for the log to keep out. */
export const GAME_FOLDER = 'C:/Users/Robin/Documents/inZOI';
export const APP_FOLDER = `${GAME_FOLDER}/Mods/${MOD_ID}`;

/** Where a mod's settings are filed. For any mod but ours the game takes a detour, as the real one may. */
export const settingsFolder = (modId: string): string =>
  modId === MOD_ID ? APP_FOLDER : `${GAME_FOLDER}/Mods/../${modId}`;

export const portraitFolder = ({ folder, slot }: Save): string =>
  `${GAME_FOLDER}/SaveGames/${folder}/${slot}/Portrait`;
