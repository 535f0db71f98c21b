const FADE_MS = 160;

interface OpenMenu {
  layer: HTMLElement;
  /** Lets the chat slide back to where it was before the menu. */
  release?(): void;
  /** Stops its timers and listeners. */
  off?(): void;
}

/** Only one menu is ever open, so whatever closes one kind closes the other. */
let open: OpenMenu | null = null;
let timesClosed = 0;

export const menuIsOpen = (): boolean => open !== null;

function closeOnEscape(event: KeyboardEvent): void {
  if (event.key !== 'Escape') return;
  event.preventDefault();
  // The box under it keeps its quote until the next press.
  event.stopPropagation();
  closeMenu();
}

export function showMenu(host: HTMLElement, menu: OpenMenu): void {
  menu.layer.addEventListener('click', ({ target }) => {
    if (target === menu.layer) closeMenu();
  });
  document.addEventListener('keydown', closeOnEscape, true);
  host.appendChild(menu.layer);
  open = menu;
}

/** Tells later whether the menu is still wanted: one whose chat is still sliding can be closed before it opens. */
export function unlessClosed(): () => boolean {
  const before = timesClosed;
  return () => timesClosed === before;
}

export function closeMenu(instant = false): void {
  timesClosed++;
  const menu = open;
  open = null;
  if (!menu) return;
  const { layer } = menu;
  if (layer.parentNode) menu.release?.();
  menu.off?.();
  document.removeEventListener('keydown', closeOnEscape, true);
  if (instant) {
    layer.remove();
    return;
  }
  layer.classList.add('closing');
  setTimeout(() => layer.remove(), FADE_MS);
}
