/** How the account stands, in the words of the Settings row and of the account page's card. */
import type { Tone } from '../../../chrome/kit/marks';
import { placeWords } from '../../provider/words';
import { niceDate } from './dates';
import { type KeyInfo, keyReasonInfo } from './reasons';

const LW_LINE2 = 'No need to link again. Open Nimbla now and then to keep your place.';

/** A place on the waitlist. A count that the service did not give is 0. */
export interface Place {
  position: number;
  /** Those in line whose game is open; only they count for the position. */
  present: number;
  inLine: number;
}

export interface Standing {
  /** A key is set, and no place is saved. */
  on: boolean;
  tier: string;
  place: Place | null;
  /** Access is turned off after strikes. */
  off: boolean;
  dead: KeyInfo | null;
  reconnecting: boolean;
  checking: boolean;
  signingIn: boolean;
  /** The key that was linked here is gone. */
  missing: boolean;
  /** When a key that was replaced elsewhere stops working; 0 unless that is still ahead. */
  endsAt: number;
}

export interface Summary {
  value: string;
  title: string;
  text: string;
  second?: string;
  dot: Tone;
  /** The words of the button that starts a link, when it shows. */
  connect?: string;
  unlink?: boolean;
}

const CONNECT = 'Connect Patreon';
const LINK_AGAIN = 'Link Patreon again';
const DEAD_VALUES: Record<string, string> = {
  membership_paused: 'Membership not active',
  blocked: 'Key turned off',
  free_closed: 'Access turned off',
  waitlisted: 'Access turned off',
};

const lwLine = ({ position }: Place): string =>
  position === 1 ? 'You are next for a free spot.' : `${placeWords(position)}.`;

function lwNote({ position, present, inLine }: Place): string {
  if (!position || !present) return '';
  return `Only players with Nimbla open count${inLine > 0 ? ` (${inLine} waiting in total)` : ''}. `;
}

const keyOldText = (endsAt: number): string =>
  `You linked Nimbla on another device, so this key stops working on ${niceDate(new Date(endsAt))}. Nimbla keeps working until then. Link again here to keep using it on this device.`;

function withDeadKey({ reason, title, text, link }: KeyInfo, reconnecting: boolean): Summary {
  if (reconnecting) {
    const words = 'Your key stopped working. Nimbla is getting you a new one.';
    return { value: 'Reconnecting...', title: 'Reconnecting...', text: words, dot: 'caution' };
  }
  const value = DEAD_VALUES[reason] ?? (link ? 'Link needs renewing' : 'Access turned off');
  // For all the player knows, a paused membership has undone no link.
  const connect = reason === 'membership_paused' ? CONNECT : LINK_AGAIN;
  return { value, title, text, dot: 'warm', ...(link && { connect }) };
}

function withKey({ off, dead, reconnecting, checking, tier, endsAt }: Standing): Summary {
  if (off) {
    const { title, text } = keyReasonInfo('access_off');
    return { value: title, title, text, dot: 'warm', unlink: true };
  }
  if (dead) return withDeadKey(dead, reconnecting);
  const title = checking ? 'Checking...' : 'Linked';
  const text = tier ? `Tier: ${tier}` : 'Nimbla AI is on for you.';
  return {
    value: title,
    title,
    text,
    dot: 'good',
    unlink: true,
    ...(endsAt > 0 && { second: keyOldText(endsAt), connect: LINK_AGAIN }),
  };
}

function withoutKey({ place, signingIn, missing }: Standing): Summary {
  const value = place ? `Waitlisted${place.position ? ` · #${place.position}` : ''}` : 'Not linked';
  if (signingIn)
    return {
      value,
      title: 'Connecting...',
      text: 'Finish signing in with Patreon.',
      dot: 'caution',
      connect: CONNECT,
    };
  if (place)
    return {
      value,
      title: 'On the waitlist',
      text: lwLine(place),
      second: lwNote(place) + LW_LINE2,
      dot: 'caution',
    };
  const text = missing
    ? 'Your Nimbla key is missing here. Link again.'
    : 'Only needed for Nimbla AI. Using your own AI provider? You can skip this.';
  return { value, title: 'Not linked', text, dot: 'warm', connect: CONNECT };
}

export const accountView = (standing: Standing): Summary =>
  standing.on ? withKey(standing) : withoutKey(standing);
