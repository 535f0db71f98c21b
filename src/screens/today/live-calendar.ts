/*
 * Keeps the last calendar answer read for the played Zoi and hands it to the card in the shape
 * that dayItems takes. refreshLiveCal asks the game, stores an answer that differs from the last
 * one and announces the change; liveCalendar builds its view from that stored answer without a new
 * read. Place names are fetched separately, so an event can at first show without its place.
 */
import type { CalendarBrain, CalendarEvent, CalendarRead } from '../../core/brain/modules';
import { callOn } from '../../core/command';
import type { Ask } from '../../core/commands';
import { log } from '../../core/log';
import { services } from '../../core/services';
import { clock, session } from '../../core/session';
import { siteMap } from '../../world/places';
import { todayCard } from './changed';
import { eventTable } from './holidays';
import type { LiveCalendar } from './items';

let latest: { owner: string; res: CalendarRead; signature: string; at: number } | null = null;
let sites: Record<string, string> = {};

/** The Zoi's household calendar around the present moment. */
export async function readCalendar(calendar: CalendarBrain, id: string, ask: Ask): Promise<CalendarRead> {
  return calendar.read(id, calendar.ticksAt(clock.dayNum ?? 0, clock.hour ?? 0, clock.minute ?? 0), ask);
}

/**
 * Holds the owner, so the same events under another Zoi still count as new. The cut flag is not
 * part of it.
 */
const signatureOf = (owner: string, res: CalendarRead): string =>
  [owner, res.state, res.state === 'ok' ? JSON.stringify(res.events) : res.why].join('|');

function logState(res: CalendarRead): void {
  const detail = res.state === 'ok' ? { events: res.events.length, cut: res.cut } : { why: res.why };
  log.info('calendar', `live calendar ${res.state}`, detail);
}

async function learnSites(events: readonly CalendarEvent[]): Promise<void> {
  if (!events.some(({ site }) => site)) return;
  const names = await siteMap();
  // Compared by identity: getting the same map object again means no second announcement.
  if (names === sites) return;
  sites = names;
  todayCard.changed();
}

export async function refreshLiveCal(background = false): Promise<void> {
  const calendar = services.HalcyraCalendar;
  const owner = session.ownerId;
  if (!calendar || !owner) return;
  const res = await readCalendar(calendar, owner, callOn(background)).catch(() => null);
  // The owner may have changed during the await, and an answer for the former one is dropped. A
  // failed read leaves the old answer in place.
  if (!res || session.ownerId !== owner) return;
  const signature = signatureOf(owner, res);
  if (signature === latest?.signature) return;
  if (res.state !== latest?.res.state) logState(res);
  latest = { owner, res, signature, at: Date.now() };
  if (res.state === 'ok') void learnSites(res.events);
  todayCard.changed();
}

/** When a read last brought something new. */
export const calendarChangedAt = (): number | undefined => latest?.at;

/** The played Zoi's calendar; null while the game has not given it. */
export function liveCalendar(): LiveCalendar | null {
  const calendar = services.HalcyraCalendar;
  // After a change of Zoi, latest belongs to the former one until the next read succeeds, so the
  // owner is compared here too.
  if (!calendar || latest?.owner !== session.ownerId || latest.res.state !== 'ok') return null;
  return {
    events: latest.res.events,
    owner: latest.owner,
    planned: services.HalcyraPlans?.gameKeys?.() ?? {},
    dayAt: (ticks) => calendar.at(ticks)?.day,
    titles: eventTable.titles,
    sites,
  };
}
