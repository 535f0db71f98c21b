import { publish } from '../core/services';
import { installHub } from './hub/hub';
import { installLock } from './lock';
import { installMemoryList } from './memory/list';
import { installMemoryPage } from './memory/page';
import { toMessage } from './messages/go-to';
import { installList } from './messages/list';
import { installNewChat } from './messages/new-chat';
import { installThread } from './messages/thread/thread';
import { installCard } from './people/card/install';
import { installPeopleScreen } from './people/people';
import { installBond } from './people/bond/custom';
import { installContacts } from './people/contacts/contacts';
import { installProfile } from './people/profile';
import { wireEditRows } from './people/rows/controls';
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
  installPeopleScreen();
  installContacts();
  installBond();
  installMemoryList();
  installMemoryPage();
  installProfile();
  wireEditRows();
  installStatus();
  installCard();
  publish('HalcyraToMessage', toMessage);
}
