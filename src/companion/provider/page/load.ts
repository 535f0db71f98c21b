import { drawLinkRows } from '../../../screens/account/state/redraw';
import { providers, readInfo } from '../info';
import { syncVoiceKey } from '../key/vault';
import { say, unsay } from './form';
import { refreshUsage } from './usage-card';

const GAME_AWAY = 'Open the game on your PC to see and change providers.';

/** Reads the page from the game. After a failure what it showed stays drawn. */
export async function load(): Promise<void> {
  if (!(await readInfo())) {
    providers.info = null;
    drawLinkRows();
    return say(GAME_AWAY);
  }
  unsay(GAME_AWAY);
  void syncVoiceKey().then(refreshUsage);
}

export function show(): void {
  say('');
  void load();
}
