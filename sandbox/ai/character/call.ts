import { stripEmoji } from '../../../src/core/basics/text';
import { nameFor } from './cues';
import { forTheReason } from './openers';
import { replyIn } from './reply';
import type { Scene } from './scene';
import type { Speaker } from './speaker';
import type { Lines } from './topic';

const MOST_SENTENCES = 2;
const JUST_CONNECTED = /call just connected/i;
const YOU_RANG = /^you rang\b/;

/** The mood tag that goes with the tone of what was said to them. */
const MOODS: Record<string, string> = {
  kind: '[happy] ',
  warm: '[happy] ',
  flirty: '[teasing] ',
  hostile: '[annoyed] ',
};

/** For a ring without a reason of its own, as when they were asked to call. */
const HERE_I_AM: Lines = {
  any: ['Is this a good moment?', 'I thought it would be easier to talk. What’s on your mind?'],
};

const asSentence = (text: string): string =>
  stripEmoji(text)
    .replace(/\btexting\b/g, 'talking to')
    .replace(/\b(this|the whole) text\b/g, '$1 call')
    .replace(/\w$/, '$&.');

function greeting(scene: Scene, { say }: Speaker): string[] {
  const rang = scene.sentences.some(({ plain }) => YOU_RANG.test(plain));
  const why = rang ? (forTheReason(scene, say) ?? say(HERE_I_AM)) : null;
  const hello = rang ? `Hi ${nameFor(scene)}, it's me.` : `Hello, ${nameFor(scene)}?`;
  return [hello, ...(why?.texts ?? [])];
}

/** What they would have texted, said aloud. */
export function spokenIn(scene: Scene, speaker: Speaker): string {
  const opens = scene.sentences.some(({ plain }) => JUST_CONNECTED.test(plain));
  const { texts, tone } = opens
    ? { texts: greeting(scene, speaker), tone: 'warm' }
    : replyIn(scene, speaker, MOST_SENTENCES);
  return (MOODS[tone] ?? '') + (texts.map(asSentence).join(' ').trim() || 'Mm-hm.');
}
