import { draftShown } from '../../../chatkit/thread/rules/drafts';
import { session } from '../../../core/session';
import { syncReplying } from '../../../screens/messages/thread/composer';
import { chatKeys, chatOf, isAnswering } from '../../store/chat-state';

const TYPING_MIN_MS = 300;

/** Streamed words never replace a text that is being typed out. */
export function draftLive(key: string, words: string): void {
  const chat = chatOf(key);
  if (!words || !chat.running || (chat.draft && !('live' in chat.draft))) return;
  chat.draft = { live: words };
  syncReplying();
}

/** Starts typing out a whole text, from where the streamed words left off. */
export function draftPaced(key: string, t: string, typingMs: number): void {
  const chat = chatOf(key);
  const live = chat.draft && 'live' in chat.draft ? chat.draft.live : '';
  const ms = Math.max(TYPING_MIN_MS, typingMs);
  chat.draft = { t, ms, got: live && t.startsWith(live) ? (ms * live.length) / t.length : 0, at: Date.now() };
  syncReplying();
}

/** The words of the reply written so far. They stand still while the typing dots pause. */
export function draftNow(key: string): string {
  const { draft, typing } = chatOf(key);
  if (!draft) return '';
  if ('live' in draft) return draft.live;
  const now = Date.now();
  if (typing) draft.got += now - draft.at;
  draft.at = now;
  return draftShown(draft.t, Math.min(1, draft.got / draft.ms));
}

/** For the phone app: the played Zoi's words so far, by the Zoi they are answering. */
export function writingNow(): Record<string, string> {
  const writing: Record<string, string> = {};
  for (const key of chatKeys()) {
    const { claim } = chatOf(key);
    if (claim && isAnswering(key, session.ownerId)) writing[claim.sender] = draftNow(key);
  }
  return writing;
}
