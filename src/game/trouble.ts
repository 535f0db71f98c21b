/** The game's side of Troubleshooting. */
import { gate } from '../core/gate';
import { IN_GAME } from '../core/host-env';
import { log } from '../core/log';
import { PHONE_LINK_WORDS, phoneLinkState } from '../core/phone-link';
import { onTimer } from '../core/timers';
import { providerName } from '../screens/settings/settings';
import { installTrouble } from '../screens/settings/trouble';
import { proPlan } from './autonomy/first-texts/views';
import { iconStatusLine, iconStatusText } from './gamephone/diagnostics/icon-status';
import { readLua } from './gamephone/lua/store';
import { refreshPortraits } from './portraits/sync';

/**
 * Said only when both notes are absent; one of them is enough to prove that the Lua part runs.
 */
const LUA_SILENT =
  'no word from the Lua part yet (it starts once the phone has been opened; until then Nimbla draws its own icon)';

/** One line for whoever reads the log: whether the Lua half runs. */
async function readLuaProbe(): Promise<void> {
  // Both notes are read together, on the background line.
  const [badge, phone] = await gate.asBg(() => Promise.all([readLua('badge'), readLua('phone')]));
  // The icon is named whichever note was found, and absent parts are filtered out: a badge alone
  // gives "the icon in the game's phone, its unread dot".
  const does = [
    "the icon in the game's phone",
    badge && 'its unread dot',
    phone && "taps and the phone's place",
  ];
  log.info(
    'lua',
    badge || phone ? `the Lua part is running (${does.filter(Boolean).join(', ')})` : LUA_SILENT,
  );
}

export function installGameTrouble(): void {
  const game = {
    iconText: iconStatusText,
    iconLine: iconStatusLine,
    textingFirst: proPlan,
    refreshPortraits,
  };
  // `state` is a function, so the link's wording is worked out when asked for. Outside the game
  // `game` stays undefined.
  installTrouble({
    link: { name: 'Phone app', state: () => PHONE_LINK_WORDS[phoneLinkState()] },
    provider: providerName,
    game: IN_GAME ? game : undefined,
  });
  onTimer('Lua probe', readLuaProbe);
}
