/** Plays the samples of the player's own service, one at a time. */

import { ownerFirst } from '../../../core/session';
import { quietly, speech } from '../../native';
import { keys } from '../../speech/keys';
import { ownSpeaker } from '../../speech/speaking/routes';
import { reasonFor } from '../../speech/statuses';
import type { ListItem } from './parse';
import { KEY_REFUSED, NEEDS_APP, serviceNamed } from './service';

/**
 * Lets the player hear a listed voice: its ready clip if the list gave one, else a sentence spoken
 * through the native speech plugin. The shared slot `playing` holds the current sample. Starting a
 * sample ends the one before, and later steps compare the slot with their own sample first, so one
 * that finishes late changes neither button nor note.
 */
export const SAMPLE_NOTE =
  'The play button plays a sample. For most services the sample is made by your service and may use a little of your credit.';

const UNREACHED = 'Your voice service could not be reached.';
const REASONS = {
  key: KEY_REFUSED,
  refused: 'That voice is not available on your service.',
  busy: UNREACHED,
  other: UNREACHED,
};

type Say = (words: string) => void;

/**
 * Identity marks whose turn it is: each start stores a fresh object, so two presses for the same
 * voice still differ.
 */
let playing: { button?: HTMLElement; clip?: HTMLAudioElement } | null = null;

const drawButton = (button: HTMLElement | undefined, icon: 'play' | 'pause'): void =>
  button?.querySelector('img')?.setAttribute('src', `icons/call-${icon}.svg`);

async function hearOwn(voice: string, say: Say): Promise<void> {
  const plugin = speech('speakStream');
  if (!plugin) return say(NEEDS_APP);
  if (!serviceNamed() || !keys.tts) return say('Save your voice service and key first.');
  if (!voice) return say('Pick a voice first.');
  // Empty words clear an earlier message; the voice picker shows its usual note for them.
  say('');
  const sentences = [`Hi, it is ${ownerFirst()}. Can you hear me?`];
  try {
    const result = await plugin.speakStream({ sentences, ...ownSpeaker(voice) });
    if (result?.failed) say(reasonFor(result.status, REASONS));
  } catch {
    say(UNREACHED);
  }
}

/** Rejects when the clip cannot be played. */
const playThrough = (clip: HTMLAudioElement): Promise<unknown> =>
  new Promise((ended, failed) => {
    // A pause counts as an end, so the pause in stopSample settles this promise and playSample
    // does not wait for ever.
    Object.assign(clip, { onended: ended, onpause: ended, onerror: failed });
    clip.play().catch(failed);
  });

export function stopSample(): void {
  if (!playing) return;
  const { button, clip } = playing;
  // Emptied before the pause, so whatever the pause wakes finds isOn() false.
  playing = null;
  clip?.pause();
  void quietly(() => speech('hush')?.hush());
  drawButton(button, 'play');
}

/** A second press of the same button stops it. A free clip is played before the service is paid for one. */
export async function playSample(
  { id, preview }: Pick<ListItem, 'id' | 'preview'>,
  say: Say,
  button?: HTMLElement,
): Promise<void> {
  // Must be read before stopSample empties the slot.
  const pressedAgain = button && playing?.button === button;
  stopSample();
  if (pressedAgain) return;
  const sample = { button, clip: preview ? new Audio(preview) : undefined };
  const isOn = () => playing === sample;
  // A clip stopped while it loads may reject and land here too; the check keeps that from asking
  // the service for speech.
  const made = () => (isOn() ? hearOwn(id, (words) => isOn() && say(words)) : undefined);
  playing = sample;
  drawButton(button, 'pause');
  await (sample.clip ? playThrough(sample.clip).catch(made) : made());
  if (!isOn()) return;
  playing = null;
  drawButton(button, 'play');
}
