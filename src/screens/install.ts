/*
 * Wires up the screens once at startup by calling each one's install function in turn, then hands
 * one function to the service registry. The installers seen here attach listeners and timers to
 * existing elements or register a screen; they draw no content themselves. Whatever is drawn later
 * comes from those handlers.
 */
import { publish } from '../core/services';
import { installBackups } from './data/backups';
import { installClearChats } from './data/clear-chats';
import { installClearData } from './data/clear-data';
import { installSavePages } from './data/same-save';
import { installHub } from './hub/hub';
import { installLock } from './lock';
import { installMemoryList } from './memory/list';
import { installMemoryPage } from './memory/page';
import { toMessage } from './messages/go-to';
import { installList } from './messages/list';
import { installNewChat } from './messages/new-chat';
import { installThread } from './messages/thread/thread';
import { installBond } from './people/bond/custom';
import { installCard } from './people/card/install';
import { installContacts } from './people/contacts/contacts';
import { installSpell } from './spell/install';
import { installStatus } from './status/status';
import { installTalk } from './talk/talk';
import { installToday } from './today/card';

/** The screens that are the same in both hosts. */
export function installScreens(): void {
  installLock();
  installHub();
  installToday();
  installList();
  installNewChat();
  installThread();
  installTalk();
  installSpell();
  installContacts();
  installBond();
  installMemoryList();
  installMemoryPage();
  installStatus();
  installBackups();
  installClearData();
  installClearChats();
  installSavePages();
  installCard();
  // Published under a fixed name, so code that goes through the services object can open a message
  // without importing these screens. Changing the string breaks such a lookup without a type error
  // at the call here.
  publish('HalcyraToMessage', toMessage);
}
