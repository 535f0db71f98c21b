/*
 * Assembles the game host's screens: installScreens runs the install calls in a fixed order, shows
 * the hub, lays it out and starts the session. Importing it installs nothing by itself, so the
 * caller decides when that happens.
 */
import { installChatKit } from '../chatkit';
import { installChrome } from '../chrome/install';
import { show } from '../chrome/nav';
import { installPhone } from '../companion/install';
import { door } from '../core/door';
import { publish } from '../core/services';
import { installSocial } from '../game/autonomy/install';
import { bootLua } from '../game/cover';
import { installMessages } from '../game/exchange/install';
import { installGamePhone } from '../game/gamephone/install';
import { markReady } from '../game/gamephone/lua/link';
import { layout } from '../game/gamephone/view/place';
import { installCore, start } from '../game/session/start';
import { installPeople } from '../game/town/install';
import { installHub } from '../screens/hub/hub';
import { installList } from '../screens/messages/list';
import { installNewChat } from '../screens/messages/new-chat';
import { installThread } from '../screens/messages/thread/thread';
import { installSettings } from '../screens/settings/settings';
import { installTalk } from '../screens/talk/talk';

/** Puts the screens together, the same in both hosts. */
export function installScreens(): void {
  installChatKit();
  publish('HalcyraHost', door);
  installCore();
  installChrome();
  installGamePhone();
  installHub();
  installList();
  installNewChat();
  installThread();
  installTalk();
  installMessages();
  installPeople();
  installSocial();
  installSettings();
  installPhone();

  // The hub has to be installed before it can be shown, and it is on screen before layout runs.
  show('hub');
  layout();
  // The last two steps are a callback, so start decides when they run. markReady comes before
  // bootLua and that order should stay.
  start(() => {
    markReady();
    bootLua();
  });
}
