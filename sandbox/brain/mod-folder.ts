import type { ModFolderBrain } from '../../src/core/brain/mod/folders';

/** This game files a mod's settings in the mod's own folder. */
export const modFolder: ModFolderBrain = {
  create({ cfgFolder }) {
    let folder: string | null = null;
    return {
      async find() {
        folder ??= await cfgFolder();
        return folder;
      },
    };
  },
};
