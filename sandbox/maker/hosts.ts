import { CLOUD } from '../../src/ai/providers/cloud';
import { SITE_URL, STATUS_BASE } from '../../src/ai/providers/hosts';
import { type Remote, remoteLevers } from '../ai/remote';
import type { MakerLevers } from './levers';

export const MAKER_PATH = '/maker';

/** The maker's hosts, which the product knows only by their HTTPS names, and where the sandbox serves each. */
export const MAKER_HOSTS = { ai: CLOUD.url, status: STATUS_BASE, site: SITE_URL };

export type MakerHost = keyof typeof MAKER_HOSTS;

/** Where the sandbox at `origin` answers an address. Any but the maker's stays as it is. */
export function servedAt(address: string, origin: string): string {
  const found = Object.entries(MAKER_HOSTS).find(([, start]) => address.startsWith(`${start}/`));
  return found ? `${origin}${MAKER_PATH}/${found[0]}${address.slice(found[1].length)}` : address;
}

/** Stands in for the name service of a simulated host: the page's requests to the maker reach the sandbox. */
export function carryMakerHosts(): void {
  const { open } = XMLHttpRequest.prototype;
  XMLHttpRequest.prototype.open = function (this: XMLHttpRequest, method: string, address: string | URL) {
    open.call(this, method, servedAt(String(address), location.origin), true);
  };
}

/** The levers of the maker's service at `origin`, for the game's page and for tests alike. */
export const makerLevers = (origin: string): Remote<MakerLevers> => remoteLevers(origin + MAKER_PATH);
