/*
 * Brings autonomy to life in one call: it joins the texting-first functions to their port, runs
 * the set-ups, registers the timers and hooks into save loading. The news and plans timers look
 * their module up at each tick, so one that is absent is simply passed over. What belongs to a
 * single save is dropped or rebuilt by the saveLoaded listeners.
 */
import { tour } from '../../chrome/tour';
import { guarded } from '../../core/async';
import { call } from '../../core/command';
import { IN_GAME, saveRead } from '../../core/host-env';
import { saveLoaded } from '../../core/lifecycle';
import { services } from '../../core/services';
import { clock, session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { onTimer } from '../../core/timers';
import { firstTexts } from '../prompt/ports';
import { installCalls } from './calls/install';
import { readyEventRows } from './events/form';
import { resetWitness } from './events/witness';
import { forgetTextingFirst, ledger } from './first-texts/ledger';
import { proPicked, proUncount } from './first-texts/outcomes';
import { proTick } from './first-texts/roll';
import { listenForHeardMoves } from './heard';
import { logOf, once, played } from './hooks';
import { newsActSetup, newsCatchSetup, tickNewsModules } from './news/modules';
import { newsRecordSetup } from './news/record';
import { plansSetup } from './plans/setup';
import { reactWire } from './reactions';
import { suggestLive } from './suggest';

/** Keeps the game's own rules in step with the switches Lasting changes and Danger. */
const switchesSetup = once(() =>
  services.HalcyraSwitches?.create?.({ cfg: sharedCfg, call, played, log: logOf('switches') }),
);

/** The brain's modules are started in this order. One that fails is logged, and the next starts all the same. */
const SET_UPS: Record<string, () => unknown> = {
  'the news record': newsRecordSetup,
  'the reactions': reactWire,
  'the heard moves': listenForHeardMoves,
  'the suggestions': suggestLive,
  'the plans': plansSetup,
  'the switches': switchesSetup,
  'the news actions': newsActSetup,
  'the news catch-up': newsCatchSetup,
};

/**
 * Evaluated at each load, so a save that has not been read skips the rows for that load alone.
 */
const canReadyRows = () => IN_GAME && saveRead() && services.HalcyraPlans;

export function installAutonomy(): void {
  installCalls();
  // `proStyle` is a function so that a later change of `ledger.style` is seen; passing the value
  // would freeze the style of this moment.
  firstTexts.join({ proPicked, proUncount, proStyle: () => ledger.style });
  onTimer('Ruza text first', proTick);

  // Entries run in the order they are written. The news actions must come before the news
  // catch-up, which hands `made.newsAct` to the truth module as a plain value.
  for (const [name, setUp] of Object.entries(SET_UPS)) guarded('brain', `the set-up of ${name}`, setUp);
  tickNewsModules();
  // The hour is compared with null because midnight is hour 0, which a plain truth test would take
  // for an unknown time.
  onTimer(
    'plans',
    () => services.HalcyraPlans?.tick?.(),
    () => session.ownerId && clock.hour !== null && !tour.showing(),
  );

  // A load event without the `real` flag leaves the texting-first state standing.
  saveLoaded.on('forget texting first', ({ real }) => real && forgetTextingFirst());
  saveLoaded.on('reset the witnesses', resetWitness);
  // Ids repeat across saves.
  saveLoaded.on('clear the ties', () => services.HalcyraTies?.clear?.());
  saveLoaded.on('ready the event rows', () => canReadyRows() && readyEventRows('event rows after a load'));
  saveLoaded.on('drop old moods', () => services.HalcyraActions?.dropOldMoods?.());
}
