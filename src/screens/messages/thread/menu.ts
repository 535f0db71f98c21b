/*
 * Works out which actions fit one message of a two-person chat and hands them to the shared menu
 * as callbacks. What applies is decided as the menu opens, and Resend or a reroll that does not
 * fit goes in as undefined. Tapbacks and memory marks are written through the door first and
 * redrawn after, so the drawing shows the new state.
 */
import { pop } from '../../../chatkit/thread/bubbles/tapbacks';
import { openMenu } from '../../../chatkit/thread/menu/menu';
import type { Scroller } from '../../../chatkit/thread/scroll/scroller';
import { render } from '../../../chrome/screens';
import { shownName } from '../../../conversations/names';
import { otherId } from '../../../conversations/pair';
import { dmRerollInfo } from '../../../conversations/try-again';
import { $ } from '../../../core/basics/dom';
import { copyText } from '../../../core/command';
import { door } from '../../../core/door';
import { log } from '../../../core/log';
import type { Conversation, Message, TapbackKind } from '../../../core/records/conversation';
import { firstNameIn, session } from '../../../core/session';
import { startReply } from './composer';
import { resendable } from './plan';
import { askRerollDm } from './try-again';

/**
 * A null kind takes the tapback away, so pop is called for an added one alone.
 */
function react(other: string, id: string, kind: TapbackKind | null): void {
  door.threads.react(other, id, kind);
  if (kind) pop(id, true);
  log.info('dm', kind ? 'player added a tapback' : 'player removed a tapback', { kind });
  render();
}

function remember(other: string, id: string, on: boolean): void {
  door.threads.remember(other, id, on);
  render();
}

export function openDmMenu(
  conv: Conversation,
  message: Message,
  bubble: HTMLElement,
  scroll: Scroller,
): void {
  const { id = '', from, t } = message;
  const other = otherId(conv);
  const mine = from === session.ownerId;
  const tryAgain = dmRerollInfo(conv);
  // A chat that is not idle counts as busy, which rules out every text but a failed one.
  const canResend = mine && resendable(conv, message, !door.threads.activity(other).idle);
  // The reroll info names two messages, its own id and the user's text, and the menu offers it on
  // either.
  const canTryAgain = tryAgain !== null && (tryAgain.id === id || tryAgain.user.id === id);

  openMenu($('panel'), bubble, {
    mine,
    reaction: message.rx?.[session.ownerId ?? ''],
    remembered: Boolean(message.mem),
    focus: scroll.focus,
    unfocus: scroll.unfocus,
    onResend: canResend ? () => door.threads.retry(other) : undefined,
    onReroll: canTryAgain ? () => askRerollDm(conv) : undefined,
    onReact: (kind) => react(other, id, kind),
    onReply: () => startReply(id, mine ? 'yourself' : firstNameIn(shownName(conv, from)), t),
    onRemember: () => remember(other, id, !message.mem),
    // A refused copy is swallowed here, or it would surface as an unhandled rejection.
    onCopy: () => void copyText({ text: t }).catch(() => {}),
  });
}
