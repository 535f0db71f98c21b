/*
 * Adds to a reply context what the answering Zoi knows about the texter from elsewhere.
 * `sharedKnowledge` does nothing unless both are Ruza; it first adds steady family facts to
 * `ctx.facts`, then hearsay to `ctx.factsNow`. The hearsay joins what the memory module remembers
 * with lines found by name in the responder's other chats. The family read is given `ctx.tier`, so
 * the tier has to be settled before this runs.
 */
import { isEastAsian, nameRe } from '../../../chatkit/name-re';
import { oneLine } from '../../../chatkit/words';
import { firstName } from '../../../conversations/names';
import { otherId } from '../../../conversations/pair';
import { textsOf } from '../../../conversations/texts';
import { cutAt, errorText } from '../../../core/basics/text';
import type { Heard } from '../../../core/brain/memory';
import { log } from '../../../core/log';
import type { Conversation } from '../../../core/records/conversation';
import { services } from '../../../core/services';
import { firstNameIn } from '../../../core/session';
import { bullets, lines } from '../../prompt-text';
import { convos } from '../../store/records';
import type { ReplyContext } from '../reply-context';
import type { Occasion } from './occasion';
import { spared } from './spared';

/** However many chats a Zoi has, the prompt takes this many lines, this long, from this many texts of each. */
const SK_TEXTS = 4;
const SK_CLIP = 140;
const SK_SCAN = 30;

/** Anything shorter is too easily another word. */
const isLongEnough = (name: string): boolean => name.length >= (isEastAsian(name) ? 2 : 3);

/** Finds the full or the first name; null when both are too short. */
export function skNameRe(fullName: string): RegExp | null {
  // Each name is measured on its own: "Jo Han" keeps the full name, but "Jo" has 2 letters of the
  // 3 needed, so "ask Jo" is no match.
  const names = [oneLine(fullName), firstNameIn(fullName)].filter(isLongEnough);
  return names.length > 0 ? nameRe(names) : null;
}

const skClip = (text: string): string => cutAt(oneLine(text), SK_CLIP, '…');

/**
 * Empty texts go before the cut, so they use up none of the 30 places, and the name is tried after
 * it, so older mentions are not dug up. One pattern is tested on many texts, so it must not have
 * the `g` flag, whose `lastIndex` would carry over between them.
 */
function mentionsIn(conv: Conversation, responder: string, name: RegExp): string[] {
  const partner = firstName(conv, otherId(conv, responder)) || 'someone';
  return textsOf(conv.msgs)
    .filter(({ t }) => t)
    .slice(-SK_SCAN)
    .filter(({ t }) => name.test(t))
    .map(
      ({ from, t }) =>
        `In your chat with ${partner}, ${from === responder ? 'you' : partner} texted: ${skClip(t)}`,
    );
}

/** What the answering Zoi's other chats said of the texter lately, the newest chat first. */
export function skHeardInChats(responder: string, sender: string, other: string): string[] {
  const name = skNameRe(other);
  if (!name) return [];
  // A chat that the texter is in is no hearsay. Chats without `last` count as 0 and sort to the
  // end, and since the cap comes after the join, the newest chat alone can fill all four lines.
  return Object.values(convos())
    .filter(({ ids }) => ids.includes(responder) && !ids.includes(sender))
    .sort((a, b) => (b.last || 0) - (a.last || 0))
    .flatMap((conv) => mentionsIn(conv, responder, name))
    .slice(0, SK_TEXTS);
}

function sourceOf({ seen, about }: Heard): string {
  // This goes first because `about` can hold a person's id here too, which would otherwise read as
  // a chat with them.
  if (seen) return 'what you saw yourself';
  if (about === 'talk') return 'from talking with the player';
  return `from your chat with ${firstName(null, about) || 'someone'}`;
}

const heardLine = (heard: Heard): string =>
  `${skClip(heard.t)} (${sourceOf(heard)}${heard.when ? `, ${heard.when}` : ''})`;

async function addFamilyKnowledge(ctx: ReplyContext, { responder, sender, other }: Occasion): Promise<void> {
  const known = await spared(
    () => services.HalcyraChat?.sharedKnowledge?.(responder, sender, other, ctx.tier),
    [],
  );
  if (known.length === 0) return;
  const heading = `What you know about ${other}'s family, because you are close:`;
  ctx.facts.push(lines(heading, bullets(known.map(({ line }) => line))));
}

function addHearsay(ctx: ReplyContext, { responder, sender, other }: Occasion): void {
  const first = firstNameIn(other);
  const remembered = services.HalcyraMemory?.heardAbout?.(responder, [other, first], sender) ?? [];
  // The limit of four holds for the chat lines alone; the remembered ones stand before them,
  // uncounted.
  const heard = [...remembered.map(heardLine), ...skHeardInChats(responder, sender, other)];
  if (heard.length === 0) return;
  const heading =
    `What you have heard about ${other} from others (private: only what you were told or saw; ` +
    `you may not know all of it, and ${first} does not know you heard it):`;
  ctx.factsNow.push(lines(heading, bullets(heard)));
}

/** Nobody knows a thing about another Zoi by default: only what they were told, saw, or know from being close. */
export async function sharedKnowledge(ctx: ReplyContext, occasion: Occasion): Promise<void> {
  if (!occasion.twoRuza) return;
  try {
    // If the hearsay fails, family facts already pushed stay in the context; the error is logged
    // and the promise still resolves.
    await addFamilyKnowledge(ctx, occasion);
    addHearsay(ctx, occasion);
  } catch (error) {
    log.warn('dm', 'shared knowledge failed', { error: errorText(error) });
  }
}
