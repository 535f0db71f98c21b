/*
 * Defines what the maker's route tables share: a handler gets a call and returns an answer as
 * plain data, without touching the HTTP response. Two helpers build the usual answers, one from an
 * object and one from markup.
 */
import type { Refusal } from '../ai/refusals';
import type { Books } from './books';

export interface Call {
  books: Books;
  query: URLSearchParams;
  /** Empty when none was sent. */
  key: string;
  /**
   * The text as it was sent; a handler parses it itself.
   */
  body: string;
}

export type Answer = Refusal;
/**
 * Each name is a method, a space and a path without its query.
 */
export type Routes = Record<string, (call: Call) => Answer>;

export const ok = (body: object): Answer => ({ status: 200, body });

const STYLE = `
  body { margin: 12vh auto; max-width: 22rem; font: 16px/1.5 system-ui; color: #2b2540; background: #f3effc; text-align: center }
  input, button { box-sizing: border-box; width: 100%; margin-top: 12px; padding: 12px; border: 0; border-radius: 14px; font: inherit; text-align: center }
  input { font-size: 24px; font-weight: 800; letter-spacing: 3px }
  button { background: #7a5be0; color: white; font-weight: 700; cursor: pointer }`;

/** `html` is the sandbox's own markup: nothing that a caller sent goes into it. */
export const page = (title: string, html: string): Answer => ({
  status: 200,
  headers: { 'Content-Type': 'text/html; charset=utf-8' },
  body: `<!doctype html><title>${title}</title><style>${STYLE}</style><h1>${title}</h1>${html}`,
});
