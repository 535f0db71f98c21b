/*
 * Answers the phone's requests that concern the game as a whole: the first snapshot, settings,
 * read commands, portraits and the developer tools. Settings pass through `fromPhone` and commands
 * through the list in `READS`, so the phone reaches just what those let by. The developer tools
 * act on the game's own page and report back the words that appear there.
 */
import { sleep } from '../../../../src/core/async';
import { globals } from '../../surroundings';
import { playedId } from '../../talk/chats';
import { devTalkBlock, devTalkReconsider } from '../../talk/developer';
import { fromPhone } from '../plain';
import { type Answers, door, fail, need, phone, record, text, zoi } from '../reach';
import { snapshot } from '../snapshot';

/**
 * Matched by exact name in `cli`. A command that is not listed is answered with `success: false`
 * and never run; adding one here opens it to the phone.
 */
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
  // A data address travels as it is, and null becomes undefined.
  if (!address || address.startsWith('data:')) return address ?? undefined;
  const response = await fetch(address).catch(() => null);
  const type = response?.headers.get('Content-Type') ?? '';
  if (!response?.ok || !type.startsWith('image/')) return undefined;
  // `btoa` takes a string with one character for each byte, so the bytes 72 and 105 become "Hi"
  // and then "SGk=". Turning them one by one avoids passing a whole picture as arguments of a
  // single call.
  const bytes = Array.from(new Uint8Array(await response.arrayBuffer()), (byte) => String.fromCharCode(byte));
  return `data:${type};base64,${btoa(bytes.join(''))}`;
}

/** A row is given this long to say its last word, which is within the phone's patience. */
const ROW_WAIT = { stepMs: 100, steps: 100 };
const SWITCHED_OFF = 'Turn developer tools on in the game too.';

/**
 * An empty status has not spoken yet, and one that ends in three dots is still busy.
 */
const isAtWork = ({ textContent }: Element): boolean => !textContent || textContent.endsWith('...');

/** Presses the game's own row of Developer tools, and reads what it said. */
async function pressRow(id: string) {
  const [row, status] = [id, 'dev-status'].map((one) => document.getElementById(one));
  // The id comes from the phone, so the element must be a row inside the developer tools; no other
  // button of the page can be pressed this way.
  if (!row?.matches('#dev-tools .act-row') || !status) fail('not_supported');
  if (!phone().dev()) return { text: SWITCHED_OFF };
  // Emptied before the click, or the words of an earlier row would be read as this one's answer.
  status.textContent = '';
  row.click();
  // At most 100 steps of 100 ms, so 10 seconds. After that the status is returned as it stands,
  // even if it still ends in dots.
  for (let step = 0; step < ROW_WAIT.steps && isAtWork(status); step++) await sleep(ROW_WAIT.stepMs);
  return { text: status.textContent ?? '', label: row.textContent ?? '' };
}

/**
 * `needs` tells that there is no played Zoi or that developer tools are off. Any word besides
 * "rethink" and "block" calls `devTalkBlock` with false.
 */
function blockTool(tool: string) {
  const me = playedId();
  if (!me || !phone().dev()) return { needs: true };
  return { done: tool === 'rethink' ? devTalkReconsider(me) : devTalkBlock(me, tool === 'block') };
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

  'dev.talk': ({ tool }) => blockTool(text(tool)),
  'dev.click': ({ id }) => pressRow(text(id)),
  'dev.pro': ({ tool }) => pressRow(`dev-pro-${text(tool)}`),
};
