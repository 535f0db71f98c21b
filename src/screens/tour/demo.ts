/** Two made-up Talk screens for the tour to point at. Nothing of the player's is read, and nothing is kept. */
import { icon } from '../../chatkit/thread/icon';
import { box } from '../../chrome/kit/page';
import { el, setHidden } from '../../core/basics/dom';

/**
 * Without a receipt, message passes undefined to box in the place of the icon.
 */
interface Line {
  side: 'me' | 'them';
  words: string;
  time: string;
  receipt?: 'read' | 'delivered';
}

/**
 * The tuple type lets COLUMNS take the first and second line by index as a plain Line, with no
 * check for a missing one.
 */
const DEMO = {
  you: 'Juni Marlowen',
  chat: [
    { side: 'me', words: 'hey, how was your day?', time: '7:40 PM', receipt: 'read' },
    { side: 'them', words: 'pretty good! made pancakes and fed the cat', time: '7:41 PM' },
    { side: 'me', words: 'save me one', time: '7:42 PM', receipt: 'delivered' },
  ] as [Line, Line, Line],
};

/**
 * These follow the heart, which tappedText puts first and marks as the chosen one.
 */
const GREY_TAPBACKS = ['rx-like-g', 'rx-dislike-g', 'rx-haha-g', 'rx-emph-g', 'rx-question-g'];
/**
 * Label to icon name. The menu shows them in the order written here, since Object.entries keeps
 * it.
 */
const MENU = { 'Try again': 'mn-resend', Reply: 'mn-reply', Remember: 'mn-remember', Copy: 'mn-copy' };

// Each `t-…` piece also has the real chat's class, so the two cannot drift apart.

const chatHead = (name: string, sub: string) =>
  box('div', 't-head screen-head chat-head', [
    box('div', 'icon-btn back-btn', [icon('arrow-left')]),
    box('div', 'avatar sm', [icon('avatar'), el('div', 'av-ring')]),
    box('div', 't-who chat-names', [
      box('div', 'name-line', [el('div', 't-name chat-name', name), icon('chevron-right', 'head-chev')]),
      el('div', 't-sub chat-sub', sub),
    ]),
  ]);

const message = ({ side, words, time, receipt }: Line) =>
  box('div', `msg ${side}`, [
    el('div', 'bubble', words),
    box('div', 'msg-time meta', [el('span', '', time), receipt && icon(`rc-${receipt}`, `rc rc-${receipt}`)]),
  ]);

/**
 * `last` is what sets the two screens apart: the opened menu or the typing dots, below the
 * messages.
 */
const msgs = (lines: readonly Line[], last: HTMLElement) =>
  box('div', 't-msgs chat-box', [el('div', 'day-divider', 'Today'), ...lines.map(message), last]);

const composer = () =>
  box('div', 't-composer composer', [
    box('div', 't-pill composer-pill', [
      el('div', 't-ph', 'Start typing a message...'),
      box('div', 't-send send-btn', [icon('send')]),
    ]),
  ]);

/**
 * It draws the tapped bubble itself, between the tapbacks and the menu. That is why the tapback
 * screen lists only the first message: the second would otherwise appear twice.
 */
const tappedText = ({ words }: Line) =>
  box('div', 't-tapmenu', [
    box('div', 'tapbacks', [
      box('div', 'tb on', [icon('rx-love')]),
      ...GREY_TAPBACKS.map((name) => box('div', 'tb', [icon(name)])),
    ]),
    box('div', 'msg them', [el('div', 'bubble', words)]),
    box(
      'div',
      'menu-card',
      Object.entries(MENU).map(([label, name]) =>
        box('div', 'menu-item', [el('div', 'menu-text', label), icon(name)]),
      ),
    ),
  ]);

const typingDots = () =>
  box('div', 'typing t-typing', [el('div', 'tdot'), el('div', 'tdot'), el('div', 'tdot')]);

/**
 * Functions, not finished elements, so that a screen is built anew when it is shown. The keys are
 * also the source of DemoKind, so a new entry here is at once a kind that a step can name.
 */
const COLUMNS = {
  tapback: () => msgs([DEMO.chat[0]], tappedText(DEMO.chat[1])),
  typing: () => msgs(DEMO.chat, typingDots()),
};

export type DemoKind = keyof typeof COLUMNS;

/**
 * With a null layer showDemo does nothing, and demoShown keeps answering undefined.
 */
export function createDemo(layer: HTMLElement | null) {
  let shown: DemoKind | undefined;
  return {
    demoShown: () => shown,
    /** No kind clears it. There is no fade, which would let the real screen show through. */
    showDemo(kind?: DemoKind): void {
      // Asking for the kind already shown rebuilds nothing. A first call without a kind also ends
      // here, because `shown` starts undefined, so the layer keeps the visibility that the page
      // gave it.
      if (!layer || kind === shown) return;
      shown = kind;
      layer.textContent = '';
      if (kind) layer.append(chatHead(DEMO.you, 'At home'), COLUMNS[kind](), composer());
      setHidden(layer, !kind);
    },
  };
}
