import { msSince } from '../../core/basics/numbers';

const THEME_DEBOUNCE_MS = 120;
const SWEEP_GAP_MS = 400;
/** For a web view that does not report changes of the page. */
const POLL_MS = 500;

/** The one-colour icons that would vanish on a dark ground. Each has a "-dk" twin. */
export const DK_ICONS = new Set([
  'block-chip',
  'block-slash',
  'block-slash-danger',
  'arrow-left',
  'compose',
  'mn-copy',
  'mn-remember',
  'mn-reply',
  'mn-resend',
  'check-blue-v2',
  'chevron-purple',
  'compose-purple',
  'fold-chev',
  'jump-down-v2',
  'move-down',
  'move-up',
  'pencil-v2',
  'call-pause',
  'call-play',
  'chevron-right',
  'rx-dislike-c',
  'rx-emph-c',
  'rx-haha-c',
  'rx-like-c',
  'rx-question-c',
]);

const ICON_FILE = /^icons\/([a-z0-9-]+?)(?:-dk)?\.svg$/;

/** `_hcSwapSrc` is the file that the sweep wrote, so that its own change does not wake the watcher. */
type SweptImage = Element & { _hcSwapSrc?: string };

const icons = {
  dark: false,
  sweptAt: 0,
  sweepWaiting: false,
  stopWatching: null as (() => void) | null,
};

function swapIcon(image: SweptImage): void {
  const file = image.getAttribute('src') ?? '';
  const name = ICON_FILE.exec(file)?.[1];
  if (!name || !DK_ICONS.has(name)) return;
  // Reaction buttons are white circles in both themes.
  const dark = icons.dark && !image.parentElement?.classList.contains('tb');
  const wanted = `icons/${name}${dark ? '-dk' : ''}.svg`;
  if (file === wanted) return;
  image._hcSwapSrc = wanted;
  image.setAttribute('src', wanted);
}

function swapIcons(): void {
  icons.sweptAt = Date.now();
  document.querySelectorAll('img').forEach(swapIcon);
}

function isOwnChange({ type, target }: MutationRecord): boolean {
  const image = target as SweptImage;
  return type === 'attributes' && image._hcSwapSrc === image.getAttribute('src');
}

function onPageChange(changes: MutationRecord[]): void {
  if (icons.sweepWaiting || changes.every(isOwnChange)) return;
  icons.sweepWaiting = true;
  setTimeout(() => {
    icons.sweepWaiting = false;
    swapIcons();
  }, THEME_DEBOUNCE_MS);
}

function watchPage(): () => void {
  if (typeof MutationObserver !== 'function') {
    const timer = setInterval(swapIcons, POLL_MS);
    return () => clearInterval(timer);
  }
  const observer = new MutationObserver(onPageChange);
  observer.observe(document.body, {
    childList: true,
    subtree: true,
    attributes: true,
    attributeFilter: ['src'],
  });
  return () => observer.disconnect();
}

/** Brings the icons in line with the theme, and in the dark keeps doing so for those drawn later. */
export function themeIcons(dark: boolean, pageSwitched: boolean): void {
  const switched = pageSwitched || dark !== icons.dark;
  icons.dark = dark;
  if (switched || (dark && msSince(icons.sweptAt) > SWEEP_GAP_MS)) swapIcons();
  if (dark) icons.stopWatching ??= watchPage();
  else {
    icons.stopWatching?.();
    icons.stopWatching = null;
  }
}
