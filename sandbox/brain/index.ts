import { publish } from '../../src/core/services';
import type { Settings } from '../../src/core/settings-record';
import { APP_FOLDER } from '../game/folders';
import { gamePage } from '../host/game-page';

const SETTINGS_FILE = ['ui/phone/saved', 'api_config'] as const;

const store = gamePage()?.game.settings;
const settings: Settings = {
  playerName: 'Robin',
  provider: 'own',
  url: `${location.origin}/v1`,
  ...JSON.parse(store?.get(...SETTINGS_FILE) ?? '{}'),
};

publish('HalcyraChat', {
  getCfg: () => settings,
  update(patch) {
    store?.set(...SETTINGS_FILE, JSON.stringify(Object.assign(settings, patch)));
  },
});

publish('HalcyraModFolder', { create: () => ({ find: async () => APP_FOLDER }) });
