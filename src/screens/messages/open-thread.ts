import { nav, show } from '../../chrome/nav';
import { aiReady, askChooseAi, needProfile, profileReady } from '../../chrome/nav/set-up';
import { route } from '../../chrome/screens';
import { tour } from '../../chrome/tour';
import { $ } from '../../core/basics/dom';
import { door } from '../../core/door';
import { session } from '../../core/session';
import { focusOnArrival } from '../chat/focus-box';
import { startAtNewest } from './thread/thread';

/** Asks for what is missing. It comes before the chat is made, so that a refusal leaves no record behind. */
function setUpMissing(): boolean {
  if (tour.active()) return false;
  if (!profileReady()) needProfile();
  else if (!aiReady()) askChooseAi();
  else return false;
  return true;
}

/** The one way into a chat. `direct` shows it without a slide, for callers that set the back stack themselves. */
export function openThread(id: string | number, direct = false): void {
  const other = String(id);
  const me = session.ownerId;
  if (!me || other === me || door.people.tooYoung(other) || setUpMissing()) return;
  if (!door.threads.enter(other)) return;

  route.openId = other;
  startAtNewest();
  // Going forward to the screen that already shows does nothing, and would leave the earlier chat on it.
  if (direct || route.screen === 'thread') show('thread');
  else nav('thread');
  focusOnArrival('thread', $('msg-input'));
}
