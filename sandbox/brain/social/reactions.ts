/*
 * Turns promotions and deaths in the game into texts from somebody close to the played Zoi. A game
 * event is checked and queued with a speaker and a reason; a timer then goes through the queue and
 * hands each plan to the direct-message output once that is ready. The hooks and the output are
 * handed in through the hub, and until the hooks arrive no close contacts are known, so nothing is
 * queued. Loading a save starts a new queue.
 */
import type {
  Reaction,
  ReactionHooks,
  ReactionOutput,
  ReactionsBrain,
  TiesBrain,
} from '../../../src/core/brain/town/news';
import type { GameEvent } from '../../../src/core/host-env';
import { PROMOTED } from '../../game/promotion';
import { gamePage } from '../../host/game-page';
import { fullName } from '../../world/person';
import { now, tieBetween, type Zoi } from '../../world/world';
import { changeNews } from '../news/record';
import { town, zoiOf } from '../surroundings';
import { voice } from '../voice';

const LOOK_MS = 2000;
/** Game minutes after which news is too old to react to. */
const STALE_AFTER = 1440;
/** Game minutes before somebody who slept or was busy is asked again. */
const AGAIN_AFTER = 30;

interface Waiting {
  plan: Reaction;
  happened: number;
  due: number;
}

const given: { hooks?: ReactionHooks; dm?: ReactionOutput } = {};
let waiting: Waiting[] = [];

const friendship = (from: number, to: number): number => tieBetween(town(), from, to).values.Friendship;

/** The played Zoi's close contacts, dearest first. */
const dearOnes = (me: number): string[] =>
  (given.hooks?.pollIds() ?? [])
    .filter((id) => !zoiOf(id)?.dead)
    .sort((a, b) => friendship(me, Number(b)) - friendship(me, Number(a)));

/**
 * Asks with an empty plan, just to learn whether this speaker could write now.
 */
const canText = (me: number, speaker: string): boolean =>
  given.dm?.ready({ me: String(me), speaker, types: [], why: '' }) === 'go';

/** Whoever is dearest and free to write, or else the dearest, who will wait. */
const firstToWrite = (me: number): string | undefined =>
  dearOnes(me).find((id) => canText(me, id)) ?? dearOnes(me)[0];

function queue(me: number, speaker: string | undefined, type: string, why: string): void {
  if (!speaker) return;
  const { minute } = town();
  waiting.push({ plan: { me: String(me), speaker, types: [type], why }, happened: minute, due: minute });
}

function promoted(zoi: Zoi, me: Zoi): void {
  const [id, rank] = [String(zoi.id), zoi.job?.rank.toLowerCase()];
  // The news starts out known to the promoted Zoi alone.
  changeNews((items) => {
    items[`n${Object.keys(items).length}`] = {
      what: `${zoi.first} was promoted to ${rank}.`,
      day: now(town()).day,
      people: [id],
      unlinked: [],
      knownTo: { [id]: { how: 'saw it', believes: 'yes' } },
    };
  });
  // The player's own promotion is written about by a close contact. Somebody else's is told by
  // that Zoi, and only if they are among the close contacts.
  if (zoi.id === me.id)
    queue(me.id, firstToWrite(me.id), 'promotion', `${me.first} was promoted to ${rank}.`);
  else if (dearOnes(me.id).includes(id)) queue(me.id, id, 'promotion', `You were promoted to ${rank}.`);
}

function died(zoi: Zoi, me: Zoi): void {
  // A death brings a text only if the played Zoi had a friendship above zero with the one who
  // died.
  if (zoi.id === me.id || friendship(me.id, zoi.id) <= 0) return;
  queue(me.id, firstToWrite(me.id), 'death', `${fullName(zoi)} has died, and ${me.first} knew them.`);
}

const MILESTONES: Record<string, typeof died> = { [PROMOTED]: promoted, 'zoi.died': died };

function hear({ event, params }: GameEvent): void {
  const [zoi, me] = [zoiOf((params as { entity_id: number }).entity_id), zoiOf(town().played ?? 0)];
  if (zoi && me && !gamePage().game.hushed) MILESTONES[event]?.(zoi, me);
}

async function trySending(one: Waiting): Promise<void> {
  // 'drop:stale' is neither 'wait' nor 'go', so old news falls through to the removal below and is
  // not sent. News from minute 1000 goes stale after minute 2440.
  const word = town().minute - one.happened > STALE_AFTER ? 'drop:stale' : given.dm?.ready(one.plan);
  if (word === 'wait' || town().minute < one.due) return;
  // A save may load while the text is being sent, which puts a new array in `waiting`. Holding on
  // to the old one keeps a retry out of the newly loaded game.
  const inThisSave = waiting;
  // Taken out before the await; otherwise the next look, two seconds later, could send it again.
  waiting.splice(waiting.indexOf(one), 1);
  // If nothing was shown and it was not dropped, it goes back in, due 30 game minutes later.
  // `happened` stays the same, so retries do not keep old news fresh.
  const ended = word === 'go' ? await given.dm?.send(one.plan) : undefined;
  if (ended && ended.shown === 0 && ended.status !== 'dropped')
    inThisSave.push({ ...one, due: town().minute + AGAIN_AFTER });
}

/** Somebody close texts about a promotion or a death. */
export function startReactions(): ReactionsBrain {
  const { signals } = gamePage().game;
  signals.event.on(hear);
  signals.stateLoaded.on(() => {
    waiting = [];
  });
  // Goes over a copy, because trySending removes entries while the loop is still running.
  setInterval(() => [...waiting].map(trySending), LOOK_MS);
  return {
    hub: {
      use: (hooks) => Object.assign(given, { hooks }),
      output: (_name, dm) => Object.assign(given, { dm }),
      describe: () => `${waiting.length} waiting`,
    },
  };
}

/** The brain reads the town directly, so no tie is ever unread. */
export const ties: TiesBrain = {
  tie(a, b) {
    // Each plain number is wrapped as { value }, the shape in which closeness is given its stats
    // here.
    const values = Object.entries(tieBetween(town(), Number(a), Number(b)).values);
    return voice.closeness(Object.fromEntries(values.map(([kind, value]) => [kind, { value }])));
  },
  warm: () => false,
};
