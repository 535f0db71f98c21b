/** One tour: its start, its way from step to step, hiding for a call, and its end. */
import { motion } from '../../chrome/tween';
import { guarded } from '../../core/async';
import { setHidden } from '../../core/basics/dom';
import { clamp } from '../../core/basics/numbers';
import { SHOW_MS } from './draw/hole';
import type { Stage } from './draw/stage';
import type { Ending, TourEnv } from './env';
import { createSides } from './sides';
import { type Step, stepsFor } from './steps';

const FADE_MS = 160;
const TICK_MS = 350;
/** From the jump to the first measuring: a new screen has to slide in first. */
const SETTLE_MS = { newScreen: 380, sameScreen: 40 };
/** The game's view reports sizes late after a change, so everything is measured twice. */
const REMEASURE_MS = 90;
const MAX_QUEUED = 3;
/** After this many ticks on another screen the player has left, and the tour ends quietly. */
const MAX_STRAYS = 3;

const IDLE = {
  on: false,
  /** Hidden, because it is blocked. */
  paused: false,
  /** A step change, or the end's fade, is under way. */
  moving: false,
  /** Next presses less Back presses, made while it moves. */
  queued: 0,
  strays: 0,
};

/** Why the tour cannot show now, if it cannot. */
function blocked(env: TourEnv): 'call' | 'closed' | '' {
  if (guarded('tour', 'busy', () => env.busy?.())) return 'call';
  return env.ready?.() ? '' : 'closed';
}

function setOpacity(element: HTMLElement, opacity: number | ''): void {
  element.style.opacity = String(opacity);
}

export function createMachine(stage: Stage, env: TourEnv) {
  const { root, card } = stage;
  let list = stepsFor(env.where ?? 'game');
  const showSide = createSides(env);
  const [fade, fadeIn] = [motion(env.tween), motion(env.tween)];
  /** `turn` rises at each step change and end, and what an earlier turn left waiting does nothing. */
  const state = { ...IDLE, at: 0, turn: 0 };
  let timer: unknown;

  const current = () => list[state.at] as Step;
  const layout = () => stage.layout(current(), state.at);
  const sceneChanges = ({ screen, demo }: Step) => screen !== env.screen() || demo !== stage.demoShown();

  function inThisTurn(work: () => void): () => void {
    const { turn } = state;
    return () => turn === state.turn && work();
  }

  const after = (ms: number, work: () => void) => void (env.later ?? setTimeout)(inThisTurn(work), ms);

  function goStep(at: number, first = false): void {
    Object.assign(state, { at, turn: state.turn + 1, moving: true, strays: 0 });
    stage.forgetLayout();
    if (first) return arrive();
    // The hole closes before the scene changes under it. The dim stays, so nothing flashes.
    const closes = sceneChanges(current());
    let awaited = closes ? 2 : 1;
    const oneDone = inThisTurn(() => --awaited === 0 && arrive());
    fade.start(FADE_MS, (k) => setOpacity(card, 1 - k), oneDone);
    if (closes) stage.closeHole(oneDone);
  }

  function arrive(): void {
    const step = current();
    const settleMs = step.screen === env.screen() ? SETTLE_MS.sameScreen : SETTLE_MS.newScreen;
    if (sceneChanges(step)) stage.clearHole();
    env.go(step.screen);
    stage.showDemo(step.demo);
    env.release?.();
    showSide(step.id);
    after(settleMs, present);
  }

  function present(): void {
    stage.fill(current(), state.at, list.length);
    env.release?.();
    stage.bringIntoView(current());
    layout();
    after(REMEASURE_MS, () => {
      stage.forgetLayout();
      layout();
      fade.start(FADE_MS, (k) => setOpacity(card, k), settled);
    });
  }

  function settled(): void {
    const { queued } = state;
    Object.assign(state, { moving: false, queued: 0 });
    move(queued);
  }

  function move(by: number): void {
    if (!state.on) return;
    const goal = Math.max(0, state.at + by);
    if (state.moving) state.queued = clamp(state.queued + by, -MAX_QUEUED, MAX_QUEUED);
    else if (goal >= list.length) end('done');
    else if (goal !== state.at) goStep(goal);
  }

  function end(how: Ending): void {
    if (!state.on) return;
    if (state.paused) return finishUp(how);
    Object.assign(state, { turn: state.turn + 1, moving: true });
    fadeIn.stop();
    fade.start(
      FADE_MS,
      (k) => setOpacity(root, 1 - k),
      () => finishUp(how),
    );
  }

  /** Without an ending it is quiet: no jump, and no notice. */
  function finishUp(how?: Ending): void {
    Object.assign(state, IDLE, { turn: state.turn + 1 });
    (env.stopEvery ?? clearInterval)(timer as number);
    fade.stop();
    fadeIn.stop();
    setHidden(root, true);
    setOpacity(root, '');
    stage.showDemo();
    stage.clearHole();
    showSide();
    env.finish?.(!how);
    if (how) env.said?.(how);
  }

  function pause(paused: boolean): void {
    if (paused === state.paused) return;
    state.paused = paused;
    stage.forgetLayout();
    setHidden(root, paused);
  }

  function tick(): void {
    if (!state.on) return;
    pause(blocked(env) !== '');
    if (state.paused) return;
    // A chat that opens puts the cursor in its box.
    env.release?.();
    if (state.moving) return;
    state.strays = env.screen() === current().screen ? 0 : state.strays + 1;
    if (state.strays === 0) layout();
    else if (state.strays >= MAX_STRAYS) finishUp();
  }

  function start(from?: unknown): boolean {
    if (state.on) return true;
    if (blocked(env)) return false;
    state.on = true;
    // Where nobody is played, nobody has a bond with the player to show.
    list = stepsFor(env.where ?? 'game').filter(({ id }) => id !== 'stand' || env.hasZoi?.() !== false);
    env.markSeen?.();
    setOpacity(card, 0);
    fadeIn.start(
      SHOW_MS,
      (k) => setOpacity(root, k),
      () => setOpacity(root, ''),
    );
    setHidden(root, false);
    timer = (env.every ?? setInterval)(tick, TICK_MS);
    goStep(clamp(Math.trunc(Number(from)) || 0, 0, list.length - 1), true);
    return true;
  }

  /** The start at the first launch. A player who has chats already knows their way around. */
  function auto(): boolean {
    if (env.seen?.()) return false;
    if (!env.hasHistory?.()) return start(0);
    env.markSeen?.();
    return false;
  }

  return {
    start,
    auto,
    tick,
    next: () => move(1),
    prev: () => move(-1),
    skip: () => end('skipped'),
    blocked: () => blocked(env),
    steps: () => [...list],
    step: () => state.at,
    active: () => state.on,
    showing: () => state.on && !state.paused,
  };
}
