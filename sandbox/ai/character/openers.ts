/*
 * Finds words for the texts that the Zoi starts. A reason stated in the prompt and known to
 * `FOR_A_REASON` comes first, then the next part of a story not yet begun, then the general
 * `OPENERS`. If none of them yields a text, `openerIn` answers with a skip.
 */
import type { Scene } from './scene';
import type { Said, Speaker } from './speaker';
import type { Lines } from './topic';
import { FOR_A_REASON } from './topics/reasons';
import { storyOf } from './topics/stories';

const OPENERS: Lines = {
  plan: ['About our plan: {event}', 'Just so you know: {event}'],
  event: [
    'I’ve only just heard. How are you feeling about it?',
    'Is it true, what I heard? Tell me yourself.',
  ],
  any: [
    'Something about {like} came up and I thought of you. How have you been?',
    'Settle something for me: is it possible to have too much of {like}?',
    'Are you around later? I could do with some company.',
    'Tell me something good, {you}. I’ve had my fill of {dislike} today.',
  ],
};

const PEACE: Lines = {
  any: [
    'I may have overreacted. Slightly.',
    'All right, {you}. Let’s try this again.',
    'I’ve had time to cool off.',
  ],
};

/** Null for a plain hello, and for a reason that nobody here has words for. */
export function forTheReason({ prompt }: Scene, say: Speaker['say']): Said | null {
  const reason =
    /^(?:Why you might text [^:]+|What has just happened|Why you rang): (.+)/m.exec(prompt)?.[1] ?? '';
  // The pattern runs a second time for its named groups, which fill the slots of the line. With no
  // match both names are undefined, and the result is null.
  const [pattern, lines] = FOR_A_REASON.find(([known]) => known.test(reason)) ?? [];
  return lines ? say(lines, { slots: { ...pattern?.exec(reason)?.groups } }) : null;
}

/** A text that the Zoi starts. */
export function openerIn(scene: Scene, { say }: Speaker) {
  const event = /^About your plan with [^:]+: (.+)/m.exec(scene.prompt)?.[1];
  // A plan outranks an event when the prompt holds both.
  const cue = (event && 'plan') || (scene.prompt.includes('What has just happened') && 'event');
  const reasoned = forTheReason(scene, say);
  // A story waits while there is a plan, an event or a reason to speak of.
  const story = cue || reasoned ? null : storyOf(scene);
  const news = story?.next && !story.begun ? say({ any: [story.next] }) : null;
  const texts = (reasoned ?? news ?? say(OPENERS, { cue, slots: { event } }))?.texts;
  // However many texts the line has, they go out as one.
  return { status: texts ? 'reply' : 'skip', texts: texts ? [texts.join(' ')] : [], reason: 1 };
}

/** Nobody in this town bears a grudge for ever. */
export const unblockIn = (_: Scene, { say }: Speaker) => ({
  unblock: true,
  status: 'reply',
  texts: say(PEACE)?.texts ?? [],
  thought: 'Staying angry is more work than I expected.',
});
