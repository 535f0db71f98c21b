/** Carries a chosen photo to the game until the game has answered, across lost links and restarts. */
import { link } from '../link';
import { addressOf, printOf, put, redraw, takeBack } from './cache';
import { waiting } from './waiting';

const AGAIN_MS = 5000;

type Told = (error: string) => void;

const retries = new Map<string, ReturnType<typeof setTimeout>>();
const listeners = new Map<string, Told | undefined>();

/** One timer for each Zoi, however often the link comes back. */
function sendLater(id: string): void {
  clearTimeout(retries.get(id));
  retries.set(id, setTimeout(send, AGAIN_MS, id));
}

async function send(id: string): Promise<void> {
  const data = waiting.inAnySave(id);
  if (data === undefined) return;
  if (waiting.here(id) === undefined) return sendLater(id);
  clearTimeout(retries.get(id));
  const answer = await link.request('photo.set', { id, data }).catch(() => null);
  if (waiting.inAnySave(id) !== data) return;
  // While it waits in the game it is not stored, and may never be.
  if (!answer || answer.waiting) return sendLater(id);
  waiting.remove(id);
  if (answer.ok === false) takeBack(id);
  redraw();
  if (answer.ok === false) listeners.get(id)?.(answer.error ?? '');
}

/** A JPEG in Base64, or nothing to remove the photo. `told` hears the game's words if it refuses. */
export function choose(id: string, photo: string, told?: Told): void {
  listeners.set(id, told);
  waiting.add(id, photo, printOf(id));
  put(id, addressOf(photo));
  void send(id);
}

export function resend(): void {
  for (const id of waiting.ids()) void send(id);
}
