/*
 * Builds the modules that act on the news and drives them by timer. The instances live in one
 * shared object, `made`, which hooks and timers mostly read at the moment of use; that lets
 * modules refer to each other although they are created one after another. The exception is the
 * truth module, which receives the news actions as a value, so `newsActSetup` has to run before
 * `newsCatchSetup`. A module that the brain lacks stays undefined, and its callers fall back to a
 * default or do nothing.
 */
import { aiStats } from '../../../ai/queue';
import { aiReady } from '../../../chrome/nav/set-up';
import { tour } from '../../../chrome/tour';
import type { Ticking } from '../../../core/brain/town/maker';
import type { NewsActions, NewsItem } from '../../../core/brain/town/news';
import { bgCall } from '../../../core/command';
import { gate } from '../../../core/gate';
import { IN_GAME } from '../../../core/host-env';
import { isOn } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import { clock, contactById, session } from '../../../core/session';
import { sharedCfg } from '../../../core/settings';
import { onTimer } from '../../../core/timers';
import { T } from '../../prompt-text';
import { knownGone, world } from '../../town/world';
import { logOf, moodFrom, relationshipsOf, small, tie } from '../hooks';
import { deathsOf, deathTiesOf } from './grief';
import {
  between,
  canText,
  dials,
  named,
  nameOf,
  newsMatters,
  recordHooks,
  snoopHooks,
  townHooks,
} from './hooks';
import { onNewsChange } from './record';

/**
 * Exclusive: a romance of 40 is not close, 41 is.
 */
const CLOSE_ROMANCE_ABOVE = 40;

interface Instances {
  newsAct?: NewsActions;
  snoop?: Ticking;
  deeds?: Ticking;
  gossip?: { tickText?(): unknown };
  newsCatch?: Ticking;
  truth?: Ticking;
  rumourHear?: { take(tags: unknown): void };
}

/**
 * `newsModules` is this same object under a read-only type, so importers see instances that are
 * added later.
 */
const made: Instances = {};

/** The modules that act on the news. Each is made once, if the brain has it. */
export const newsModules: Readonly<Instances> = made;

/**
 * Returns a function, so a name changed in the settings is used from the next question on.
 */
const playerNameOr = (nobody: string) => (): string => sharedCfg().playerName || nobody;

const gossipTies = async (id: string) =>
  (await relationshipsOf(id)).map(({ target_id, is_family, stats }) => ({
    id: String(target_id),
    friendship: stats?.Friendship?.value ?? 0,
    close: Boolean(is_family) || (stats?.Romance?.value ?? 0) > CLOSE_ROMANCE_ABOVE,
  }));

/**
 * Does nothing when called again after success: `made.newsAct` doubles as the mark that this
 * set-up has run.
 */
export function newsActSetup(): void {
  const { HalcyraNewsAct, HalcyraNews, HalcyraSnoop, HalcyraNewsDeeds, HalcyraGossip } = services;
  if (!HalcyraNewsAct?.create || !HalcyraNews || !IN_GAME || made.newsAct) return;
  // Snooping and the news actions need each other. Snooping is made first and gets a function for
  // its partner, which answers undefined until `made.newsAct` is set below.
  made.snoop ??= HalcyraSnoop?.create?.({ ...townHooks(), ...snoopHooks, act: () => made.newsAct });
  // `deeds` merely tells whether that module exists; its instance cannot be passed, because it is
  // made further down and itself needs `act`.
  const act = HalcyraNewsAct.create({
    ...townHooks(),
    plans: services.HalcyraPlans,
    call: bgCall,
    snoop: made.snoop ?? null,
    deeds: Boolean(HalcyraNewsDeeds),
    matters: newsMatters,
    mood: moodFrom(),
  });
  made.newsAct = act;
  // The listener is added after `act` exists, and runs on each change that the record reports.
  onNewsChange('news actions', () => act.touch?.());
  const acting = { ...townHooks(), act, between, canText };
  made.deeds = HalcyraNewsDeeds?.create({ ...acting, tie, roster: named, dials });
  made.gossip = HalcyraGossip?.create?.({ ...acting, ties: gossipTies });
}

