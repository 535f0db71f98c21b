/** What the Game link screen says, from the link's status. */
import type { LinkStatus } from '../link/status';

const UNREACHABLE = 'Not reachable yet. Check that this phone is online.';
const HERE = 'Your Ruza are here and texts go to the game.';
const GETTING = 'Getting a code...';

/**
 * `pair` is the text for a phone that links by code, `token` the one for a development relay.
 * `linkWords` takes `row` and `title` out and picks one of the two texts.
 */
const CONNECTION = {
  connected: { row: 'Connected', title: 'Linked to your game', pair: HERE, token: HERE },
  waiting: {
    row: 'Waiting for the game',
    title: 'Waiting for your game',
    pair: 'Linked, but the game is not running right now. If the game asks for a code, tap Forget this link.',
    token: 'The game is not on the other end yet. Type the code below into the game.',
  },
  off: {
    row: 'Not connected',
    title: 'Not connected',
    pair: UNREACHABLE,
    token: 'Could not reach the relay. Check that this phone and your PC are online.',
  },
};

/**
 * An error with no entry here is shown just as it came, so a ready-made sentence passes through
 * `statusSentence` unchanged.
 */
const PROBLEMS = new Map([
  ['unpaired', 'The link was removed, so a new code was made.'],
  ['rate_limited', 'Too many tries. Wait a bit; it will try again.'],
  ['refused', 'The link service refused this phone.'],
]);

function pairingWords({ code, relay }: LinkStatus) {
  // A code in hand wins over a lost relay: the title does not turn to "Not connected" while `code`
  // is set.
  if (code)
    return { title: 'Link your game', text: 'Type this code into the game, under Settings > Phone app.' };
  return relay ? { title: GETTING, text: GETTING } : { title: 'Not connected', text: UNREACHABLE };
}

/** `token` is a development relay's, and null in pair mode. */
export function linkWords(status: LinkStatus, token: string | null) {
  const waitingOrOff = status.relay ? 'waiting' : 'off';
  // `game` outranks `relay`: with the relay up and no game this picks `waiting`, with neither
  // `off`.
  const { row, title, ...texts } = CONNECTION[status.game ? 'connected' : waitingOrOff];
  // Null decides the mode, not emptiness: an empty token still ends here, with "none" as its code.
  if (token !== null) return { row, title, text: texts.token, code: token || 'none' };
  if (status.pairing) return { row, ...pairingWords(status), code: status.code || 'none' };
  return { row, title, text: texts.pair, code: 'Linked' };
}

/**
 * The first cause that holds wins, so an error hides even a missing internet connection.
 */
export function statusSentence({ error, relay, game, pairing }: LinkStatus, online: boolean): string {
  if (error) return PROBLEMS.get(error) ?? error;
  if (!online) return 'No internet connection on this phone.';
  if (!relay) return 'Reaching the Nimbla link service...';
  if (game) return 'Connected to the game.';
  return pairing
    ? 'Waiting for the game to join. Type the code in the game.'
    : 'Waiting for the game. Start it and it connects by itself.';
}
