/*
 * Gathers what happens to the phone icon from the phone coming out to its going away, and writes
 * it to the log. `visitStart` opens the record, the calls in between add to it or log a change at
 * once, and `visitEnd` sums it up in one line. With no record open, those calls do nothing. The
 * note on game windows keeps its own state and works without a visit.
 */
import { msSince } from '../../../core/basics/numbers';
import { log } from '../../../core/log';
import { session } from '../../../core/session';
import { luaBrief, luaWhy } from '../lua/phone';
import { game } from '../state';
import { onScreenLine, type WindowList } from '../window/windows';

/** The phone is looked at several times a second, so a line that may repeat waits this long. */
const LINE_GAP_MS = 5000;

export type WhyNotOpened =
  | 'phone not seen'
  | 'phone not found'
  | 'phone not settled'
  | 'too young'
  | 'in a car'
  | 'Nimbla counted as open';

/** From the phone coming out to its going away: what the log needs to say why the icon did not open. */
interface Visit {
  at: number;
  counts: Record<'taps' | 'presses' | 'opens', number>;
  /**
   * Repeats are kept: "too young" twice and "in a car" once are logged as 3 refused, with 2 and 1
   * under `why`.
   */
  refusals: WhyNotOpened[];
  foundBy: Set<'lua' | 'measure'>;
  /**
   * Stays true once the home screen has been seen, even if the phone is found elsewhere later.
   */
  homeSeen: boolean;
  /** The last reason logged for not using the Lua half's numbers, without its digits. */
  luaWhy: string | null;
  cover: { above: string; at: number } | null;
}

let visit: Visit | null = null;
const onScreen = { line: null as string | null, at: 0 };

export function visitStart({ screen, dpi_scale }: WindowList): void {
  visit = {
    at: Date.now(),
    counts: { taps: 0, presses: 0, opens: 0 },
    refusals: [],
    foundBy: new Set(),
    homeSeen: false,
    luaWhy: null,
    cover: null,
  };
  log.info('icon', 'phone out', {
    window: screen?.join('x'),
    ui_scale: dpi_scale,
    view: `${window.innerWidth}x${window.innerHeight}`,
    view_scale: Number(game.scale.toFixed(3)),
    owner: session.ownerId,
    lua: luaBrief(),
  });
}

export function visitEnd(): void {
  if (!visit) return;
  const { at, counts, refusals, foundBy, homeSeen } = visit;
  // Cleared here, so a second call logs nothing.
  visit = null;
  const why: Partial<Record<WhyNotOpened, number>> = {};
  for (const reason of refusals) why[reason] = (why[reason] ?? 0) + 1;
  log.info('icon', 'phone away', {
    secs: Math.round((Date.now() - at) / 100) / 10,
    lua_taps: counts.taps,
    presses_on_icon: counts.presses,
    opens: counts.opens,
    refused: refusals.length,
    ...(refusals.length > 0 && { why }),
    found_by: [...foundBy].join('+') || 'nothing',
    home_seen: homeSeen,
  });
}

export function visitNote(kind: keyof Visit['counts']): void {
  if (visit) visit.counts[kind]++;
}

export function visitRefused(reason: WhyNotOpened): void {
  visit?.refusals.push(reason);
}

export function visitFound(way: 'lua' | 'measure'): void {
  if (!visit) return;
  visit.foundBy.add(way);
  visit.homeSeen ||= game.home;
}

export function visitLua(): void {
  const why = luaWhy();
  // A stale report names its age, and would be logged every second.
  const kind = why.replace(/\d+/g, '#');
  // `luaWhy` starts as null, which no text equals, so the first call of a visit logs its state
  // even when the numbers are in use.
  if (!visit || kind === visit.luaWhy) return;
  visit.luaWhy = kind;
  const line = why ? `the Lua half's numbers are not used: ${why}` : "the Lua half's numbers are used";
  log.info('icon', line, { lua: luaBrief(), window_w: game.sw });
}

export function visitCovered(above: string, taps: number): void {
  if (!visit) return;
  const { cover } = visit;
  // The same cover is logged once, however long it stays. A different one within the gap is not
  // remembered either, so it is still logged if a later call finds it there.
  if (cover && (cover.above === above || msSince(cover.at) < LINE_GAP_MS)) return;
  visit.cover = { above, at: Date.now() };
  if (cover) log.info('icon', 'what covers the phone changed', { above, taps });
  else log.info('icon', 'the phone counts as covered', { above });
}

export function onScreenNote(list: WindowList): void {
  const line = onScreenLine(list);
  // A change that comes too early leaves `onScreen` as it was, so the next call compares again and
  // the change is only put off.
  if (line === onScreen.line || msSince(onScreen.at) < LINE_GAP_MS) return;
  onScreen.line = line;
  onScreen.at = Date.now();
  log.info('phone', 'game windows on screen while Nimbla is open', { windows: line || 'none' });
}