export function newsCatchSetup(): void {
  const { HalcyraNewsCatch, HalcyraNews, HalcyraNewsTruth, HalcyraPlans: plans } = services;
  // As with the news actions, the stored instance keeps a second call from making another.
  if (!HalcyraNewsCatch || !HalcyraNews || !IN_GAME || made.newsCatch) return;
  made.newsCatch = HalcyraNewsCatch.create({
    ...townHooks(),
    plans,
    T,
    between,
    tie,
    // Taken from everybody whose age is known, less the dead, and so wider than the `named` roster
    // that deeds get.
    roster: () => Object.keys(world.ageById).filter((id) => !knownGone(id)),
    playerName: playerNameOr('the player'),
    // Unwraps the reply to its `data`; no chat module, no reply and no data all become null.
    gameMem: async (id: string) => (await services.HalcyraChat?.gameMemories?.(id))?.data ?? null,
    deaths: deathsOf,
    deathTies: deathTiesOf,
    msType: (id: string) => services.HalcyraReactions?.msType?.(id) ?? '',
    find: (who: string, name: string, skip: string[]) =>
      services.HalcyraChat?.findKnown?.(who, name, skip) ?? null,
    // `small` takes one more argument than the module passes; it is fixed to false here.
    ask: (prompt: string, user: string, schema: unknown, ids: unknown, maxTokens: number) =>
      small(prompt, user, schema, ids, maxTokens, false),
    aiOn: () => isOn(sharedCfg(), 'newsScan') && aiReady(),
    lean: () => true,
    // Without news actions, or without an answer from them, the item is believed.
    believe: (zoi: string, item: NewsItem, options: unknown) =>
      made.newsAct?.believeFrom?.(zoi, item, options) ?? 'yes',
    // Waiting requests count as well, so a queue that has not started yet is already busy.
    aiBusy: () => aiStats().busy + aiStats().waiting > 0,
  });
  made.truth = HalcyraNewsTruth?.create({
    ...recordHooks(),
    act: made.newsAct,
    plans,
    playerName: playerNameOr('The player'),
  });
}

/** Reads the game's own rumours, and keeps those that touch somebody this phone knows of. */
export function rumoursSetup(): void {
  const { HalcyraRumours, HalcyraNews: news } = services;
  if (!HalcyraRumours || !news) return;
  made.rumourHear = HalcyraRumours.create({
    news,
    nameOf,
    log: logOf('news'),
    // The news is judged as hearsay, through `how: 'rumour'`; with no news actions to ask, it is
    // believed.
    believes: (zoi: string, item: NewsItem) =>
      made.newsAct?.believeNow?.(zoi, item, { how: 'rumour' }) ?? 'yes',
    // One known person is enough: a rumour about a stranger and a contact is kept.
    cares: (ids: string[]) =>
      ids.some((id) => String(id) === session.ownerId || session.nameCache[id] || contactById(id)),
  });
}

export function tickNewsModules(): void {
  // Holds the ticks back until somebody is played and the hour is known, and while the tour or the
  // gate's front is up.
  const quiet = () => session.ownerId && clock.hour !== null && !tour.showing() && !gate.frontOn();
  // Each callback reads `made` when it fires, so the timers may be registered even if an instance
  // is absent.
  onTimer('news actions', () => made.newsAct?.tick(), quiet);
  onTimer('snooping', () => made.snoop?.tick(), quiet);
  onTimer('deeds', () => made.deeds?.tick(), quiet);
  onTimer('gossip', () => made.gossip?.tickText?.(), quiet);
  onTimer('news catch-up', () => made.newsCatch?.tick(), quiet);
  onTimer('truth', () => made.truth?.tick(), quiet);
}
