/** Voices that the maker's server makes, one for each Zoi. Two switches hold this off: `AUTO_MAKE` and the catalogue's `design`. */
import { parsedObject } from '../../../chatkit/words';
import { orElse } from '../../../core/async';
import { isRecord } from '../../../core/basics/text';
import { device } from '../../../core/host-env';
import { services } from '../../../core/services';
import { ownerFirst, session } from '../../../core/session';
import { call, change } from '../../calls/state';
import { quietly, speech } from '../../native';
import { voice } from '../../speech';
import type { PresetVoice } from '../../speech/catalogue/presets';
import { qpick } from '../../speech/catalogue/shown';
import { engine, voiceBlock } from '../../speech/prefs';
import { langOf, ttsReady } from '../../speech/speaking/routes';
import { succeeded } from '../../speech/statuses';
import { setPick } from '../choice';
import { dfail, stageOf } from './words';

/**
 * While this is false, `madeVoice` gives an empty string, `ensureAuto` resolves with it at once
 * and `prepareAuto` leaves the call alone. `loadVoices` and `deleteMine` do not look at it.
 */
const AUTO_MAKE: boolean = false;

const STORE_KEY = 'hc_autovoices';
/**
 * One to 40 characters: a letter or digit first, then letters, digits, underscores or hyphens.
 */
const VOICE_ID = /^[A-Za-z0-9][\w-]{0,39}$/;
const GENDERS: Record<string, string> = { f: 'female', m: 'male' };

/** By Zoi id. */
type Made = Record<string, { id: string; stage: string } | undefined>;

/**
 * Voices being made now, by Zoi id, so that a second caller waits for the same request instead of
 * starting another.
 */
const inFlight = new Map<string, Promise<string>>();

const made = (): Made => device.getJson<Made>(STORE_KEY) ?? {};

export const madeVoice = (): string => (AUTO_MAKE && made()[session.ownerId ?? '']?.id) || '';

/**
 * The tail is optional in the pattern: an address ending in `/v1/audio/speech` has that part
 * replaced, and any other has the new path added at its end. Without an address the result is
 * empty, which turns `designOn` off.
 */
const designBase = (): string =>
  voiceBlock().speechUrl?.replace(/(\/v1\/audio\/speech)?$/, '/v1/nimbla/voices') ?? '';

export const designOn = (): boolean =>
  Boolean(engine() === 'qwen' && services.HalcyraVoiceCatalog?.design && designBase() && speech('apiCall'));

async function askServer(method: string, path = '', body?: object) {
  const request = { method, url: designBase() + path, json: body && JSON.stringify(body) };
  // Without the plugin or an answer the status is 0. A refusal or an unreadable body gives an
  // empty `answer`, so callers can take fields from it unchecked.
  const { status = 0, body: text = '' } = (await quietly(() => speech('apiCall')?.apiCall(request))) ?? {};
  return { status, answer: (succeeded(status) && parsedObject(text)) || {} };
}

/**
 * The server's fields are of unknown type, so each is made into what `PresetVoice` needs. A voice
 * without a name goes by its id.
 */
const asListed = (listed: Record<string, unknown>): PresetVoice => ({
  id: String(listed.id),
  name: String(listed.name || listed.display_name || listed.id),
  blurb: String(listed.blurb ?? ''),
  language: String(listed.language || 'English'),
  moods: Array.isArray(listed.moods) ? listed.moods : ['neutral'],
  gender: String(listed.gender ?? ''),
  teen: Boolean(listed.teen),
  auto: Boolean(listed.auto),
  mine: Boolean(listed.mine),
});

/** The server's list for this player takes the place of the shipped one. */
export async function loadVoices(): Promise<void> {
  if (!designOn() || !ttsReady()) return;
  const { voices } = (await askServer('GET')).answer;
  const catalogue = services.HalcyraVoiceCatalog;
  // A failed request has no `voices` array and leaves the old list in place, but an empty array
  // does replace it.
  if (catalogue && Array.isArray(voices)) catalogue.voices = voices.filter(isRecord).map(asListed);
}

