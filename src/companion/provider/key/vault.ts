/**
 * The phone's copy of the service's key, which its voice features need. It lives only in the native vault; the page
 * keeps its fingerprint, and compares that with the game's.
 */
import { keyTag } from '../../../ai/providers/cloud';
import { orElse, within } from '../../../core/async';
import { calling } from '../../../screens/ports';
import { link } from '../../link';
import { PLUGIN_MS, speech } from '../../native';
import { providers, readInfo, serviceOption } from '../info';
import { copyTag, keepCopyTag } from '../key-tags';
import { type Copy, nextStep, tagIsNews } from './rules';

let syncing: Promise<boolean> | null = null;

/** Null without a vault, or when it does not answer. */
async function readCopy(): Promise<Copy | null> {
  const status = await orElse(() => speech('keySet')?.keyStatus?.({ slot: '' }), null);
  return status && { held: Boolean(status.set), tag: copyTag() };
}

/** The fingerprint changes only once the vault has confirmed. */
const changeVault = (change: () => Promise<unknown> | undefined, tag: string): Promise<boolean> =>
  orElse(async () => {
    const changing = change();
    if (!changing) return false;
    await changing;
    keepCopyTag(tag);
    calling.keyChanged();
    return true;
  }, false);

export const keepVoiceKey = async (key: unknown): Promise<boolean> =>
  typeof key === 'string' &&
  key !== '' &&
  changeVault(() => speech('keySet')?.keySet({ value: key }), keyTag(key));

export const clearVoiceKey = (): Promise<boolean> => changeVault(() => speech('keyClear')?.keyClear({}), '');

async function sync(force: boolean): Promise<boolean> {
  const copy = await readCopy();
  const step = copy && nextStep(copy, { ...serviceOption(), pending: providers.info?.keysPending }, force);
  if (step === 'clear') await clearVoiceKey();
  if (step !== 'fetch') return false;
  const answer = await link.request('voice.key').catch(() => null);
  return keepVoiceKey(answer?.key);
}

/** True when a key arrived in the vault. A call during a sync shares that one's result. */
export function syncVoiceKey(force = false): Promise<boolean> {
  syncing ??= within(PLUGIN_MS, sync(force), false).finally(() => {
    syncing = null;
  });
  return syncing;
}

/** The same, after asking the game again: the record in hand can be minutes old. */
export async function syncFresh(force = false): Promise<boolean> {
  await syncing;
  return (await readInfo()) ? syncVoiceKey(force) : false;
}

/**
 * A snapshot named another fingerprint than the one before it. It may be the copy's own, when a game that has just
 * started has put its saved key back: that is still news to the pages.
 */
export async function takeKeyTag(tag?: string): Promise<boolean> {
  const copy = await readCopy();
  const isKnown = copy && !tagIsNews(copy, tag ?? '') && !providers.info?.keysPending;
  return isKnown ? false : syncFresh();
}
