/*
 * Draws and handles the row of buttons on a profile card: message, save or remove the number,
 * memory, call and block. One table, keyed by element id, says for each button when it shows, how
 * it looks and what a tap does. The listeners are attached by wireActions and ask for the open
 * card at each tap, while drawActions only updates the existing elements. Actions that wait for an
 * answer take a sameCard() check first, so that a late answer does not redraw another person's
 * card.
 */
import { iconFile } from '../../../chatkit/thread/icon';
import { askConfirm } from '../../../chrome/dialogs/confirm';
import { back, nav } from '../../../chrome/nav';
import { aiReady, profileReady } from '../../../chrome/nav/set-up';
import { route } from '../../../chrome/screens';
import { blockedByMe } from '../../../conversations/blocks';
import { $, setHidden, setText } from '../../../core/basics/dom';
import { isZoi } from '../../../core/basics/text';
import { devOn } from '../../../core/build';
import { copyText } from '../../../core/command';
import { door } from '../../../core/door';
import { firstNameIn, ownerFirst, session } from '../../../core/session';
import { askBlock, canBlock } from '../../ask-block';
import { openThread } from '../../messages/open-thread';
import { openMemory, reloadCard, TALK } from '../../open-profile';
import { calling } from '../../ports';
import { dropPeopleRead } from '../people-read';
import { nameOnCard } from '../rows/links';
import { profileNote } from '../rows/values';
import { type Card, openCard, sameCard } from './open-card';

/** The companion app's store address, once it has one. */
const APP_LINK: string = '';
const NO_CALLS = 'Voice calls are only available on Android.';

interface Action {
  /**
   * Asked at each draw, so it may depend on settings and contacts that change while the app runs.
   */
  shown(card: Card): boolean;
  /** Where they depend on the card. */
  look?(card: Card): { words: string; icon?: string };
  /**
   * Gets the card that is open at the tap, which may be newer than the one last drawn.
   */
  tap(card: Card): void;
}

const hasPhone = ({ id, kind }: Card): boolean => kind === 'zoi' && isZoi(id) && !door.people.tooYoung(id);

const isBlocked = (id: string): boolean => blockedByMe(door.threads.get(id), session.ownerId);

function message({ id, kind }: Card): void {
  // The last entry of the stack is taken as the screen under this card. From Sora's thread to
  // Sora's card, Back leads to the right chat; from another person's thread it would not, so the
  // chat is opened by id.
  const under = route.stack[route.stack.length - 1];
  const chatIsUnder = kind === 'own' ? under === 'halcyra' : under === 'thread' && route.openId === id;
  // Back would pass a chat that has lost its AI; going forward says what is missing.
  if (chatIsUnder && aiReady() && profileReady()) {
    // Back would otherwise stop at the cards that were walked through.
    route.profileTrail = [];
    back();
  } else if (kind === 'own') nav('halcyra');
  else openThread(id);
}

function call({ id, kind }: Card): void {
  const alert = { title: 'Voice calls', tone: 'primary' } as const;
  if (calling.available()) {
    if (kind === 'own') nav('call');
    else calling.callContact(id, nameOnCard(id));
  } else if (APP_LINK) {
    // A failed copy is swallowed, so it leaves no unhandled rejection.
    const onYes = () => void copyText({ text: APP_LINK }).catch(() => {});
    askConfirm({ ...alert, msg: `${NO_CALLS} Get the app here: ${APP_LINK}`, yes: 'Copy link', onYes });
  } else askConfirm({ ...alert, msg: NO_CALLS, yes: 'OK', single: true });
}

function blockOrUnblock({ id }: Card): void {
  // Taken before the dialog, since the player can have moved to another card by the time the block
  // is confirmed. Unblocking needs no question and redraws at once.
  const stillOpen = sameCard();
  if (isBlocked(id)) {
    door.threads.unblock?.(id);
    reloadCard();
  } else askBlock(id, () => stillOpen() && reloadCard());
}

