import { port } from '../core/port';

/** Voice calls, which only the phone app has. */
export const calling = port('calls', 'phone', {
  available: (): boolean => false,
  callContact(_id: string, _name: string): void {},
  /** Fills the Voice row of the played Zoi's own card. */
  profileVoice(): void {},
  /** A call is being made, or is live. */
  live: (): boolean => false,
  /** The same, or somebody is ringing. */
  inCall: (): boolean => false,
  /** The service's key in the phone's vault was replaced or removed. */
  keyChanged(): void {},
});

export const farGame = port('the game on the PC', 'phone', {
  /** Nobody is there to answer the phone. */
  away: (): boolean => false,
});

/** What to say in place of a failure that only comes of a closed game. Nothing where the game is there. */
export const openGameTo = (purpose: string): string =>
  farGame.away() ? `Open the game on your PC to ${purpose}.` : '';

export const warmUp = port('warming the service', 'game', {
  /** Wakes the maker's service ahead of a request. */
  warm(_why: string): void {},
});

export const developerNotes = port('developer notes', 'developer', {
  /** The line over a chat that says what makes this Zoi's voice. */
  flavorNote(_chat: 'hc' | 'th', _id: string | number): void {},
});
