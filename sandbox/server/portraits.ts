import { json } from 'node:stream/consumers';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Connect } from 'vite';
import { PORTRAITS_PATH, portraitCookie } from '../portrait-route';
import { SAVE_NAMES } from '../world/saves';

const UPLOAD_WAIT_MS = 10_000;

type Album = Record<string, string>;

/** A save's portraits as Base64 by Zoi id, which a request may ask for a moment before they are there. */
function shelf() {
  let arrived = (): void => {};
  const first = new Promise<void>((resolve) => {
    arrived = resolve;
  });
  let album: Album = {};
  return {
    put(painted: Album): void {
      album = painted;
      arrived();
    },
    async get(id: string): Promise<string | undefined> {
      await Promise.race([first, sleep(UPLOAD_WAIT_MS, null, { ref: false })]);
      return album[id];
    },
  };
}

/**
 * The app's picture folder. Only a browser can turn the drawn avatars into PNG files, so the game's page
 * paints them and puts them here; its cookie says which save it has loaded.
 */
export function portraits(): Connect.NextHandleFunction {
  const shelves = new Map(SAVE_NAMES.map((save) => [String(save), shelf()]));
  return async (request, response, next) => {
    const { url = '', method, headers } = request;
    if (method === 'PUT' && url.startsWith(PORTRAITS_PATH)) {
      const album = await json(request).catch(() => null);
      if (album) shelves.get(url.slice(PORTRAITS_PATH.length))?.put(album as Album);
      return void response.end();
    }
    if (/\/pics\/p2\/.*\.ged/.test(url)) return void response.end('0 HEAD\n0 TRLR\n');
    const id = url.match(/\/pics\/p2\/.*portraits\/(\d+)\.png/)?.[1];
    if (!id) return next();
    const cookie = portraitCookie(headers.host?.split(':')[1] ?? '');
    const loaded = headers.cookie?.match(new RegExp(`${cookie}=(\\w+)`))?.[1] ?? '';
    const png = await shelves.get(loaded)?.get(id);
    response.writeHead(png ? 200 : 404, { 'Content-Type': 'image/png', 'Cache-Control': 'no-store' });
    response.end(Buffer.from(png ?? '', 'base64'));
  };
}
