/** The Voice screen and Choose a voice, for the preset voices. */
import { textButton } from '../../../chrome/kit/buttons';
import { card, fill, footnote } from '../../../chrome/kit/page';
import { row } from '../../../chrome/kit/rows';
import { segments } from '../../../chrome/kit/segments';
import { nav } from '../../../chrome/nav';
import { render } from '../../../chrome/screens';
import { $, setText } from '../../../core/basics/dom';
import { device } from '../../../core/host-env';
import { ownerFirst } from '../../../core/session';
import type { PresetVoice } from '../../speech/catalogue/presets';
import { autoQwen, catalog, gOrd, inNumberOrder, qpick, qvoice } from '../../speech/catalogue/shown';
import { noKeyNote, setPick, voiceNote } from '../choice';
import { deleteMine, madeVoice } from '../made/voices';
import { previewVoice } from '../preview';
import { askToDelete, automaticCard, group, voiceRow } from './rows';

const FILTER_KEY = 'hc_voice_filter';

/** In the order of `gOrd`. */
const GENDERS = [
  ['f', 'Women'],
  ['m', 'Men'],
  ['n', 'Any gender'],
] as const;

const listed = (): PresetVoice[] => catalog().filter(({ auto }) => !auto);
const filter = (): string => GENDERS.find(([key]) => key === device.get(FILTER_KEY))?.[0] ?? 'all';

export function drawQVoice(): void {
  const [pick, automatic] = [qvoice(qpick()), qvoice(madeVoice() || autoQwen())];
  const inUse = voiceRow({
    title: pick?.name ?? 'Automatic',
    sub: pick ? '' : `Picked for you${automatic ? `: ${automatic.name}` : ''}`,
    play: () => previewVoice(qpick()),
  });
  const sub = listed().length === 0 ? 'No voices are available yet' : '';
  setText($('cv-sub'), `How ${ownerFirst()} sounds on a call.`);
  fill($('cv-list'), [
    ...group('In use', [inUse]),
    card(row({ title: 'Choose a voice', sub, chevron: true, onTap: () => nav('call-pick') })),
  ]);
  noKeyNote();
}

function choose(id: string): void {
  setPick(id);
  render();
}

function presetRow({ id, name, mine }: PresetVoice): HTMLElement {
  const title = name || id;
  const remove = () =>
    askToDelete(`“${title}” is removed for good. Ruza using it go back to Automatic.`, async () => {
      voiceNote(await deleteMine(id));
      drawQPick();
    });
  return voiceRow({
    title,
    checked: id === qpick(),
    onTap: () => choose(id),
    play: () => previewVoice(id),
    remove: mine && textButton('Delete', remove, 'danger'),
  });
}

function setFilter(value: string): void {
  device.set(FILTER_KEY, value);
  drawQPick();
}

export function drawQPick(): void {
  const all = listed();
  const presets = all.filter(({ mine }) => !mine).sort(inNumberOrder);
  const byGender = GENDERS.flatMap(([key, title], place) => {
    const rows = ['all', key].includes(filter()) ? presets.filter((voice) => gOrd(voice) === place) : [];
    return group(`${title} · ${rows.length}`, rows.map(presetRow));
  });
  setText($('cp-sub'), `Tap a voice to choose it for ${ownerFirst()}, the play button to hear it.`);
  fill($('cp-list'), [
    segments<string>('Filter', [['all', 'All'], ...GENDERS], { get: filter, set: setFilter }),
    automaticCard(!qpick(), () => choose('')),
    ...group('My voices', all.filter(({ mine }) => mine).map(presetRow)),
    ...byGender,
    all.length === 0 && footnote('No voices are available yet.'),
  ]);
  noKeyNote();
}
