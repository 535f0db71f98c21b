import { otherId } from '../../conversations/pair';
import { lastText } from '../../conversations/texts';
import { msSince } from '../../core/basics/numbers';
import { gameMinute } from '../../core/clock';
import { log } from '../../core/log';
import type { OwedReply } from '../../core/records/conversation';
import { services } from '../../core/services';
import { clock, session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { blockChecks } from '../social/blocks/reconsider';
import { isRecent } from '../social/rings/limits';
import { chatOf } from '../store/chat-state';
import { healAiStage, sendAnew } from '../store/receipts';
import { convos } from '../store/records';
import { ownerKnown } from '../town/contacts';
import { startExchange } from './start';

const CHECK_MAX_TRIES = 12;
const CHECK_MIN_GAP_MS = 120_000;
const ASLEEP_GAP_MS = 60_000;
const UNREAD_LOOK_GAME_MIN = 30;
const UNREAD_LOOK_REAL_MS = 20_000;

function lookIsDue(owed: OwedReply): boolean {
  const waited = msSince(owed.at || 0);
  const minute = gameMinute();
  if (owed.tries >= CHECK_MAX_TRIES) return false;
  if (owed.asleep) return waited >= ASLEEP_GAP_MS;
  if (typeof owed.gm === 'number' && minute !== null) {
    return waited >= UNREAD_LOOK_REAL_MS && !isRecent(owed.gm, UNREAD_LOOK_GAME_MIN, minute);
  }
  return waited >= CHECK_MIN_GAP_MS && (clock.hour !== owed.hour || clock.day_of_week !== owed.day);
}

/** Every pair's, not only the played Zoi's. */
const idleChats = () => Object.entries(convos()).filter(([key]) => !chatOf(key).running);

/** Texts left unread or on read get another look as game time moves on: a Zoi wakes up, or changes their mind. */
export function checkBack(): void {
  if (clock.hour === null) return;
  blockChecks();
  services.HalcyraChat?.talkBlockChecks?.();
  // Each look would end in a note, and use up a try.
  if (!sharedCfg().url) return;
  for (const [key, conv] of idleChats()) {
    const owed = conv.wait;
    // While the player plays whoever owes the reply, it is theirs to write.
    if (!owed || owed.responder === session.ownerId || !lookIsDue(owed)) continue;
    owed.tries = (owed.tries || 0) + 1;
    owed.at = Date.now();
    const { status, tries, asleep } = owed;
    log.info('dm', 'checking back on unanswered texts', { conv: key, status, tries, asleep });
    startExchange(conv, owed.sender, owed.responder, 'check-back');
  }
}

/** Picks up the exchanges that a closed game or a load cut short. Only a chat's newest text is sent again. */
function resumeSent(): void {
  for (const [key, conv] of idleChats()) {
    healAiStage(conv.msgs, 'dm', key);
    const newest = lastText(conv);
    if (newest?.replyDue) {
      delete newest.replyDue;
      sendAnew(newest);
    }
    if (newest?.rc !== 'sent') continue;
    log.info('dm', 'sending again a text that was left on sent', { conv: key });
    startExchange(conv, newest.from, otherId(conv, newest.from), 'resume');
  }
}

/** The texts of the latest load have not been looked through yet. */
let resumeDue = true;

/** Once for each load, and only when the owner is known: whoever answers is told who has texted them. */
export function resumeOnceKnown(): void {
  if (!resumeDue || !ownerKnown()) return;
  resumeDue = false;
  resumeSent();
}

export function resumeAfterLoad(): void {
  resumeDue = true;
  resumeOnceKnown();
}
