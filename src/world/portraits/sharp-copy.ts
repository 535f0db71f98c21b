import { sleep } from '../../core/async';
import { el } from '../../core/basics/dom';
import { services } from '../../core/services';
import { hdResize, type Pixels } from './resample';

const KINDS = {
  sm: { width: 96, sharpen: 0.12 },
  lg: { width: 352, sharpen: 0.3 },
};
type CopyKind = keyof typeof KINDS;

/** Resampled by script, a camera's picture would hold up the page for seconds. The canvas shrinks it to this first. */
const RESAMPLED_WIDTH = 2 * KINDS.lg.width;

const COPIES_KEPT = 120;
/** Fewer bytes, or characters of an address, than this are no picture. */
const NO_PICTURE = 100;

interface Job {
  url: string;
  kind: CopyKind;
  done(copy: string | null): void;
}

/** First in, first out. An address carries its export's stamp, so outdated copies age out by themselves. */
const copies = new Map<string, Promise<string | null>>();
const queue = { jobs: [] as Job[], running: false };

/** The game's portraits and pictures held as data: the page may read their pixels. */
export const hdWanted = (url: string): boolean => url.startsWith('pics/') || url.startsWith('data:image');

export function loadImage(url: string): Promise<HTMLImageElement | null> {
  return new Promise((settle) => {
    const picture = new Image();
    picture.onload = () => settle(picture);
    picture.onerror = () => settle(null);
    picture.src = url;
  });
}

function fetchBytes(url: string): Promise<Uint8Array> {
  return new Promise((settle, fail) => {
    const request = new XMLHttpRequest();
    request.open('GET', url);
    request.responseType = 'arraybuffer';
    request.onload = () => settle(new Uint8Array(request.status < 400 ? request.response : 0));
    request.onerror = fail;
    request.send();
  });
}

/** The game's view lets a canvas read a file's pixels only when they came as data. */
async function readableAddress(url: string): Promise<string> {
  const bridge = services.HalcyraBridge;
  if (url.startsWith('data:') || !bridge?.toBase64) return url;
  try {
    const bytes = await fetchBytes(url);
    return bytes.length > NO_PICTURE ? `data:image/png;base64,${bridge.toBase64(bytes)}` : url;
  } catch {
    return url;
  }
}

export function surface(width: number, height: number): CanvasRenderingContext2D {
  const context = Object.assign(el('canvas'), { width, height }).getContext('2d');
  if (!context) throw new Error('no drawing surface');
  return context;
}

function pixelsOf(picture: HTMLImageElement): Pixels {
  const width = Math.min(picture.width, RESAMPLED_WIDTH);
  const height = Math.max(1, Math.round((width * picture.height) / picture.width));
  const context = surface(width, height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, 0, 0, width, height);
  return context.getImageData(0, 0, width, height);
}

function pngOf({ data, width, height }: Pixels): string {
  const context = surface(width, height);
  const pixels = context.createImageData(width, height);
  pixels.data.set(data);
  context.putImageData(pixels, 0, 0);
  return context.canvas.toDataURL('image/png');
}

async function hdMake({ url, kind }: Job): Promise<string | null> {
  const picture = await loadImage(await readableAddress(url));
  if (!picture?.width || !picture.height) return null;
  const copy = pngOf(hdResize(pixelsOf(picture), KINDS[kind].width, KINDS[kind].sharpen));
  return copy.length > NO_PICTURE ? copy : null;
}

/** One copy at a time, each in a turn of its own, so that a list of faces never holds up the drawing. */
async function hdPump(): Promise<void> {
  if (queue.running) return;
  queue.running = true;
  for (let job = queue.jobs.shift(); job; job = queue.jobs.shift()) {
    await sleep(0);
    job.done(await hdMake(job).catch(() => null));
  }
  queue.running = false;
}

/** The data address of a picture resampled to the size it is drawn at, or null when it cannot be made. */
export function hdGet(url: string, kind: CopyKind): Promise<string | null> {
  const key = `${kind}|${url}`;
  const known = copies.get(key);
  if (known) return known;
  const copy = new Promise<string | null>((done) => {
    queue.jobs[kind === 'lg' ? 'unshift' : 'push']({ url, kind, done });
  });
  copies.set(key, copy);
  const [oldest = key] = copies.keys();
  if (copies.size > COPIES_KEPT) copies.delete(oldest);
  void hdPump();
  return copy;
}
