import { applyTheme } from '../../chrome/theme';
import { isRecord } from '../../core/basics/text';
import { door } from '../../core/door';
import { device } from '../../core/host-env';
import { linkEnded } from '../link/ended';
import type { KeptParts, Snapshot } from '../link/protocol/snapshot';
import { cacheSnapshot, writeCache, writeWhatIsDue } from './cache';
import { sameButForTheTime, samePhone } from './compare';
import { readNews, readParts } from './read-snapshot';
import { emptyReplica, replica } from './record';
import { type Applying, snapshotTaken } from './steps';

/** The pictures and answers that are kept are of its people. The cached copy follows later, and may miss a short visit. */
const LAST_SAVE = 'hc_last_save';

const seen = { any: false, keyTag: undefined as string | undefined, saveId: '' };

/** Until then, the phone knows nothing of the player: not even whether they have seen the tour. */
export const anyTaken = (): boolean => seen.any;

/** A session without a save may come in between. */
function isOtherSave({ saveId }: KeptParts['session']): boolean {
  const before = seen.saveId;
  seen.saveId = saveId || before;
  if (saveId && saveId !== device.get(LAST_SAVE)) device.set(LAST_SAVE, saveId);
  return before !== '' && seen.saveId !== before;
}

/** Takes the snapshot's parts as they are: nobody else may hold on to it. */
export function applySnapshot(told: unknown, cached = false): void {
  if (!isRecord(told)) return;
  seen.any = true;
  const before = { ...replica };
  const parts = readParts(told, replica);
  const snapshot: Snapshot = { ...parts, ...readNews(told) };
  const newKeyTag = snapshot.keyTag === seen.keyTag ? undefined : snapshot.keyTag;
  seen.keyTag = newKeyTag ?? seen.keyTag;
  Object.assign(replica, parts);
  snapshotTaken.run({ snapshot, cached, before, otherSave: isOtherSave(replica.session), newKeyTag });
}

/** A chat that was just started on the phone, and that the game has not made yet. */
function keepNewChats({ snapshot: { session, threads }, before }: Applying): void {
  if (!session || !threads || !samePhone(session, before.session)) return;
  for (const [key, thread] of Object.entries(before.threads))
    if (thread.msgs.length === 0) threads[key] ??= thread;
}

function forEachThought(
  { threads, talk }: KeptParts,
  visit: (thought: { id?: string; open?: boolean }) => void,
) {
  for (const { msgs } of Object.values(threads))
    for (const message of msgs) if (message.k !== 'text') visit(message);
  for (const message of talk.history ?? [])
    if (message.role !== 'user' && message.role !== 'assistant') visit(message);
}

/** Which thoughts show open is the phone's own matter, whatever the player opened in the game. */
function openThoughtsAgain({ before, cached }: Applying): void {
  if (cached) return;
  const opened = new Set<string | undefined>();
  forEachThought(before, ({ id, open }) => open && id && opened.add(id));
  forEachThought(replica, (thought) => {
    if (opened.has(thought.id)) thought.open = true;
    else if (thought.open) thought.open = undefined;
  });
}

/** The clock moves every few seconds, and a screen that is rebuilt under a finger loses the tap. */
function tellScreens(applying: Applying): void {
  applying.quiet = sameButForTheTime(applying.before, replica);
  const { session } = replica;
  const { quiet, otherSave } = applying;
  door.session.apply(quiet ? { clock: session.clock, quiet } : { ...session, otherSave });
}

/** How the app looks stays, and that its tutorial was seen. */
function emptyTheReplica(): void {
  const { theme, tourSeen } = replica.cfg;
  applySnapshot({ ...emptyReplica(), cfg: { theme, tourSeen } });
  seen.any = false;
  device.remove(LAST_SAVE);
  writeCache();
}

export function installApply(): void {
  seen.saveId = device.get(LAST_SAVE) ?? '';
  snapshotTaken.on('keep the new chats', keepNewChats);
  snapshotTaken.on('open the thoughts again', openThoughtsAgain);
  snapshotTaken.on(
    'follow the theme',
    ({ before }) => before.cfg.theme !== replica.cfg.theme && applyTheme(),
  );
  snapshotTaken.on('tell the screens', tellScreens);
  snapshotTaken.on('write the cached copy', ({ quiet }) => quiet || cacheSnapshot());
  linkEnded.on('empty the replica', emptyTheReplica);
  document.addEventListener('visibilitychange', writeWhatIsDue);
  addEventListener('pagehide', writeWhatIsDue);
}
