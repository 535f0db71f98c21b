import { isRecord } from '../../core/basics/text';
import { log } from '../../core/log';
import type { Failure } from '../failures/failure';
import { withoutThinking } from '../inline-thinking';
import { jsonOf } from '../json';
import { dropActions } from './actions';
import {
  jsonObjects,
  looseFields,
  namesReplyField,
  opensAsObject,
  outerObject,
  type ReplyFields,
  wholeList,
  withJsonMarks,
} from './repair';

export interface ParsedReply {
  /** They answered; they read it and did not answer; they have not read it. */
  status: 'reply' | 'read' | 'unread';
  /** Never empty for "reply", always empty otherwise. */
  texts: string[];
  thought: string;
}

const MAX_TEXTS = 8;
const LOGGED_CHARS = 1000;

/** Any value as words. A record stands for its `text`, so that "[object Object]" is never shown. */
function wordsOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(wordsOf).join();
  return isRecord(value) ? wordsOf(value.text) : String(value ?? '');
}

function textOf(element: unknown): string {
  const text = isRecord(element) ? element.text : element;
  return typeof text === 'string' || typeof text === 'number' ? dropActions(String(text).trim()) : '';
}

function shape(fields: ReplyFields): ParsedReply {
  const thought = wordsOf(fields.thought || '').trim();
  if (wordsOf(fields.status).toLowerCase() === 'unread') return { status: 'unread', texts: [], thought };
  const texts = fields.texts.map(textOf).filter(Boolean).slice(0, MAX_TEXTS);
  // Texts written means that they answered, whatever the status says.
  return { status: texts.length > 0 ? 'reply' : 'read', texts, thought };
}

function strictReply(json: string): ParsedReply | null {
  const object = jsonOf(json);
  if (!isRecord(object)) return null;
  const texts = (object.texts ?? '') === '' ? object.text : object.texts;
  return shape({
    status: object.status,
    texts: Array.isArray(texts) ? texts : [texts],
    thought: object.thought,
  });
}

function looseReply(text: string): ParsedReply | null {
  const fields = looseFields(text);
  if (!fields) return null;
  const reply = shape(fields);
  // The model announced texts and the break took them: that is not a choice to leave the chat on read.
  const lostItsTexts = wordsOf(fields.status).toLowerCase() === 'reply' && reply.texts.length === 0;
  return lostItsTexts ? null : reply;
}

function severalReplies(text: string): ParsedReply | null {
  const objects = jsonObjects(text);
  if (objects.length < 2) return null;
  const replies = objects.flatMap((object) => strictReply(object) ?? looseReply(object) ?? []);
  if (replies.length < 2) return null;
  const texts = replies.flatMap((reply) => reply.texts);
  log.info('ai', `reply held ${replies.length} replies; kept them all`, { texts: texts.length });
  return shape({
    status: ['reply', 'unread'].find((status) => replies.some((reply) => reply.status === status)),
    texts,
    thought: replies.find((reply) => reply.thought)?.thought,
  });
}

const oneReply = (text: string): ParsedReply | null => strictReply(outerObject(text));

/** A model may leave out the object and write only the list of its texts. */
function bareTexts(text: string): ParsedReply | null {
  const texts = jsonOf(wholeList(text));
  const areTexts = Array.isArray(texts) && texts.every((element) => typeof element === 'string');
  return areTexts ? shape({ texts }) : null;
}

function repairedReply(text: string): ParsedReply | null {
  if (!namesReplyField(text) && !opensAsObject(text)) return null;
  const reply = looseReply(text);
  const chars = text.length;
  const raw = log.chatTextOn() ? { raw: text.slice(0, LOGGED_CHARS) } : {};
  if (!reply) {
    log.error('ai', 'reply was unreadable JSON; retrying', { chars, ...raw });
    throw { kind: 'bad-reply', message: 'unreadable reply' } satisfies Failure;
  }
  const { status, texts } = reply;
  log.warn('ai', 'reply was broken JSON; repaired it', { chars, status, texts: texts.length, ...raw });
  return reply;
}

const prose = (text: string): ParsedReply => ({ status: 'reply', texts: [text || '...'], thought: '' });

/**
 * Turns whatever the model wrote into one reply. JSON that is beyond repair throws the "bad-reply"
 * failure, so that it never shows as a text and the exchange asks again.
 */
export function parseReply(content: unknown): ParsedReply {
  const answer = withoutThinking(content).trim();
  const text = withJsonMarks(answer);
  return severalReplies(text) ?? oneReply(text) ?? bareTexts(text) ?? repairedReply(text) ?? prose(answer);
}
