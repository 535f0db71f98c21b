import { SITE_URL } from '../ai/providers/hosts';
import { setStatus } from '../chrome/kit/states';
import { $ } from '../core/basics/dom';
import { copyText } from '../core/command';
import { port } from '../core/port';

/** The game cannot open a browser; a phone can. */
export const browser = port('the browser', 'phone', {
  /** Rejects when the page was not opened. */
  openUrl: (_url: string): Promise<unknown> => Promise.reject(new Error('no browser')),
});

export function legalCopy(url: string, noteId: string): Promise<void> {
  return copyText({ text: url }).then(
    () => setStatus($(noteId), 'Link copied. Paste it in your browser.', 'good'),
    () => setStatus($(noteId), 'Could not copy the link.', 'bad'),
  );
}

export const openUrlOrCopy = (url: string, noteId: string): Promise<unknown> =>
  browser.openUrl(url).catch(() => legalCopy(url, noteId));

/** A page of the maker's website. */
export const legalOpen = (path: string, noteId: string): Promise<unknown> =>
  openUrlOrCopy(SITE_URL + path, noteId);
