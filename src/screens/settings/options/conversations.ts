/*
 * Runs the screen with the conversation switches and the reply language. The language is free text
 * in the shared settings, empty for automatic, and is either picked from a list or typed into a
 * dialog. Both ways end in `setReplyLang`, which stores the value and redraws the row.
 */
import { askConfirm } from '../../../chrome/dialogs/confirm';
import { openPicker } from '../../../chrome/dialogs/picker';
import { onTap } from '../../../chrome/kit/buttons';
import { defineScreen } from '../../../chrome/screens';
import { $, setText } from '../../../core/basics/dom';
import { door } from '../../../core/door';
import { sharedCfg } from '../../../core/settings';
import { syncToggles } from './switches';

const LANGUAGE_MAX = 40;
const REPLY_LANGS = [
  'English',
  'Spanish',
  'French',
  'German',
  'Italian',
  'Brazilian Portuguese',
  'European Portuguese',
  'Dutch',
  'Polish',
  'Turkish',
  'Russian',
  'Korean',
  'Japanese',
  'Simplified Chinese',
  'Traditional Chinese',
];

/** Empty for Automatic. */
const replyLang = (): string => String(sharedCfg().replyLang ?? '').trim();

const drawReplyLang = (): void => setText($('cv-lang-value'), replyLang() || 'Automatic');

function setReplyLang(value: string): void {
  // Trimmed before it is cut, so that leading spaces do not use up any of the 40 characters.
  door.cfg.update({ replyLang: value.trim().slice(0, LANGUAGE_MAX) });
  drawReplyLang();
}

function askOtherLanguage(): void {
  askConfirm({
    title: 'Other language',
    msg: 'Type the language your Ruza should reply in.',
    yes: 'Save',
    tone: 'primary',
    input: { max: LANGUAGE_MAX, placeholder: 'For example Swedish' },
    // An empty answer leaves the stored language alone, where passing it on would switch to
    // Automatic.
    onYes: (typed) => typed && setReplyLang(typed),
  });
}

function pickLanguage(): void {
  const now = replyLang();
  // A stored language outside the list, such as Swedish, shows under "Other language" with the
  // tick. For a listed language, or none, `other` is empty and that row stays unticked.
  const other = REPLY_LANGS.includes(now) ? '' : now;
  const choice = (value: string) => ({ checked: value === now, onPick: () => setReplyLang(value) });
  openPicker({
    title: 'Ruza reply in',
    rowClass: 'preset-row',
    items: [
      { title: 'Automatic', sub: 'The language you write in', ...choice('') },
      ...REPLY_LANGS.map((title) => ({ title, ...choice(title) })),
      { title: 'Other language', sub: other, checked: other !== '', onPick: askOtherLanguage },
    ],
  });
}

export function installConversations(): void {
  defineScreen({
    name: 'convo',
    depth: 2,
    redraw() {
      syncToggles();
      drawReplyLang();
    },
  });
  onTap($('cv-lang'), pickLanguage);
}
