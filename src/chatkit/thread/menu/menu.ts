/*
 * Builds the menu over a tapped bubble and the smaller one under a header button. For a bubble,
 * the chat may first slide to make room; then a copy of the bubble, the tapback bar and the card
 * of actions go into one layer, which is measured and positioned inside the host. The layer is
 * handed to the menu slot, which holds the single open menu and runs the clean-up on closing.
 * Positions are worked out again while the chat may still be moving.
 */
import { el } from '../../../core/basics/dom';
import type { TapbackKind } from '../../../core/records/conversation';
import { REACTIONS, type Reaction } from '../bubbles/tapbacks';
import { icon, iconFile, image } from '../icon';
import { MENU_MARGIN, type MenuBoxes, menuPlaces, offHost, type Spot } from './menu-place';
import { closeMenu, menuIsOpen, showMenu, unlessClosed } from './menu-slot';

export { closeMenu };

interface MenuRow {
  text: string;
  danger?: boolean;
  /** An icon file. */
  icon?: string;
  fn?(): void;
}

interface MenuOptions {
  /** The text was sent from the player's side. */
  mine: boolean;
  /** The player's tapback on it now. */
  reaction?: string | null;
  remembered?: boolean;
  /** From the scroller: `focus` slides the chat until the menu fits around the bubble, `unfocus` slides it back. */
  focus?(bubble: HTMLElement, above: number, below: number, done: () => void): void;
  unfocus?(): void;
  /** Set here, so that one tap slides the chat at most once. */
  focused?: boolean;
  /** Null takes the player's tapback away. */
  onReact?(kind: TapbackKind | null): void;
  onReply?(): void;
  onRemember?(): void;
  onCopy?(): void;
  onResend?(): void;
  onReroll?(): void;
  onEdit?(): void;
}

interface MenuParts {
  copy: HTMLElement;
  bar: HTMLElement;
  card: HTMLElement;
}

const BAR_ROOM = 64;
const ROW_HEIGHT = 41;
const CARD_ROOM = 20;
const BOUNCE_MS = 170;
/** An on-screen keyboard that folds moves the chat after the menu has opened. */
const PLACE_AGAIN_MS = [120, 380];
const HEAD_MENU_GAP = 6;

function actionRows(options: MenuOptions): MenuRow[] {
  const row = (text: string, name: string, fn?: () => void): MenuRow => ({ text, icon: iconFile(name), fn });
  const offered = [
    row('Resend', 'mn-resend', options.onResend),
    row('Try again', 'mn-resend', options.onReroll),
    row('Edit', 'pencil-v2', options.onEdit),
  ];
  // Resend, Try again and Edit appear only when their handler is given. The other three rows are
  // always there, and without a handler a tap on them just closes the menu.
  return [
    ...offered.filter(({ fn }) => fn),
    row('Reply', 'mn-reply', options.onReply),
    options.remembered
      ? row('Forget this memory', 'mn-forget', options.onRemember)
      : row('Remember', 'mn-remember', options.onRemember),
    row('Copy', 'mn-copy', options.onCopy),
  ];
}

function menuCard(rows: readonly MenuRow[]): HTMLElement {
  const card = el('div', 'menu-card');
  for (const row of rows) {
    const item = card.appendChild(el('button', row.danger ? 'menu-item danger' : 'menu-item'));
    item.appendChild(el('div', 'menu-text', row.text));
    if (row.icon) item.appendChild(image(row.icon));
    item.addEventListener('click', (event) => {
      // The layer sits inside the host, so a click let through would travel on to the host's own
      // handlers.
      event.stopPropagation();
      // Closing comes first: a menu opened by the row's action would otherwise be shut again at
      // once.
      closeMenu();
      row.fn?.();
    });
  }
  return card;
}

function tapbackButton({ id, title }: Reaction, options: MenuOptions): HTMLElement {
  const wasOn = options.reaction === id;
  const button = el('button', wasOn ? 'tb on' : 'tb');
  button.title = title;
  const picture = button.appendChild(icon(wasOn ? `rx-${id}` : `rx-${id}-c`));
  button.addEventListener('click', (event) => {
    event.stopPropagation();
    // A closed layer stays in the page while it fades, so a late tap can still land here; with no
    // menu open it does nothing.
    if (!menuIsOpen()) return;
    button.classList.add('chosen', 'on');
    picture.setAttribute('src', iconFile(`rx-${id}`));
    // The delay leaves the chosen look visible for a moment before the menu goes. Tapping the
    // tapback that was already on reports null.
    setTimeout(() => {
      closeMenu();
      options.onReact?.(wasOn ? null : id);
    }, BOUNCE_MS);
  });
  return button;
}

function menuParts(bubble: HTMLElement, options: MenuOptions): MenuParts {
  // Cloning copies the markup but not the listeners added from script, so a tap on the copy does
  // not run the bubble's own handlers.
  const copy = bubble.cloneNode(true) as HTMLElement;
  copy.classList.add('menu-clone', options.mine ? 'me' : 'them');
  const bar = el('div', 'tapbacks');
  for (const reaction of REACTIONS) bar.appendChild(tapbackButton(reaction, options));
  return { copy, bar, card: menuCard(actionRows(options)) };
}

