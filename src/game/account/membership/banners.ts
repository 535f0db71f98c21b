/*
 * Works out the account notices shown in the status bar and hands the same list to the phone as
 * data. The entries in LINES judge the current settings and key state afresh on each call, and
 * both drawBanners and keyBannerView read them. The only state kept here is the end time of the
 * seat note, which announceSeat sets.
 */
import { isCloud } from '../../../ai/providers/providers';
import { statusBar } from '../../../chrome/notices/status-bar';
import { sharedCfg } from '../../../core/settings';
import { accountHost, patLinked } from '../../../screens/account/host';
import { ACCESS_OFF_TEXT } from '../../../screens/account/rules/reasons';
import { kdView, keyInfo, keyMissing } from '../../../screens/account/state/key';
import { accessOff } from '../../../screens/account/state/strikes';
import { rejoin } from './state';

const SEAT_BANNER_MS = 8000;
/**
 * Longer than SEAT_BANNER_MS because the note must be over when the redraw comes: at 8300 ms it
 * has -300 ms left, so its entry gives null.
 */
const SEAT_REDRAW_MS = 8300;
const PRIORITY = { key: 32, strikes: 31, seat: 28, nokey: 27 };

interface Line {
  text: string;
  tone: 'info' | 'warn';
  /** How long it has left. */
  ms?: number;
}

let seatNoteUntil = 0;

const LINES: Record<'key' | 'nokey' | 'seat', () => Line | null> = {
  key() {
    // Silent during an automatic rejoin, which may still renew the key, and when the strikes line
    // already speaks.
    if (!isCloud(sharedCfg()) || !kdView() || rejoin.rlBusy || accessOff()) return null;
    const { reason, title } = keyInfo();
    return {
      text: reason === 'access_off' ? ACCESS_OFF_TEXT : `${title} · Settings > Patreon`,
      tone: 'warn',
    };
  },
  nokey() {
    if (!isCloud(sharedCfg()) || patLinked()) return null;
    const place = accountHost.place();
    // A position of 0 means none is known and is left out; 12 gives "(place 12)".
    const position = place?.position ? ` (place ${place.position})` : '';
    if (place)
      return { text: `You're in line${position}. Nimbla will link you when a spot opens.`, tone: 'info' };
    const text = keyMissing()
      ? 'Your Nimbla key is missing here. Link again. Settings > Patreon'
      : 'Nimbla AI needs a Patreon link. Settings > Patreon';
    return { text, tone: 'warn' };
  },
  seat() {
    const ms = seatNoteUntil - Date.now();
    return ms > 0 ? { text: "A seat opened. You're in: Nimbla AI is linked.", tone: 'info', ms } : null;
  },
};

const IDS = ['key', 'nokey', 'seat'] as const;

/** The phone app shows the same list. */
export const keyBannerView = () =>
  IDS.flatMap((id) => {
    const line = LINES[id]();
    return line ? [{ id, ...line, pri: PRIORITY[id] }] : [];
  });

export function drawBanners(): void {
  for (const id of IDS) {
    const line = LINES[id]();
    statusBar.set(id, line?.text ?? '', line?.tone, PRIORITY[id]);
  }
  // Strikes are not in IDS, so keyBannerView leaves them out; the phone gets them as a separate
  // flag.
  statusBar.set('strikes', accessOff() ? ACCESS_OFF_TEXT : '', 'warn', PRIORITY.strikes);
}

export function announceSeat(): void {
  seatNoteUntil = Date.now() + SEAT_BANNER_MS;
  setTimeout(drawBanners, SEAT_REDRAW_MS);
}
