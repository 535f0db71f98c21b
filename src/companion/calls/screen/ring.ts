/** Somebody is ringing. Every snapshot repeats the ring until it ends. */
import { $ } from '../../../core/basics/dom';
import { firstNameIn, type IncomingCall, ownerFirst } from '../../../core/session';
import { hideLock } from '../../../screens/lock';
import { gameUp } from '../../banners/link';
import { notifier, quietly } from '../../native';
import { playedId, replica } from '../../replica/record';
import { openCall } from '../open';
import { ask } from '../requests';
import { fillMono, paintBack, pictureOf } from './picture';

const LEAVE_MS = 280;
const LATE_MS = 5000;
const PICTURE_LOOK_MS = 250;
const VIBRATION = [400, 250, 400, 250, 400];
const NOTIFICATION = 'ring';

interface Ring {
  id: string;
  from: string;
  name: string;
}

const state = {
  shown: null as { id: string; screen: HTMLElement } | null,
  /** Answered or declined. A snapshot that left the game before it knew still carries this ring. */
  handled: '',
};

export const ringShows = (): boolean => state.shown !== null;

/** It is let go at once, so that the next ring builds its own screen while this one fades. */
function ringLeave(how: 'out-yes' | 'out-no'): void {
  const screen = state.shown?.screen;
  state.shown = null;
  screen?.classList.add('out', how);
  setTimeout(() => screen?.remove(), LEAVE_MS);
}

function notHandled(id: string): void {
  if (state.handled === id) state.handled = '';
}

function answer({ id, from, name }: Ring): void {
  state.handled = id;
  ringLeave('out-yes');
  // The End button must not lie under it.
  hideLock();
  openCall(from, name, { id, notTaken: () => notHandled(id) });
}

async function decline({ id }: Ring): Promise<void> {
  state.handled = id;
  ringLeave('out-no');
  const outcome = await ask('call.decline', { id });
  if (!outcome || outcome.ok === false) notHandled(id);
}

const partOf = <Part extends HTMLElement>(screen: ParentNode, selector: string) =>
  screen.querySelector(selector) as Part;

/** The picture of somebody who rings for the first time has yet to come from the game. */
function drawPicture(screen: HTMLElement, ring: Ring): void {
  const picture = pictureOf(ring.from);
  fillMono(partOf(screen, '.cl-mono'), ring.name, picture);
  void paintBack(partOf(screen, 'canvas'), picture);
  if (!picture && screen.isConnected) setTimeout(drawPicture, PICTURE_LOOK_MS, screen, ring);
}

function build(ring: Ring): HTMLElement {
  const screen = partOf($<HTMLTemplateElement>('ring-template').content, '.ring').cloneNode(
    true,
  ) as HTMLElement;
  const whileShown = (action: (ring: Ring) => unknown) => () =>
    state.shown?.screen === screen && action(ring);
  screen.id = 'ring';
  partOf(screen, '.cl-name').textContent = ring.name;
  partOf(screen, '.cl-state').textContent =
    `is calling ${firstNameIn(replica.session.ownerName ?? '') || ownerFirst()}`;
  partOf(screen, '.cl-red').addEventListener('click', whileShown(decline));
  partOf(screen, '.cl-green').addEventListener('click', whileShown(answer));
  $('panel').append(screen);
  drawPicture(screen, ring);
  return screen;
}

function announce({ from, name }: Ring): void {
  const text = `${firstNameIn(name)} is calling`;
  const leadsTo = { key: NOTIFICATION, app: 'dms', other: from, zoi: playedId() ?? '', msg: '' };
  void quietly(() => navigator.vibrate?.(VIBRATION));
  if (document.hidden)
    void quietly(() => notifier('notify')?.notify({ ...leadsTo, title: 'Nimbla', text, unread: 1 }));
}

/** The game says when a ring ends, unless it goes away during it. */
function endAlone(ring: Ring): void {
  if (state.shown?.id !== ring.id) return;
  // That it has gone may be noticed late.
  if (gameUp()) setTimeout(endAlone, LATE_MS, ring);
  else ringEnded();
}

function ringEnded(): void {
  state.handled = '';
  if (!state.shown) return;
  ringLeave('out-no');
  void quietly(() => notifier('clear')?.clear({ key: NOTIFICATION }));
}

export function showRing(incoming: IncomingCall | null | undefined): void {
  if (!incoming?.id) return ringEnded();
  const ring = { id: incoming.id, from: String(incoming.from), name: incoming.name || 'Someone' };
  if (ring.id === state.handled || ring.id === state.shown?.id) return;
  state.shown?.screen.remove();
  state.shown = { id: ring.id, screen: build(ring) };
  announce(ring);
  // From now on, because the PC's clock may be another than the phone's.
  setTimeout(endAlone, incoming.ms + LATE_MS, ring);
}
