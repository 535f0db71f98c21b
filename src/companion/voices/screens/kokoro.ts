/** The Voice screen on the Kokoro engine. */
import { rowButton } from '../../../chrome/kit/buttons';
import { card, fill } from '../../../chrome/kit/page';
import { row } from '../../../chrome/kit/rows';
import { nav } from '../../../chrome/nav';
import { render } from '../../../chrome/screens';
import { $, setText } from '../../../core/basics/dom';
import { ownerFirst } from '../../../core/session';
import { link } from '../../link';
import type { VoiceBlock } from '../../link/protocol/calls';
import { replica } from '../../replica/record';
import { voiceBlock } from '../../speech/prefs';
import { kokoroPick } from '../../speech/speaking/routes';
import { noKeyNote, setPick, voiceLabel } from '../choice';
import { isMix } from '../mix-string';
import { previewVoice } from '../preview';
import { askToDelete, automaticCard, group, moodsRow, voiceGroups, voiceRow } from './rows';

type SavedVoice = NonNullable<VoiceBlock['presets']>[number];

function choose(voice: string): void {
  setPick(voice);
  render();
}

function deletePreset({ id, name }: SavedVoice): void {
  askToDelete(`“${name}” is removed from your saved voices. Ruza already using it keep their voice.`, () => {
    replica.voice = { ...voiceBlock(), presets: voiceBlock().presets?.filter((saved) => saved.id !== id) };
    link.request('voice.delete', { id }).catch(() => {});
    render();
  });
}

const savedRow = (saved: SavedVoice): HTMLElement =>
  voiceRow({
    title: saved.name,
    sub: voiceLabel(saved.voice),
    checked: saved.voice === voiceBlock().pick,
    onTap: () => choose(saved.voice),
    play: () => previewVoice(saved.voice),
    remove: rowButton('x-grey', 'Delete', () => deletePreset(saved)),
  });

export function drawKokoroVoice(): void {
  const { pick = '', presets = [] } = voiceBlock();
  const sub = isMix(pick) ? `In use: ${voiceLabel(pick)}` : 'Blend two to four voices into one';
  const moods = moodsRow(kokoroPick());
  setText(
    $('cv-sub'),
    `How ${ownerFirst()} sounds on a call. Tap a voice to choose it, the play button to hear it.`,
  );
  fill($('cv-list'), [
    card(row({ title: 'Mix your own voice', sub, chevron: true, onTap: () => nav('call-mix') })),
    ...group('My voices', presets.map(savedRow)),
    automaticCard(!pick, () => choose('')),
    moods && card(moods),
    ...voiceGroups([pick], choose),
  ]);
  noKeyNote();
}
