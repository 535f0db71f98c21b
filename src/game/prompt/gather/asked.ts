import { textsOf } from '../../../conversations/texts';
import { fullName } from '../../../core/basics/text';
import type { AskedOptions, KnowsOptions } from '../../../core/brain/social';
import { log } from '../../../core/log';
import { services } from '../../../core/services';
import { firstNameIn, session } from '../../../core/session';
import { bullets, T } from '../../prompt-text';
import { getConv } from '../../store/records';
import { arrived, wordsOf } from '../chat-texts';
import type { ReplyContext } from '../reply-context';
import { isZoiReply, type Occasion } from './occasion';
import { spared } from './spared';

/** Code, not the model, finds the answer to a text that asks about something. */
const CODE_ASKS = true;

const KNOWS_ITEMS = 5;
/** Somebody named this many texts back is still who they are talking about. */
const KNOWS_SAID = 8;

function knowsOpts({ responder, sender, probe }: Occasion): KnowsOptions {
  const texts = textsOf(getConv(sender, false, responder)?.msgs ?? []).filter(arrived);
  const said = wordsOf(texts.slice(-KNOWS_SAID)).join('\n');
  const options = services.HalcyraNewsAct?.promptOpts?.(responder, sender, said) ?? {};
  return probe.knows ? { ...options, probe: true } : options;
}

/** The news that the answering Zoi has of the other, an item a line. */
export const newsOf = (occasion: Occasion): string =>
  bullets(
    services.HalcyraNews?.knowsFor?.(
      occasion.responder,
      [occasion.sender],
      KNOWS_ITEMS,
      knowsOpts(occasion),
    ) ?? [],
  );

export function knownFirstNames(): string[] {
  const names = [...session.contacts.map(fullName), ...Object.values(session.nameCache)].map(firstNameIn);
  return [...new Set(names)].filter((name) => name && name !== 'Unknown');
}

/** What the Zoi is to make of a text that asks about something; empty when it asks nothing code can answer. */
export async function askedLine(
  responder: string,
  asker: string,
  text: string,
  options: AskedOptions,
): Promise<string> {
  const answer = await services.HalcyraNewsAct?.asked?.(responder, asker, text, options);
  if (!answer) return '';
  const line = T(`dm.asked.${answer.line}`, { item: answer.item ?? '', person: answer.person ?? '' });
  return answer.again ? `${line} ${T('dm.asked.again')}` : line;
}

function alreadyKnown(ctx: ReplyContext, { conv, burst }: Occasion): string[] {
  const earlier = wordsOf(textsOf(conv.msgs)).filter((words) => !burst.includes(words));
  return [...earlier, ctx.memory, ctx.gameMem, ctx.notes, ctx.ownFacts, ctx.moments?.steady ?? ''];
}

export async function answerAsked(ctx: ReplyContext, occasion: Occasion): Promise<void> {
  const { responder, sender, burst, said, name, other } = occasion;
  if (!CODE_ASKS || !isZoiReply(occasion) || burst.length === 0) return;
  const options = {
    names: knownFirstNames(),
    skip: [name, other],
    docs: alreadyKnown(ctx, occasion),
    probe: Boolean(occasion.probe.knows),
  };
  ctx.askedNote = await spared(() => askedLine(responder, sender, said, options), '');
  if (ctx.askedNote) log.info('dm', 'code read: a text asked about something', { zoi: responder });
}
