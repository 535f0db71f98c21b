/** The Voice screen on the player's own service. */

import { actionRow } from '../../../chrome/kit/buttons';
import { fieldRow, textInput } from '../../../chrome/kit/fields';
import { type Child, card, fill, footnote } from '../../../chrome/kit/page';
import { route } from '../../../chrome/screens';
import { $, el, setText } from '../../../core/basics/dom';
import { ownerFirst } from '../../../core/session';
import { ownService } from '../../speech/prefs';
import { setZoiVoice, voiceNote, zoiVoice } from '../choice';
import { type ListAnswer, listVoices, pickNote } from '../own/lists';
import { playSample, SAMPLE_NOTE, stopSample } from '../own/samples';
import { serviceNamed, voiceHint } from '../own/service';
import { group, voiceRow } from './rows';

function defaultCard(choose: (voice: string) => void): HTMLElement {
  const { voice: id = '' } = ownService();
  return card(
    voiceRow({
      title: 'Default voice',
      sub: id
        ? `The voice every Zoi uses: ${id}`
        : 'Not chosen yet. Choose one in Settings > Voice provider.',
      checked: !zoiVoice(),
      onTap: () => choose(''),
      play: id ? (button) => playSample({ id }, voiceNote, button) : undefined,
    }),
  );
}

function listedVoices(answer: ListAnswer, choose: (voice: string) => void): Child[] {
  const rows = answer.items.map((item) =>
    voiceRow({
      title: item.name,
      sub: item.sub || item.id,
      checked: item.id === zoiVoice(),
      onTap: () => choose(item.id),
      play: (button) => playSample(item, voiceNote, button),
    }),
  );
  return [...group('Voices', rows), pickNote(answer) && footnote(pickNote(answer))];
}

function typedVoice(choose: (voice: string) => void): Child[] {
  const input = textInput({ value: zoiVoice(), hint: ownService().voice || voiceHint() });
  Object.assign(input, { autocapitalize: 'off', spellcheck: false });
  const typed = () => input.value.trim();
  function use(): void {
    voiceNote(typed() ? `${ownerFirst()} will use ${typed()}.` : 'Back to the default voice.');
    choose(typed());
  }
  const hear = () => (typed() ? playSample({ id: typed() }, voiceNote) : voiceNote('Type a voice first.'));
  return [
    ...group('Type a voice', [
      fieldRow('Voice ID or name', input),
      actionRow('Use this voice', use),
      actionRow('Hear it', hear),
    ]),
    footnote('Your service does not give a list of voices, so type the voice ID or name it uses.'),
  ];
}

/** A choice draws the list that is at hand again, so that it keeps its place and the service is not asked anew. */
function drawList(answer: ListAnswer | null, waiting?: HTMLElement): void {
  function choose(voice: string): void {
    stopSample();
    setZoiVoice(voice);
    drawList(answer, waiting);
  }
  const voices = answer && (answer.items.length > 0 ? listedVoices(answer, choose) : typedVoice(choose));
  fill($('cv-list'), [defaultCard(choose), ...(voices ?? [waiting])]);
}

export async function drawOwnVoice(): Promise<void> {
  setText(
    $('cv-sub'),
    `How ${ownerFirst()} sounds on a call, from your own voice service. Tap a voice to choose it. ${SAMPLE_NOTE}`,
  );
  if (!serviceNamed())
    return fill($('cv-list'), [footnote('Set up your voice service first, in Settings > Voice provider.')]);
  const waiting = el('p', 'card-note', 'Getting the voices...');
  drawList(null, waiting);
  const answer = await listVoices();
  if (route.screen === 'call-voice' && waiting.isConnected) drawList(answer);
}
