import { clamp } from '../../core/basics/numbers';

type Span = readonly [from: number, to: number];

/** The human pace of an exchange, in ms. */
export const PACE = {
  sentHold: [1000, 2000],
  delivery: [800, 1500],
  readPause: [2000, 6000],
  fastReadPause: [500, 1500],
  leadIn: [600, 1500],
  fastLeadIn: [200, 500],
  pieceGap: [600, 1800],
  textGap: [500, 1200],
  hurriedTextGap: [200, 500],
  throttled: [2000, 5000],
  throttledPerMinute: [15_000, 25_000],
} as const satisfies Record<string, Span>;

export const draw = ([from, to]: Span): number => from + Math.round(Math.random() * (to - from));

const TYPING = { baseMs: 400, perCharMs: 45, minMs: 1000, maxMs: 5000, rushedShare: 0.4, pieceMinMs: 600 };
const SEND_MS = 250;
const RUSHED_SEND_MS = 120;

/** The chance that a text is typed in two pieces or more, and in three. */
function breakChances(length: number): readonly number[] {
  if (length > 60) return [0.35, 0.07];
  return length > 25 ? [0.18] : [0.07];
}

/** The last typed text, in any chat, was broken into pieces: the next is half as likely to be. */
let hesitated = false;

function drawPieces(text: string): number {
  const luck = Math.random();
  const calm = hesitated ? 0.5 : 1;
  return 1 + breakChances(text.length).filter((chance) => luck < chance * calm).length;
}

function typingMs(text: string): number {
  return clamp(TYPING.baseMs + TYPING.perCharMs * text.length, TYPING.minMs, TYPING.maxMs);
}

interface TypingPlan {
  ms: number;
  pieces: number;
  /** From the last piece until the text shows. */
  sendMs: number;
}

export function planTyping(text: string, rushed: boolean): TypingPlan {
  const plan = rushed
    ? { ms: Math.round(typingMs(text) * TYPING.rushedShare), pieces: 1, sendMs: RUSHED_SEND_MS }
    : { ms: typingMs(text), pieces: drawPieces(text), sendMs: SEND_MS };
  hesitated = plan.pieces > 1;
  return plan;
}

export function drawPieceMs({ ms, pieces }: TypingPlan): number {
  return Math.max(Math.round((ms / pieces) * (0.7 + 0.6 * Math.random())), TYPING.pieceMinMs);
}
