import { sleep } from '../../../../src/core/async';
import { globals } from '../../surroundings';
import { fromPhone } from '../plain';
import { type Answers, door, fail, need, phone, record, text, zoi } from '../reach';
import { snapshot } from '../snapshot';

const READS = [
  'household.get_members',
  'relationships.list',
  'relationships.get_value_between',
  'entity.get_character_info',
  'world.get_loaded_sites',
  'site.get_visitors',
  'data.table_get_all',
  'l10n.get',
];

/** The phone cannot load a file of the game's, so the picture itself travels. */
async function asDataAddress(address: string | null | undefined): Promise<string | undefined> {
  if (!address || address.startsWith('data:')) return address ?? undefined;
  const response = await fetch(address).catch(() => null);
  const type = response?.headers.get('Content-Type') ?? '';
  if (!response?.ok || !type.startsWith('image/')) return undefined;
  const bytes = Array.from(new Uint8Array(await response.arrayBuffer()), (byte) => String.fromCharCode(byte));
  return `data:${type};base64,${btoa(bytes.join(''))}`;
}

const ROW_WAIT_MS = 1500;

/** Presses the game's own row of Developer tools, and reads what it said. */
async function pressRow(id: string) {
  const [row, status] = [id, 'dev-status'].map((one) => document.getElementById(one));
  if (!phone().dev() || !id.startsWith('dev-') || !row || !status) fail('not_supported');
  row.click();
  await sleep(ROW_WAIT_MS);
  return { text: status.textContent ?? '', label: row.textContent ?? '' };
}

export const gameAnswers: Answers<
  'hello' | 'cfg.update' | 'cli' | 'portrait' | 'photo.set' | `dev.${string}`
> = {
  hello: () => ({ snapshot: snapshot() }),

  'cfg.update'({ patch }) {
    door().cfg.update(fromPhone(record(patch)));
    phone().callSettingsChanged?.();
    phone().redraw();
    return { ok: true };
  },

  cli: ({ cmd, params }) =>
    READS.includes(cmd)
      ? need(globals.wf).cli(cmd, record(params))
      : { success: false, message: 'The phone app may not use this command.' },

  async portrait({ id }) {
    const photo = phone().zoiPhoto?.(zoi(id));
    const crop = phone().portraitCrop?.(zoi(id)) as { x: number; y: number; z: number } | null;
    return { data: await asDataAddress(photo ?? phone().portraitUrl?.(zoi(id))), crop: crop ?? undefined };
  },

  'photo.set': ({ id, data }) => need(phone().setZoiPhoto)(zoi(id), text(data)),

  // This brain has no blocks in Talk.
  'dev.talk': () => ({ needs: true }),
  'dev.click': ({ id }) => pressRow(text(id)),
  'dev.pro': ({ tool }) => pressRow(`dev-pro-${text(tool)}`),
};
