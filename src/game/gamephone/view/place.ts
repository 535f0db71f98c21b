/*
 * Turns the current state of game, phone and panel into one subject, has its boxes computed, and
 * writes them to the page. A change of mode first switches which elements are visible; then the
 * outer box is placed and the parts inside it. Animations share the panel's transform with the
 * layout, so the last pose and scale are kept and each side writes both.
 */
import { layoutFullPage } from '../../../chrome/full-page';
import { bannerShown } from '../../../chrome/notices/banner';
import { motion } from '../../../chrome/tween';
import { $, setHidden } from '../../../core/basics/dom';
import { PREVIEW } from '../../../core/host-env';
import { type View, view } from '../../../core/view';
import { bootCheck } from '../../cover';
import { ownerTooYoung } from '../barred';
import { type Rect, rounded } from '../rect';
import { alone, game, panelRect, panelX } from '../state';
import { rememberTile } from '../window/spot';
import { type Boxes, bannerRect, boxesFor, type Subject } from './boxes';
import { place, setBox, setStyles } from './draw';

const TILE_FADE_MS = 220;
/** The tile's label and badge are sized in this unit, so that they grow with the game's icons. */
const TILE_EM = 1 / 5.6;

/** What an animation does to the panel; the back button only ever takes part in a slide. */
interface Pose {
  slideX?: number;
  zoom?: number;
  opacity?: number;
}

const drawn = { panelK: 1, pose: {} as Pose };
const tileFade = motion();

/**
 * The order decides: a blocked game hides everything, and an open panel wins over the tile.
 */
function subjectNow(): Subject {
  if (view.gameBlocked) return { mode: 'none' };
  const rect = panelRect();
  if (view.panelOpen && rect)
    return { mode: 'panel', rect, corner: panelX() ?? rect, sliding: alone.sliding };
  const { open, home, steady, slot, size } = game;
  return open && home && steady && slot && !ownerTooYoung() ? { mode: 'tile', slot, size } : { mode: 'none' };
}

/**
 * While the panel slides or stands alone, `alone.state` keeps the banner at the phone's place
 * although the phone is closed.
 */
function bannerNow(): Rect | null {
  if (view.gameBlocked || !bannerShown()) return null;
  const putAway = !game.open && !alone.state;
  return bannerRect(game, putAway ? null : { area: panelRect() ?? game.rect, corner: panelX() });
}

function fadeTile(): void {
  const fade = (opacity: string) => setStyles($('tile'), { opacity });
  tileFade.start(
    TILE_FADE_MS,
    (progress) => fade(String(progress)),
    () => fade(''),
  );
}

/**
 * Runs only when the mode changes, so repeated layouts do not restart the fade.
 */
function enter(mode: View['mode']): void {
  view.mode = mode;
  setHidden($('tile'), mode !== 'tile');
  setHidden($('panel'), mode !== 'panel');
  setHidden($('game-x'), mode !== 'panel');
  if (mode === 'tile') fadeTile();
  if (mode === 'panel') bootCheck();
}

/** The empty pose is the panel at rest. */
export function posePanel(pose: Pose): void {
  drawn.pose = pose;
  const { slideX, zoom } = pose;
  const slide = slideX === undefined ? '' : `translateX(${slideX.toFixed(1)}px)`;
  const size = (zoom ?? 1) * drawn.panelK;
  // A panel drawn at 0.8 and zoomed to 0.9 gets `scale(0.7200)`.
  const scale = size === 1 ? '' : `scale(${size.toFixed(4)})`;
  const opacity = String(pose.opacity ?? '');
  setStyles($('panel'), { transform: `${slide} ${scale}`.trim(), opacity });
  // Without a slide the opacity is empty too, so a zoom leaves the button as it is.
  setStyles($('game-x'), { transform: slide, opacity: slide && opacity });
}

function placePanel({ rect, k, corner }: NonNullable<Boxes['panel']>): void {
  drawn.panelK = k;
  setBox($('panel'), rect);
  setBox($('game-x'), corner);
  // A new `k` changes the transform even when the pose has not moved.
  posePanel(drawn.pose);
}

function placeTile(rect: Rect, remember: boolean): void {
  const tile = $('tile');
  tile.classList.toggle('native', game.native !== null);
  setBox(tile, rect);
  // An icon 56 wide gives 10 pixels.
  setStyles(tile, { 'font-size': `${(Math.round(rect[2]) * TILE_EM).toFixed(2)}px` });
  if (!remember) return;
  const { left, top, width, height } = tile.getBoundingClientRect();
  // A tile that is not displayed measures 0 and must not overwrite the remembered place.
  if (width) rememberTile([left, top, width, height]);
}

/** Its height follows its text. */
function placeBanner(rect: Rect): void {
  const [x, y, width] = rounded(rect);
  setStyles($('banner'), { left: `${x}px`, top: `${y}px`, width: `${width}px` });
}

function layoutInGame(): void {
  const subject = subjectNow();
  // Comes before the placing, because a tile still hidden could not be measured.
  if (subject.mode !== view.mode) enter(subject.mode);
  const { box, tile, panel, banner } = boxesFor(subject, bannerNow(), game);
  place(box);
  if (tile) placeTile(tile, !banner);
  if (panel) placePanel(panel);
  if (banner) placeBanner(banner);
}

/** Decides what the view shows and places it. Writes nothing that has not changed. */
export function layout(): void {
  if (PREVIEW) layoutFullPage();
  else layoutInGame();
}
