/** Blends Kokoro voices into one. Every change goes to the game at once, so there is nothing to confirm on leaving. */
import { actionRow, rowButton, setBusy, setDisabled } from '../../../chrome/kit/buttons';
import { fieldRow, textInput } from '../../../chrome/kit/fields';
import { tag } from '../../../chrome/kit/marks';
import { type Child, card, fill, footnote } from '../../../chrome/kit/page';
import { infoRow, row } from '../../../chrome/kit/rows';
import { $, el, setText } from '../../../core/basics/dom';
import { clamp } from '../../../core/basics/numbers';
import { link } from '../../link';
import { unlessUnsure } from '../../outbox/words';
import { voiceBlock } from '../../speech/prefs';
import { langOf } from '../../speech/speaking/routes';
import { GAME_AWAY, kokoroName, NOT_SAVED, noKeyNote, setPick, voiceNote } from '../choice';
import { isMix, type Member, readMix, shareOf, writeMix } from '../mix-string';
import { previewVoice } from '../preview';
import { moodsRow, voiceGroups } from './rows';

const MIX_MAX = 4;
const MIX_W = 5;
const WEIGHTS = { min: 1, max: 10 };
const NAME_MAX = 24;
const FULL = `A mix can have up to ${MIX_MAX} voices. Take one out first.`;

const state = { mix: [] as Member[], adding: false, naming: false };

const isFull = (): boolean => state.mix.length >= MIX_MAX;
const shareWords = (member: Member): string =>
  state.mix.length > 1 ? shareOf(member, state.mix) : 'add another voice';

/** An empty mix is never sent: the Zoi keeps the voice they had. */
function saveMix(): void {
  if (state.mix.length > 0) setPick(writeMix(state.mix));
  else voiceNote('Add a voice to use your mix.');
}

function change(changed: Partial<typeof state>): void {
  Object.assign(state, changed);
  voiceNote('');
  if (changed.mix) saveMix();
  drawMix();
}

const takeOut = (id: string): void => change({ mix: state.mix.filter((member) => member.id !== id) });

function addOrTakeOut(id: string): void {
  if (state.mix.some((member) => member.id === id)) takeOut(id);
  else if (isFull()) voiceNote(FULL);
  else change({ mix: [...state.mix, { id, w: MIX_W }], adding: false });
}

function moveButton(member: Member, place: number, by: -1 | 1): HTMLElement {
  const others = state.mix.filter((other) => other !== member);
  const move = () => change({ mix: [...others.slice(0, place + by), member, ...others.slice(place + by)] });
  const name = kokoroName(member.id);
  const button =
    by < 0
      ? rowButton('move-up', `Move ${name} up`, move)
      : rowButton('move-down', `Move ${name} down`, move);
  setDisabled(button, !state.mix[place + by]);
  return button;
}

function drawShares(): void {
  const lines = $('cmx-list').querySelectorAll('.mix-member .set-sub');
  for (const [place, member] of state.mix.entries()) lines[place]?.replaceChildren(shareWords(member));
}

function slider(member: Member): HTMLElement {
  const input = Object.assign(el('input'), { type: 'range', ...WEIGHTS });
  input.value = String(clamp(Math.round(member.w), WEIGHTS.min, WEIGHTS.max));
  input.setAttribute('aria-label', kokoroName(member.id));
  input.addEventListener('input', () => {
    member.w = Number(input.value);
    drawShares();
  });
  input.addEventListener('change', saveMix);
  return input;
}

const memberRow = (member: Member, place: number): HTMLElement =>
  row({
    title: kokoroName(member.id),
    sub: shareWords(member),
    className: 'mix-member',
    trail: [
      place === 0 && state.mix.length > 1 && tag('First'),
      moveButton(member, place, -1),
      moveButton(member, place, 1),
      rowButton('x-grey', `Take ${kokoroName(member.id)} out`, () => takeOut(member.id)),
      slider(member),
    ],
  });

function addWords(): string {
  if (isFull()) return `A mix has up to ${MIX_MAX} voices`;
  if (state.adding) return 'Pick a voice below';
  return state.mix.length < 2 ? 'A mix needs at least two voices' : `Up to ${MIX_MAX} voices`;
}

async function saveAs(name: string, button: HTMLElement): Promise<void> {
  if (!name) return voiceNote('Give your voice a name first.');
  setBusy(button, true);
  const answer = await link
    .request('voice.save', { name, voice: writeMix(state.mix), speed: 1 })
    .catch((failure) => ({ ok: false, error: unlessUnsure(failure, GAME_AWAY) }));
  setBusy(button, false);
  if (!answer?.ok) return voiceNote(answer?.error || NOT_SAVED);
  change({ naming: false });
  voiceNote(`Saved as “${name}”. You will find it under My voices on the Voice screen.`);
}

function saveCard(): HTMLElement {
  const toggle = actionRow(state.naming ? 'Cancel' : 'Save as a preset', () =>
    change({ naming: !state.naming }),
  );
  if (!state.naming) return card(toggle);
  const name = Object.assign(textInput({ hint: 'e.g. Warm and soft', max: NAME_MAX }), { spellcheck: false });
  const save = actionRow('Save', (button) => saveAs(name.value.trim(), button), 'strong');
  return card(fieldRow('Name', name), save, toggle);
}

function actions(): Child[] {
  const voice = writeMix(state.mix);
  const hear = () => (voice ? previewVoice(voice) : voiceNote('Add a voice to hear your mix.'));
  return [card(actionRow('Hear this mix', hear), voice && moodsRow(voice)), voice && saveCard()];
}

export function drawMix(): void {
  const { mix, adding } = state;
  const ids = mix.map(({ id }) => id);
  const add = () => (isFull() ? voiceNote(FULL) : change({ adding: !adding }));
  setText(
    $('cmx-sub'),
    'Blend two to four voices into one. Slide a voice up to hear more of it. The first voice decides the language; use the arrows to change the order.',
  );
  fill($('cmx-list'), [
    card(
      ...(mix.length > 0 ? mix.map(memberRow) : [infoRow('No voices in your mix yet.')]),
      row({ title: '+ Add a voice', sub: addWords(), chevron: true, onTap: add }),
    ),
    new Set(ids.map(langOf)).size > 1 &&
      footnote(
        'Voices from different languages blend into an accent. The call is spoken in the language of the first voice.',
      ),
    ...(adding ? voiceGroups(ids, addOrTakeOut) : actions()),
  ]);
  noKeyNote();
}

export function openMix(): void {
  const { pick = '' } = voiceBlock();
  const mix = readMix(pick).map((member) => (isMix(pick) ? member : { ...member, w: MIX_W }));
  Object.assign(state, { mix, adding: false, naming: false });
}
