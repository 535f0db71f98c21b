/** The played Zoi's voice: choosing it, naming it, and the note that the voice screens share. */

import { fill } from '../../chrome/kit/page';
import { row } from '../../chrome/kit/rows';
import { setStatus } from '../../chrome/kit/states';
import { nav } from '../../chrome/nav';
import { $ } from '../../core/basics/dom';
import { session } from '../../core/session';
import { link } from '../link';
import { unlessUnsure } from '../outbox/words';
import { playedId, replica } from '../replica/record';
import { kokoroVoice } from '../speech/catalogue/kokoro';
import { qvoice } from '../speech/catalogue/shown';
import { hasVault, keyAdvice } from '../speech/keys';
import { engine, ownService, voiceBlock, voiceKey } from '../speech/prefs';
import { ttsReady } from '../speech/speaking/routes';
import { readMix } from './mix-string';
import { changeService, ownMode } from './own/service';

export const NOT_SAVED = 'That voice could not be saved.';
export const GAME_AWAY = 'Could not reach the game to save the voice. Open it on your PC.';
export const NO_VAULT = "Nimbla's voices need the phone app.";

export function voiceNote(words: string): void {
  for (const line of [$('cv-note'), $('cp-note'), $('cmx-note')]) setStatus(line, words);
}

export function noKeyNote(): void {
  if (ttsReady()) return;
  const advice = `${keyAdvice(' to hear voices and use them on calls')} Until then calls use this phone's own voice.`;
  voiceNote(hasVault() ? advice : NO_VAULT);
}

export const kokoroName = (id: string): string => kokoroVoice(id)?.name ?? id;

export function voiceLabel(id = ''): string {
  if (!id || engine() === 'qwen') return qvoice(id)?.name ?? 'Automatic';
  const [voice, mix] = [kokoroVoice(id), readMix(id)];
  if (voice) return `${voice.name} · ${voice.accent}`;
  return mix.length > 1 ? `${mix.map((member) => kokoroName(member.id)).join(' + ')} mix` : id;
}

/** The played Zoi's own voice on the player's service; empty for the default one. */
export const zoiVoice = (): string => ownService().byZoi?.[voiceKey(session.ownerId ?? '')] ?? '';

/** The Voice row on the played Zoi's card. */
export function profileVoice(): void {
  const value = ownMode() ? zoiVoice() || 'Default' : voiceLabel(voiceBlock().pick);
  const open = () => nav(!ownMode() && engine() === 'qwen' ? 'call-pick' : 'call-voice');
  fill($('pf-voice-card'), [row({ title: 'Voice', value, chevron: true, onTap: open })]);
}

/** It never goes to the game. */
export function setZoiVoice(voice: string): void {
  if (!session.ownerId) return;
  const key = voiceKey(session.ownerId);
  const { [key]: _before, ...others } = ownService().byZoi ?? {};
  changeService({ byZoi: voice ? { ...others, [key]: voice } : others });
  profileVoice();
}

/** It shows at once. The game keeps it for this Zoi, and the next snapshot says what it kept. Empty is Automatic. */
export function setPick(voice: string): void {
  // Under a swap the game already plays the next Zoi, for whom it would keep the voice.
  if (playedId() !== session.ownerId) return;
  const lang = engine() === 'qwen' ? { lang: qvoice(voice)?.language ?? 'English' } : {};
  replica.voice = { ...voiceBlock(), pick: voice, ...lang };
  link.request('voice.set', { voice, speed: 1, ...lang }).then(
    (answer) => answer?.ok === false && voiceNote(answer.error || NOT_SAVED),
    (failure) => voiceNote(unlessUnsure(failure, GAME_AWAY)),
  );
  profileVoice();
}