function idIn({ id, voice: one, voices }: Record<string, unknown>): string {
  // The id may stand at the top of the answer, in `voice`, or in the first of `voices`, and they
  // are tried in that order. `{ voice: { id: 'v1' } }` gives 'v1'.
  const named = [{ id }, one, Array.isArray(voices) && voices[0]]
    .filter(isRecord)
    .find((entry) => entry.id)?.id;
  return typeof named === 'string' && VOICE_ID.test(named) ? named : '';
}

/** Once for each life stage, and never for a child. */
export async function makeVoice(zoi: string, onWork: () => void): Promise<string> {
  const [kept, { gender = '', lang = 'English' }, display_name] = [made()[zoi], voiceBlock(), ownerFirst()];
  const { step, nature, chars = [] } = await orElse(() => services.HalcyraVoice?.traits?.(zoi), {});
  const stage = stageOf(step);
  // A voice kept for the same stage needs no request. A child gets whatever was kept before, or an
  // empty string.
  if (kept?.stage === stage || stage === 'child') return kept?.id ?? '';
  onWork();
  // Traits without an id are dropped by `flatMap`. `remake` is true when a voice from another
  // stage is being replaced.
  const { answer } = await askServer('POST', '/auto', {
    zoi_id: zoi,
    gender: GENDERS[gender] ?? 'other',
    stage,
    traits: [nature, ...chars].flatMap((trait) => trait?.id || []),
    language: lang,
    display_name,
    remake: Boolean(kept),
  });
  const id = idIn(answer);
  // On failure the earlier voice stays in use. The store is left as it was, so the next call tries
  // again.
  if (!id) return kept?.id ?? '';
  // The store is read anew after the wait, so a voice saved for another Zoi in the meantime is not
  // lost.
  device.setJson(STORE_KEY, { ...made(), [zoi]: { id, stage } });
  await loadVoices();
  return id;
}

/** The played Zoi's made voice; empty for none. `onWork` runs when the slow part begins. */
export function ensureAuto(onWork = (): void => {}): Promise<string> {
  const zoi = session.ownerId;
  if (!AUTO_MAKE || !zoi || !designOn() || !ttsReady()) return Promise.resolve(madeVoice());
  // A caller that joins a running request never has its own `onWork` called. The entry goes when
  // the request settles, whether it succeeded or not, so a later call can start afresh.
  const making = inFlight.get(zoi) ?? makeVoice(zoi, onWork).finally(() => inFlight.delete(zoi));
  inFlight.set(zoi, making);
  return making;
}

/** A call with the played Zoi has gone live. */
export async function prepareAuto(callId: string): Promise<void> {
  // A voice the player has picked goes before a made one.
  if (!AUTO_MAKE || qpick() || !designOn() || !ttsReady()) return;
  const stillLive = () => call.phase === 'live' && call.id === callId;
  let held = false;
  const id = await ensureAuto(() => {
    // `held` remembers that this function moved the call from 'ready' to 'starting', so that it
    // later undoes its own change and no other.
    held = stillLive() && call.act === 'ready';
    if (held) change({ act: 'starting' });
  });
  // The call may have ended, or another begun, during the wait, and its voice must not be touched
  // then.
  if (!stillLive()) return;
  Object.assign(voice(), { callVoice: id, callLang: langOf(id) });
  if (held && !id)
    change({
      note: `A voice for ${ownerFirst()} could not be made now. This phone's voice is used for this call.`,
    });
  // `act` is checked again because something else may have moved the call on meanwhile.
  if (held && call.act === 'starting') change({ act: 'ready' });
}

/** Gives the words of a failure. One that is already gone counts as deleted. */
export async function deleteMine(id: string): Promise<string> {
  const { status } = await askServer('DELETE', `/${encodeURIComponent(id)}`);
  if (!succeeded(status) && status !== 404) return dfail(status);
  // An empty pick is Automatic, so the Zoi is not left with a voice that is gone.
  if (voiceBlock().pick === id) setPick('');
  device.setJson(STORE_KEY, Object.fromEntries(Object.entries(made()).filter(([, kept]) => kept?.id !== id)));
  const catalogue = services.HalcyraVoiceCatalog;
  // The voice is taken out here as well, since `loadVoices` may leave the list as it is.
  if (catalogue) catalogue.voices = catalogue.voices.filter((listed) => listed.id !== id);
  await loadVoices();
  return '';
}
