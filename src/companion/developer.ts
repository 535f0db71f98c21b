/** Developer tools in the phone app: a row that needs the game has the game run it. */
import { askConfirm } from '../chrome/dialogs/confirm';
import { $, setText } from '../core/basics/dom';
import { errorText } from '../core/basics/text';
import { installDeveloperTools } from '../screens/developer/install';
import {
  type BlockTool,
  blockSentence,
  devStatus,
  NEEDS_ZOI,
  NO_ANSWER,
  NOBODY_DIED,
} from '../screens/developer/rows';
import { link } from './link';

const DEV_GAME_ROWS = ['dev-block-look', 'dev-pv2', 'dev-ring', 'dev-relup', 'dev-remount'];
const PRO_TOOLS = ['dm', 'rival', 'stranger', 'talk', 'plan'];
const BLOCK_TOOLS: BlockTool[] = ['block', 'unblock', 'rethink'];

/**
 * Looked up by the error text of a failed request. Any other failure reads as NO_ANSWER.
 */
const AWAY: Record<string, string> = {
  game_offline: 'The game is closed. Open it and try again.',
  offline: 'No connection.',
};

/**
 * Returns a function, so nothing is asked until the row is pressed. A failed request is turned
 * into a sentence here, so the row has something to say in either case.
 */
const devAsk = (ask: () => Promise<string>) => (): Promise<string> => {
  devStatus('Asking the game...');
  return ask().catch((failure) => AWAY[errorText(failure)] ?? NO_ANSWER);
};

const devPro = (tool: string) =>
  devAsk(async () => (await link.request('dev.pro', { tool }))?.text || NO_ANSWER);

/**
 * A null reply becomes an empty object, which leaves the wording to blockSentence.
 */
const devBlock = (tool: BlockTool) =>
  devAsk(async () => blockSentence(tool, (await link.request('dev.talk', { tool })) ?? {}));

/**
 * The same id names the button to press in the game and the row on this phone, so a label that
 * comes back is written onto the row that was tapped.
 */
const pressInGame = (id: string) =>
  devAsk(async () => {
    const { label, text } = (await link.request('dev.click', { id })) ?? {};
    if (label) setText($(id), label);
    return text || 'Done in the game.';
  });

export function installDeveloper(): void {
  // Each row's id leads to the action that gives its sentence. The last two answer at once,
  // without asking the game.
  installDeveloperTools({
    rows: Object.fromEntries([
      ...DEV_GAME_ROWS.map((id) => [id, pressInGame(id)]),
      ...PRO_TOOLS.map((tool) => [`dev-pro-${tool}`, devPro(tool)]),
      ...BLOCK_TOOLS.map((tool) => [`dev-${tool}`, devBlock(tool)]),
      ['dev-gone', () => NOBODY_DIED],
      ['dev-newsread', () => NEEDS_ZOI],
    ]),
    // The status line alone is easily missed on a phone.
    said: (msg) => askConfirm({ title: 'Developer tools', msg, yes: 'OK', tone: 'primary', single: true }),
  });
}
