import { nav, show } from '../../chrome/nav';
import { aiReady, askChooseAi, needProfile, profileReady } from '../../chrome/nav/set-up';
import { route } from '../../chrome/screens';
import { tourOn } from '../../chrome/tour-state';
import type { Conversation } from '../../core/conversation';
import { door } from '../../core/door';
import { contactById, session } from '../../core/session';
import { fullName } from '../../core/text';
import { tooYoung } from '../../game/town/world';
import { clearReply, focusComposer } from './thread/composer';
import { startAtNewest } from './thread/thread';

const FOCUS_AFTER_MS = 50;

/** Asks for what is missing. It comes before the chat is made, so that a refusal leaves no record behind. */
function setUpMissing(): boolean {
  if (tourOn()) return false;
  if (!profileReady()) needProfile();
  else if (!aiReady()) askChooseAi();
  else return false;
  return true;
}

/** The chat keeps who they are, for the day the contact is gone. */
function noteNames(conv: Conversation, me: string, other: string): void {
  const contact = contactById(other);
  if (contact) conv.names[other] = fullName(contact);
  if (contact?.portrait_url) conv.portraits[other] = contact.portrait_url;
  conv.names[me] = session.ownerName;
}

/** The one way into a chat. `direct` shows it without a slide, for callers that set the back stack themselves. */
export function openThread(id: string | number, direct = false): void {
  const other = String(id);
  const me = session.ownerId;
  if (!me || other === me || tooYoung(other) || setUpMissing()) return;
  const conv = door.threads.open(other);
  if (!conv) return;
  noteNames(conv, me, other);
  conv.unread[me] = false;

  if (other !== route.openId) clearReply();
  route.openId = other;
  startAtNewest();
  // Going forward to the screen that already shows does nothing, and would leave the earlier chat on it.
  if (direct || route.screen === 'thread') show('thread');
  else nav('thread');
  setTimeout(() => route.screen === 'thread' && focusComposer(), FOCUS_AFTER_MS);
}
