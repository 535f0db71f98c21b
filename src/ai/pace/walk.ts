/*
 * Takes one exchange from the sent text to its end, and tells the caller each stage through its
 * hooks. `run` starts the walk without waiting for it and hands back the handle; the walk waits
 * for the burst to close, asks the AI, and then shows the answer or gives up. The steps share the
 * `Exchange`, which holds the hooks, the waits and whether it is over. After a wait the steps must
 * check `overtaken` before they show more, and a true result means that there is nothing left to
 * end. Errors that escape a step reach `endBroken`.
 */
import { errorText } from '../../core/basics/text';
import { log } from '../../core/log';
import { noWords } from '../no-words';
import { type Burst, NO_BURST, openBurst } from './burst';
import { type Exchange, openExchange } from './exchange';
import type { Answer, ExchangeHandle, ExchangeHooks } from './hooks';
import { giveUp, request } from './request';
import { draw, drawPieceMs, PACE, planTyping } from './times';

export { BURST_MAX_MS, BURST_MS } from './burst';

/** Changes the answer in place, because `finish` must get the same record that `ask` gave. */
function dropWordless(answer: Answer, tag: string): void {
  // `texts` can be absent in spite of its type; it then becomes an empty list, which the later
  // steps rely on.
  const written = answer.texts ?? [];
  answer.texts = written.filter((text) => !noWords(text));
  if (answer.texts.length < written.length) {
    const counts = { before: written.length, after: answer.texts.length, status: answer.status };
    log.info(tag, 'the AI sent a text with no words: dropped', counts);
  }
  if (noWords(answer.thought)) delete answer.thought;
}

/**
 * The caller's hook is not asked once the exchange is over. A throw from it is not caught here and
 * ends the walk through `endBroken`.
 */
const hurried = <A extends Answer>(exchange: Exchange<A>): boolean =>
  !exchange.isOver() && Boolean(exchange.hooks.hurry?.());

/**
 * Counts for the read pause and the lead-in only; typing and the gaps between texts look at
 * `hurried` alone.
 */
const fast = <A extends Answer>(exchange: Exchange<A>): boolean => exchange.hooks.quick || hurried(exchange);

async function typeOut<A extends Answer>(exchange: Exchange<A>, text: string): Promise<void> {
  // Asked once for each text, so a newer text that arrives during the typing speeds up the next
  // one, not this one.
  const plan = planTyping(text, hurried(exchange));
  exchange.tell('drafting', text, plan.ms);
  for (let piece = 1; piece <= plan.pieces; piece++) {
    exchange.tell('typing', true);
    // Drawn anew for each piece: 5000 ms in two pieces gives 1750 to 3250 ms each, so the sum can
    // differ from the time told to `drafting`.
    await exchange.wait(drawPieceMs(plan));
    exchange.tell('typing', false, true);
    await exchange.wait(piece < plan.pieces ? draw(PACE.pieceGap) : plan.sendMs);
  }
}

async function sendTexts<A extends Answer>(exchange: Exchange<A>, answer: A): Promise<void> {
  await exchange.wait(draw(fast(exchange) ? PACE.fastLeadIn : PACE.leadIn));
  for (const [index, text] of answer.texts.entries()) {
    if (index > 0) await exchange.wait(draw(hurried(exchange) ? PACE.hurriedTextGap : PACE.textGap));
    if (exchange.overtaken()) return;
    await typeOut(exchange, text);
    // Checked again because typing takes seconds, and a newer text in that time must keep this one
    // from showing.
    if (exchange.overtaken()) return;
    exchange.tell('typing', false);
    exchange.tell('text', text, index);
  }
  // The `text` hook itself may have cancelled the walk or brought a newer text.
  if (exchange.overtaken()) return;
  exchange.tell('typing', false);
  exchange.end(answer);
}

async function showAnswer<A extends Answer>(exchange: Exchange<A>, answer: A): Promise<void> {
  const { tag } = exchange.hooks;
  dropWordless(answer, tag);
  exchange.tell('stage', 'answered');
  exchange.tell('receipt', 'delivered');
  log.info(tag, `AI chose "${answer.status}"`, {
    texts: answer.texts.length,
    thought: Boolean(answer.thought),
  });

  await exchange.wait(draw(fast(exchange) ? PACE.fastReadPause : PACE.readPause));
  if (exchange.overtaken()) return;
  // An unread answer ends after the read pause, but without the "read" receipt.
  if (answer.status === 'unread') return exchange.end(answer);
  exchange.tell('receipt', 'read', answer);
  if (answer.status === 'read' || answer.texts.length === 0) return exchange.end(answer);
  await sendTexts(exchange, answer);
}

/**
 * Stands in for a null or undefined answer: the text is read and nothing comes back.
 */
const silence = (): Answer => ({ status: 'reply', texts: [] });

async function walk<A extends Answer>(
  exchange: Exchange<A>,
  sentHold: Promise<void>,
  burst: Burst,
): Promise<void> {
  if (burst.closed) await burst.closed;
  const asked = await request(exchange);
  if (!asked) return;
  if ('failure' in asked) return giveUp(exchange, asked.failure);
  // The hold has been running since `run`, beside the request, so a slow AI adds no second delay.
  // Failures do not wait for it.
  await sentHold;
  if (!exchange.overtaken()) await showAnswer(exchange, asked.answer || (silence() as A));
}

function endBroken<A extends Answer>(exchange: Exchange<A>, error: unknown): void {
  // An exchange that has already ended is left alone, so `finish` cannot come twice.
  if (exchange.isOver()) return;
  log.error(exchange.hooks.tag, 'the exchange broke; ending it as not delivered', {
    error: errorText(error),
  });
  exchange.tell('typing', false);
  exchange.tell('receipt', 'failed');
  exchange.end({ status: 'failed' });
}

/**
 * Walks one exchange at a human pace: sent, delivered, read, typing, texts. No stage is skipped when the
 * AI is quick, and none is shown ahead of its answer. `finish` never comes before this has returned.
 */
export function run<A extends Answer>(hooks: ExchangeHooks<A>): ExchangeHandle {
  const exchange = openExchange(hooks);
  const sentHold = exchange.wait(draw(PACE.sentHold));
  exchange.tell('receipt', 'sent');
  const burst = hooks.quiet ? openBurst(exchange) : NO_BURST;
  walk(exchange, sentHold, burst).catch((error) => endBroken(exchange, error));
  return { cancel: exchange.cancel, absorb: burst.absorb, hold: burst.hold };
}
