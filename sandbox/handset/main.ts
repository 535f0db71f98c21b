/** The handset's page: the system bars, the home screen with its notifications, and the app's frame. */
import type { SystemNotification } from '../../src/companion/native/plugins';
import { seal, unseal } from '../brain/settings/vault';
import { servedAt } from '../maker/hosts';
import { byId, fill, make } from '../page/dom';
import { glyph } from '../page/glyphs';
import { OWN_WINDOW } from './address';
import { BARS, createHandset } from './handset';
import { sayBox } from './say-box';
import { browserSpeech } from './speech/browser';
import { ownStorage } from './storage';

const KEYSTORE = 'handset:keystore:';
const CLOCK_MS = 10_000;

const HOME_NOTES = {
  front: '',
  background: 'Nimbla is in the background. Texts that arrive show here.',
  closed: 'Nimbla is closed.',
};

globalThis.handset = createHandset({
  keystore: {
    get: (slot) => unseal(localStorage.getItem(KEYSTORE + slot) ?? '').catch(() => ''),
    set: async (slot, value) => localStorage.setItem(KEYSTORE + slot, await seal(value)),
  },
  speech: browserSpeech,
  screenHeight: () => document.body.clientHeight,
  async ask(method, url, key) {
    const headers = { Authorization: `Bearer ${key}` };
    const response = await fetch(servedAt(url, location.origin), { method, headers });
    return { status: response.status, body: await response.text() };
  },
  openUrl: (url) => void window.open(servedAt(url, location.origin), '_blank', 'noopener'),
});

const { state, levers, changed } = handset;

/** Beside the town or in its own window, it is one phone with one storage: a start here closes the app there. */
const starts = new BroadcastChannel('handset:starts');
starts.onmessage = levers.close;

function drawApp(): void {
  const running = document.getElementById('app');
  if (state.app === 'closed') {
    // The app's last native calls come while its frame is being removed, and each of them draws again.
    running?.removeAttribute('id');
    running?.remove();
  } else if (running) running.inert = state.app !== 'front';
  else {
    starts.postMessage('started');
    const fields = { id: 'app', name: 'companion', title: 'Nimbla', src: '/src/phone.html' };
    byId('home').after(make('iframe', { ...fields, allow: 'clipboard-write; microphone' }));
  }
}

const notification = ({ key, title, text }: SystemNotification): HTMLElement =>
  make(
    'button',
    { className: 'notification', onclick: () => levers.tapNotification(key) },
    make('b', {}, title),
    make('span', {}, text),
  );

function draw(): void {
  const { app, notifications, barStyle, backdrop } = state;
  const unread = notifications[0]?.unread ?? 0;
  document.body.className = `${app} ${barStyle.toLowerCase()}`;
  document.body.style.backgroundImage = backdrop.length ? `linear-gradient(${backdrop.join()})` : '';
  drawApp();
  fill(byId('notifications'), notifications, () => notifications.map(notification));
  Object.assign(byId('launcher-badge'), { hidden: unread === 0, textContent: String(unread) });
  byId('home-note').textContent = HOME_NOTES[app];
}

function drawTime(): void {
  byId('status-time').textContent = new Date().toTimeString().slice(0, 5);
}

for (const [bar, height] of Object.entries(BARS)) document.body.style.setProperty(`--${bar}`, `${height}px`);
byId('status-signs').append(glyph('signal'), glyph('battery'));
byId('go-back').append(glyph('back'));
byId('close-app').append(glyph('close'));
byId('go-back').onclick = levers.back;
byId('go-home').onclick = levers.background;
byId('close-app').onclick = levers.close;
byId('launcher').onclick = levers.foreground;
if (window.name === OWN_WINDOW) {
  document.documentElement.className = 'own-window';
  document.body.append(sayBox(() => window));
}
// The sandbox was reset in another window. What the app still writes as it closes goes too.
addEventListener('storage', ({ key }) => {
  if (key !== null) return;
  levers.close();
  ownStorage(localStorage).clear();
  location.reload();
});
changed.on(draw);
setInterval(drawTime, CLOCK_MS);
drawTime();
draw();