/** An element's box in the host's own px, which differ from the page's while the host is drawn scaled. */
function boxWithin(host: HTMLElement, element: HTMLElement): MenuBoxes['bubble'] {
  const frame = host.getBoundingClientRect();
  // A host 352 px wide but drawn at 528 gives 1.5, so an edge 21 page px from the frame becomes
  // 14. A host without a width gives NaN, and 1 is used instead.
  const scale = frame.width / host.offsetWidth || 1;
  const { left, top, right, bottom } = element.getBoundingClientRect();
  return {
    left: (left - frame.left) / scale,
    top: (top - frame.top) / scale,
    right: (right - frame.left) / scale,
    bottom: (bottom - frame.top) / scale,
  };
}

/**
 * Offset sizes ignore transforms, so they are in the same unscaled px that boxWithin gives.
 */
const sizeOf = (element: HTMLElement) => ({ width: element.offsetWidth, height: element.offsetHeight });

function place({ copy, bar, card }: MenuParts, boxes: MenuBoxes): void {
  const places = menuPlaces(boxes);
  const { left, right } = boxes.bubble;
  Object.assign(copy.style, { left: `${left}px`, top: `${places.copyTop}px`, width: `${right - left}px` });
  // The inset is written to the left or right style, whichever side the bubble is on.
  const put = ({ style }: HTMLElement, { top, inset, origin }: Spot) =>
    Object.assign(style, { top: `${top}px`, [places.side]: `${inset}px`, transformOrigin: origin });
  put(bar, places.bar);
  put(card, places.card);
}

/** Calls `placeAgain` whenever the chat may have moved; gives the function that ends this. */
function followChat(placeAgain: () => void): () => void {
  const timers = PLACE_AGAIN_MS.map((ms) => setTimeout(placeAgain, ms));
  // The visual viewport is missing on some platforms, hence the optional calls on each target.
  const resizing = [window, window.visualViewport];
  for (const target of resizing) target?.addEventListener('resize', placeAgain);
  return () => {
    for (const timer of timers) clearTimeout(timer);
    for (const target of resizing) target?.removeEventListener('resize', placeAgain);
  };
}

function foldKeyboard(): void {
  const focused = document.activeElement as HTMLElement | null;
  if (focused?.tagName === 'TEXTAREA' || focused?.tagName === 'INPUT') focused.blur();
}

function liftBubble(host: HTMLElement, bubble: HTMLElement, options: MenuOptions): void {
  const parts = menuParts(bubble, options);
  const layer = el('div', 'msg-menu');
  for (const part of [parts.copy, parts.bar, parts.card]) layer.appendChild(part);

  // Measured afresh on each call, since the bubble may have moved since the last one.
  const measure = (): MenuBoxes => ({
    host: sizeOf(host),
    bubble: boxWithin(host, bubble),
    bar: sizeOf(parts.bar),
    card: sizeOf(parts.card),
    mine: options.mine,
  });
  const off = followChat(() => {
    const boxes = measure();
    // If the bubble has left the page or scrolled out of the host, the menu keeps its last place.
    if (document.body.contains(bubble) && !offHost(boxes)) place(parts, boxes);
  });
  showMenu(host, { layer, release: options.unfocus, off });
  // Must follow showMenu: until the layer is in the page, bar and card measure zero and the usual
  // sizes would stand in for them.
  place(parts, measure());
}

/** Dims the chat around a tapped bubble and offers the tapbacks and what can be done with the text. */
export function openMenu(host: HTMLElement, bubble: HTMLElement, options: MenuOptions): void {
  closeMenu();
  if (options.focus && !options.focused) {
    options.focused = true;
    // Taken after the closeMenu above, which raises the count it compares. Any later close,
    // including the one that begins another openMenu, cancels this menu.
    const wanted = unlessClosed();
    // Room below grows with the rows: the three standing ones ask for 3 * 41 + 20 = 143 px. Once
    // the slide is done, openMenu runs again and passes this branch; if the menu is no longer
    // wanted or the bubble is gone, the chat slides back.
    options.focus(bubble, BAR_ROOM, actionRows(options).length * ROW_HEIGHT + CARD_ROOM, () => {
      if (wanted() && document.body.contains(bubble)) openMenu(host, bubble, options);
      else options.unfocus?.();
    });
    return;
  }
  foldKeyboard();
  liftBubble(host, bubble, options);
}

/** A card of rows under a header's three-dot button. */
export function openHeadMenu(host: HTMLElement, anchor: HTMLElement, rows: readonly MenuRow[]): void {
  closeMenu();
  const layer = el('div', 'msg-menu head-menu');
  const { right, bottom } = boxWithin(host, anchor);
  // Placed once and not followed. In a host 352 px wide, a button ending at 346 would give an
  // inset of 6, which is raised to the margin of 12.
  Object.assign(layer.appendChild(menuCard(rows)).style, {
    top: `${Math.round(bottom + HEAD_MENU_GAP)}px`,
    right: `${Math.max(MENU_MARGIN, Math.round(host.offsetWidth - right))}px`,
    transformOrigin: 'right top',
  });
  showMenu(host, { layer });
}
