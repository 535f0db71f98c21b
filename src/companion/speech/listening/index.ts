import { speech } from '../../native';
import { clipListener, rigOn } from './clip';
import { type Listener, NO_RECOGNIZER } from './listener';
import { recognizer } from './recognizer';
import { webListener, webRecognition } from './web';

/** A new record for each start, so that a slow start can tell that it is no longer wanted. */
let listening: { by: Listener } | null = null;

export const hasRecognizer = (): boolean => speech('start') !== null;

function listenerFor(keep: boolean): Listener | undefined {
  if (!keep && rigOn()) return clipListener;
  return hasRecognizer() ? recognizer : webRecognition() && webListener;
}

/** Rejects with a sentence for the player. */
export async function begin(keep = false): Promise<void> {
  const by = listenerFor(keep);
  if (!by) throw new Error(NO_RECOGNIZER);
  const started = { by };
  listening = started;
  await by.begin(keep, () => listening === started);
  // The call may have ended while the phone was asking for the microphone.
  if (!listening) by.cancel();
}

function takeListener(): Listener | undefined {
  const by = listening?.by;
  listening = null;
  return by;
}

export const finish = async (): Promise<string> => (await takeListener()?.finish())?.trim() ?? '';

export const cancel = (): void => takeListener()?.cancel();
