import { installChatKit } from '../chatkit';
import { bootLua } from '../chrome/cover';
import { installChrome } from '../chrome/install';
import { show } from '../chrome/nav';
import { door } from '../core/door';
import { publish } from '../core/services';
import { installCore, start } from '../core/start';
import { installGamePhone } from '../gamephone/install';
import { markReady } from '../gamephone/lua/link';
import { layout } from '../gamephone/view/place';
import { installMessages } from '../messages/install';
import { installHub } from '../messages/screens/hub';
import { installList } from '../messages/screens/list';
import { installNewChat } from '../messages/screens/new-chat';
import { installTalk } from '../messages/screens/talk';
import { installThread } from '../messages/screens/thread';
import { installPeople } from '../people/install';
import { installPhone } from '../phone/install';
import { installSettings } from '../settings/settings';
import { installSocial } from '../social/install';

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

  show('hub');
  layout();
  start(() => {
    markReady();
    bootLua();
  });
}
