/*
 * Draws a text as a QR code on a canvas. linkQr is the way in: it turns a failure in paint into a
 * hidden canvas and a log entry, so its callers need no catch of their own.
 */
import qrcode from 'qrcode-generator';
import { setHidden } from '../../../core/basics/dom';
import { log } from '../../../core/log';

const ROOM_PX = 200;
const QUIET_MODULES = 4;
const LEAST_CELL_PX = 2;
const ANY_VERSION = 0;

function paint(canvas: HTMLCanvasElement, text: string): void {
  const code = qrcode(ANY_VERSION, 'M');
  code.addData(text);
  code.make();
  const modules = code.getModuleCount();
  const across = modules + 2 * QUIET_MODULES;
  // Whole pixels keep the modules equally sharp. 33 modules make 41 across, so 200 / 41 gives
  // cells of 4 and a side of 164. With 97 modules the minimum of 2 wins and the side is 210,
  // beyond ROOM_PX.
  const cell = Math.max(LEAST_CELL_PX, Math.floor(ROOM_PX / across));
  const side = cell * across;
  Object.assign(canvas, { width: side, height: side });
  Object.assign(canvas.style, { width: `${side}px`, height: `${side}px` });
  const pen = canvas.getContext('2d');
  if (!pen) throw new Error('no drawing context');
  // Black on white in either theme, or a camera would not read it.
  pen.fillStyle = '#fff';
  pen.fillRect(0, 0, side, side);
  pen.fillStyle = '#000';
  for (let y = 0; y < modules; y++)
    for (let x = 0; x < modules; x++)
      if (code.isDark(y, x)) pen.fillRect((x + QUIET_MODULES) * cell, (y + QUIET_MODULES) * cell, cell, cell);
}

/** Hides the canvas when the code cannot be drawn. */
export function linkQr(canvas: HTMLCanvasElement, text: string): void {
  try {
    paint(canvas, text);
    setHidden(canvas, false);
  } catch {
    setHidden(canvas, true);
    log.warn('link', 'could not draw the QR code');
  }
}
