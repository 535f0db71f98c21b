/** The voices and models of the player's own speaking service. Nothing here rejects. */

import { jsonOf } from '../../../ai/json';
import { HOSTS, SITE_URL } from '../../../ai/providers/hosts';
import { msSince } from '../../../core/basics/numbers';
import { isRecord } from '../../../core/basics/text';
import { quietly, speech } from '../../native';
import type { ListRequest } from '../../native/plugins';
import { hostOf, isEleven, ownService, route } from '../../speech/prefs';
import { styleOn, takeStyleTable } from '../../speech/speaking/style';
import { succeeded } from '../../speech/statuses';
import { entriesIn, itemsOf, type ListItem, parseList } from './parse';
import { modelsUrl } from './service';

const STYLE_FRESH_MS = 600_000;

const OPENAI_VOICES = 'alloy ash ballad coral echo fable nova onyx sage shimmer verse'.split(' ');
const OPENAI_MODELS = ['gpt-4o-mini-tts', 'tts-1', 'tts-1-hd'];
/**
 * Shown when the service gives no usable models, so the player still has something to choose from.
 */
const ELEVEN_MODELS = {
  eleven_v4: 'Eleven v4',
  eleven_v4_turbo: 'Eleven v4 Turbo',
  eleven_v3: 'Eleven v3',
  eleven_multilingual_v2: 'Multilingual v2',
  eleven_flash_v2_5: 'Flash v2.5',
};

export interface ListAnswer {
  items: ListItem[];
  /** Asked of the service, from the maker's site, or from the lists above. */
  from: 'live' | 'catalog' | 'builtin' | 'none';
  /**
   * Set by `elevenModels` when it falls back to its own list, so the caller can see how the
   * request ended.
   */
  status?: number;
}

/**
 * Minus infinity makes the first `refreshStyle` read at once, however early it comes.
 */
let styleReadAt = Number.NEGATIVE_INFINITY;

/** Status -1 without the plugin, and 0 without an answer. The body of a refusal is dropped. */
export async function pcall(request: ListRequest): Promise<{ status: number; body: string }> {
  const plugin = speech('voicesList');
  if (!plugin) return { status: -1, body: '' };
  const { status = 0, body = '' } = (await quietly(() => plugin.voicesList(request))) ?? {};
  return { status, body: succeeded(status) ? body : '' };
}

/**
 * For callers to whom a refusal, a missing plugin and an empty answer are all the same: nothing to
 * list.
 */
const bodyOf = async (request: ListRequest): Promise<string> => (await pcall(request)).body;

/**
 * An empty list counts as 'none', even when the service did answer.
 */
const live = (items: ListItem[]): ListAnswer => ({ items, from: items.length > 0 ? 'live' : 'none' });

/** Read each time, so that a new voice shows without a new app. */
async function fromMakersSite(key: string): Promise<unknown> {
  const file = jsonOf(await bodyOf({ kind: 'public', url: `${SITE_URL}/voices.json` }));
  return isRecord(file) ? file[key] : undefined;
}

async function usual(key: string, builtIn: unknown[]): Promise<ListAnswer> {
  // Anything that goes wrong with the site's file ends as no items, and then the built-in list
  // steps in.
  const items = itemsOf(await fromMakersSite(key));
  return items.length > 0 ? { items, from: 'catalog' } : { items: itemsOf(builtIn), from: 'builtin' };
}

export async function refreshStyle(): Promise<void> {
  if (msSince(styleReadAt) < STYLE_FRESH_MS) return;
  // The time is noted before the wait, so calls made during the read do not start a second one. A
  // failed read is not repeated for ten minutes either.
  styleReadAt = Date.now();
  takeStyleTable(await fromMakersSite('elevenlabs'));
}

async function openRouterModels(): Promise<Record<string, unknown>[]> {
  const url = `https://${HOSTS.openrouter}/api/v1/models?output_modalities=speech`;
  return entriesIn(await bodyOf({ kind: 'public', url }), 'data').filter(isRecord);
}

export async function listVoices(): Promise<ListAnswer> {
  const { url, model } = ownService();
  const host = hostOf(url);
  // This comes before the checks by host, and the request carries no address, just its kind.
  if (isEleven()) return live(parseList(await bodyOf({ kind: 'eleven' }), 'voices'));
  if (host === HOSTS.openai) return usual('openai', OPENAI_VOICES);
  if (host === HOSTS.openrouter) {
    // The voices belong to the model the player has chosen. If that model is not in the list or
    // names no voices, the usual ones are offered.
    const items = itemsOf((await openRouterModels()).find(({ id }) => id === model)?.supported_voices);
    return items.length > 0 ? live(items) : usual('openrouter', OPENAI_VOICES);
  }
  // Without a host nothing is asked, and the list is empty.
  return live(host ? parseList(await bodyOf({ kind: 'openai', url: route(url, 'voices') }), 'voices') : []);
}

/**
 * With a style table that covers it, a model with the sub 'eleven_v3' shows 'Style tags ·
 * eleven_v3'. Without a sub the mark stands alone, with no dot.
 */
const withStyleMark = (item: ListItem): ListItem =>
  styleOn(item.id) ? { ...item, sub: ['Style tags', item.sub].filter(Boolean).join(' · ') } : item;

/** A key may lack the permission to read the models. */
async function elevenModels(): Promise<ListAnswer> {
  const { status, body } = await pcall({ kind: 'eleven-models' });
  // A model is left out when it plainly says it cannot speak. One that does not mention it is
  // kept.
  const speaking = entriesIn(body, 'models')
    .filter(isRecord)
    .filter((model) => model.model_id && model.can_do_text_to_speech !== false);
  if (speaking.length > 0) return live(itemsOf(speaking).map(withStyleMark));
  const items = Object.entries(ELEVEN_MODELS).map(([id, name]) => withStyleMark({ id, name, sub: id }));
  return { items, from: 'builtin', status };
}

export async function listModels(): Promise<ListAnswer> {
  const host = hostOf(ownService().url);
  if (isEleven()) return elevenModels();
  // The ids are wrapped in records to give them the shape of model entries.
  if (host === HOSTS.openai)
    return usual(
      'openai_models',
      OPENAI_MODELS.map((id) => ({ id })),
    );
  // Entries without an id are dropped, since the id is what a choice would have to name.
  if (host === HOSTS.openrouter)
    return live(itemsOf((await openRouterModels()).flatMap(({ id, name }) => (id ? { id, name } : []))));
  return live(host ? parseList(await bodyOf({ kind: 'openai', url: modelsUrl() }), 'data') : []);
}

/** Where a list of voices came from. */
export function pickNote({ from }: ListAnswer): string {
  // A live list needs no note, so the words are empty.
  if (from === 'live') return '';
  return from === 'catalog'
    ? 'These are the usual voices for this service.'
    : 'This list may be out of date. If a voice is missing, type its name in the Voice box.';
}
