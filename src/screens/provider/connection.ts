/** What a Connection form stands for: an empty address box for the saved address, or for that of its kind. */
import { host, isLocalHost, serviceFor } from '../../ai/providers/providers';
import { SERVICES, type Service } from '../../ai/providers/services';
import type { WireKind } from '../../core/records/settings-record';
import { serviceAt, tidyUrl } from './services';

export interface Typed {
  url: string;
  /** The row picked in the Provider list, and not yet saved. */
  picked: Service | null;
  /** What is known of the saved connection and shows in no box. */
  saved?: { host?: string; type?: WireKind };
}

export function kindNow({ picked, saved }: Typed): WireKind {
  const known = SERVICES.find(({ url }) => url && host(url) === saved?.host);
  return (picked ?? known)?.kind ?? saved?.type ?? 'openai';
}

/** A known address that is typed decides. A saved one gives way to a pick that has no address of its own. */
export function serviceNow(typed: Typed): Service {
  const { picked, saved } = typed;
  const url = typed.url.trim();
  const found = serviceFor({ url, host: url ? '' : saved?.host, kind: kindNow(typed) });
  return !picked || picked.url || (url && found.url) ? found : picked;
}

/** An official provider's address is not the player's to type. */
export function showsAddress(typed: Typed): boolean {
  if (typed.picked && !typed.picked.url) return true;
  if (typed.url.trim()) return serviceAt(typed.url)?.group !== 'official';
  return kindNow(typed) === 'openai' && serviceNow(typed).group !== 'official';
}

export const showsTimeout = (typed: Typed): boolean =>
  Boolean(serviceNow(typed).local) || isLocalHost(host(tidyUrl(typed.url)) || typed.saved?.host);

export const addressNow = (typed: Typed): string =>
  typed.url.trim() || typed.saved?.host ? typed.url : (serviceNow(typed).url ?? '');
