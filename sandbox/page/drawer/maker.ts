/*
 * Builds the drawer section that steers the service behind an account: its health, the tier,
 * membership, seats, keys and the deletion request. The levers act on the server, while the
 * controls read a local copy so that they can answer at once. Drawing the status note asks the
 * server how it stands, and the reply is merged into that copy for a later refresh to show.
 */
import { type Conditions, STRIKE_LIMIT, usualConditions } from '../../maker/books';
import { MAKER_HOSTS, makerLevers, servedAt } from '../../maker/hosts';
import { buttons, type Control, note, type Option, type Section } from './controls';

/**
 * Each pair holds the value that is sent and then the words that are shown.
 */
const HEALTH: Option[] = [
  ['ok', 'Up'],
  ['down', 'Down'],
  ['maint', 'In maintenance'],
];
const TIERS: Option[] = [
  ['beta', 'Free'],
  ['cloud', 'Cloud'],
  ['cloud-voice', 'Cloud Plus'],
  ['altavo-voice', 'Altavo'],
];

/** The service lives in the server and outlasts the page, so the drawer asks how it stands. */
export function makerSection(): Section {
  const maker = makerLevers(location.origin);
  // Starts from the usual conditions so the controls have something to show before the first
  // reply.
  const known = { conditions: usualConditions(), code: '', keyEnded: '', deletion: 'none' };

  // Returns what was known before the request it starts. A failed request is swallowed and leaves
  // the copy unchanged.
  function standing(): string {
    maker.status().then(
      (status) => Object.assign(known, status),
      () => {},
    );
    const { keyEnded, deletion, conditions } = known;
    return `Key: ${keyEnded || 'works'}. Strikes: ${conditions.strikes}. Deletion request: ${deletion}.`;
  }
  // Writes the local copy first, so the refresh that follows a change does not flip the control
  // back, and sends only the changed fields. The strike button passes through here with its sum
  // capped at STRIKE_LIMIT.
  function change(conditions: Partial<Conditions>): void {
    Object.assign(known.conditions, conditions);
    void maker.set(conditions);
  }
  const choice = (name: 'health' | 'tier', label: string, options: Option[]): Control => ({
    kind: 'choice',
    label,
    options: () => options,
    // Reads through known every time, since a status reply may bring a new conditions object.
    get: () => known.conditions[name],
    // The computed key names a single condition, so picking Cloud sends just { tier: 'cloud' }.
    set: (value) => change({ [name]: value }),
  });
  // The names are spelled out because a switch fits only the conditions that are true or false.
  const toggle = (name: 'member' | 'full' | 'overLimit' | 'paused' | 'lastDays', label: string): Control => ({
    kind: 'switch',
    label,
    get: () => known.conditions[name],
    set: (on) => change({ [name]: on }),
  });
  // Built at the click, because the code is empty until a status reply brings one.
  const signInPage = () => servedAt(`${MAKER_HOSTS.ai}/link?code=${known.code}`, location.origin);

  return {
    title: 'Nimbla AI and your account',
    controls: [
      { kind: 'note', text: standing },
      buttons(
        ['Open the sign-in page', () => window.open(signInPage())],
        ['Approve the code', () => maker.approve()],
      ),
      choice('health', 'The service is', HEALTH),
      choice('tier', 'Your tier', TIERS),
      toggle('member', 'You are a member'),
      toggle('full', 'Every seat is taken'),
      toggle('overLimit', 'Over the message limit'),
      toggle('paused', 'Membership paused'),
      toggle('lastDays', 'Linked elsewhere, days left'),
      buttons(
        ['Free the seat', () => maker.endKey('seat_freed')],
        ['Replace the key', () => maker.endKey('replaced')],
        ['Delete the key', () => maker.endKey('deleted')],
        ['End the membership', () => maker.endKey('membership_ended')],
        ['Give a strike', () => change({ strikes: Math.min(STRIKE_LIMIT, known.conditions.strikes + 1) })],
      ),
      note('The phone believes that a key has ended only when it is refused twice, three minutes apart.'),
      buttons(
        ['Carry out the deletion', () => maker.decide('deleted')],
        ['Decline it', () => maker.decide('declined', 'Please write to us first.')],
        ['Start over', () => maker.reset()],
      ),
    ],
  };
}
