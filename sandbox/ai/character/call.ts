import { stripEmoji } from '../../../src/core/basics/text';
import { openerIn } from './openers';
import { replyIn } from './reply';
import type { Scene } from './scene';
import type { Speaker } from './speaker';

const MOST_SENTENCES = 2;
const JUST_CONNECTED = /call just connected/i;

/** The mood tag that goes with the tone of what was said to them. */
const MOODS: Record<string, string> = {
  kind: '[happy] ',
  warm: '[happy] ',
  flirty: '[teasing] ',
  hostile: '[annoyed] ',
};

const asSentence = (text: string): string =>
  stripEmoji(text)
    .replace(/\btexting\b/g, 'talking to')
    .replace(/\w$/, '$&.');

/** What they would have texted, said aloud. */
export function spokenIn(scene: Scene, speaker: Speaker): string {
  const opens = scene.sentences.some(({ plain }) => JUST_CONNECTED.test(plain));
  const { texts, tone } = opens
    ? {
        texts: [`Hi ${scene.themName}, it's me.`, ...openerIn(scene, speaker).texts],
        tone: 'warm',
      }
    : replyIn(scene, speaker, MOST_SENTENCES);
  return (MOODS[tone] ?? '') + (texts.map(asSentence).join(' ').trim() || 'Mm-hm.');
}