/**
 * The note is written at once, so the player sees it during the refresh, and once more after the
 * card has been redrawn. The people read earlier are dropped first, because the contacts have just
 * changed.
 */
async function numbersChanged(note: string): Promise<void> {
  const stillOpen = sameCard();
  dropPeopleRead();
  profileNote(note);
  await door.people.refreshContacts();
  // The contacts are refreshed either way; only the drawing is skipped when another card is open.
  if (!stillOpen()) return;
  reloadCard();
  profileNote(note);
}

/**
 * Does nothing for a contact without the nimbla mark, the same contacts for which the button is
 * hidden.
 */
function saveOrRemoveNumber({ id, name, contact }: Card): void {
  const [owner, mine, them] = [session.ownerId ?? '', ownerFirst(), firstNameIn(name)];
  if (!contact) {
    door.memory.saveContact(owner, id, 'player');
    void numbersChanged(`Saved. ${mine} can text ${them} now.`);
  } else if (contact.nimbla) {
    const stillOpen = sameCard();
    askConfirm({
      title: `Remove ${them}'s number?`,
      msg: `${mine} won't be able to text ${them} until it's saved again, and won't save it again by themselves. Your chats stay.`,
      yes: 'Remove',
      onYes() {
        // The dialog can outlive its card, and then nothing is removed.
        if (!stillOpen()) return;
        door.memory.removeContact(owner, id);
        void numbersChanged('');
      },
    });
  }
}

const ACTIONS: Record<string, Action> = {
  'pf-act-msg': {
    shown: ({ kind, contact }) => kind === 'own' || contact !== null,
    look: ({ kind }) =>
      kind === 'own'
        ? { words: 'VELLADM', icon: iconFile('act-talk-v2') }
        : { words: 'Message', icon: iconFile('act-message-v2') },
    tap: message,
  },
  'pf-act-save': {
    // Shown with no contact, to save one, or with a nimbla contact, to remove it.
    shown: (card) => devOn() && hasPhone(card) && (!card.contact || card.contact.nimbla === true),
    look: ({ contact }) =>
      contact
        ? { words: 'Remove', icon: iconFile('act-remove-v2') }
        : { words: 'Save number', icon: iconFile('act-add-v2') },
    tap: saveOrRemoveNumber,
  },
  'pf-act-mem': {
    shown: () => true,
    tap: ({ id, kind }) => openMemory(kind === 'own' ? TALK : id),
  },
  'pf-act-call': {
    // The own card needs no number, while another person must be a contact and have a phone.
    shown: (card) => card.kind === 'own' || (card.contact !== null && hasPhone(card)),
    tap: call,
  },
  'pf-act-block': {
    shown: (card) => card.kind === 'zoi' && card.contact !== null && canBlock(card.id),
    look: ({ id }) => ({ words: isBlocked(id) ? 'Unblock' : 'Block' }),
    tap: blockOrUnblock,
  },
};

export function drawActions(card: Card): void {
  setHidden($('pf-actions'), card.kind === 'you');
  $('pf-actions').dataset.kind = card.kind;
  if (card.kind === 'you') return;
  for (const [id, { shown, look }] of Object.entries(ACTIONS)) {
    // An action without a look keeps the words and icon its element already has.
    const { words, icon } = look?.(card) ?? {};
    const [image, label] = [$(id).querySelector('img'), $(id).querySelector('.pf-act-label')];
    setHidden($(id), !shown(card));
    if (label && words) setText(label, words);
    // The source is set only when it differs, so a redraw does not touch an icon that is already
    // right.
    if (icon && image?.getAttribute('src') !== icon) image?.setAttribute('src', icon);
  }
}

export function wireActions(): void {
  for (const [id, { tap }] of Object.entries(ACTIONS)) $(id).addEventListener('click', () => tap(openCard()));
}
