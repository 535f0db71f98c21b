/** Probes of snooping, gossip and suggested actions. */
import { saveGame } from '../../../core/host-env';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { suggestLive } from '../../autonomy/suggest';
import { type Commands, type Id, refuse } from '../commands/table';
import { gossip, itemOf, itemsFrom, knowersWithHow, newsAct, pass, snoop } from './modules';

/**
 * Plays snooping, gossip and suggested actions step by step and shows what the modules made of
 * them. Snooping takes two commands in order: `snoopBegin` opens a look, with fixed rolls if
 * wanted, and `snoopMove` carries it on and then resets the dice. Gossip can be prepared with
 * `gossipWant`, which saves a pending wish, before `gossipTalk` has two Ruza talk and lists who
 * knows the item. `suggest` asks for one action and carries it out only on request.
 */
const NO_SNOOP = { error: 'no snoop' };

type Pair = { a: Id; b: Id; key?: string };

/** `find` and `caught` are the two rolls of a look for proof: 0 passes, 1 fails. */
function snoopBegin(look: { snooper: Id; target: Id; key?: string; find?: unknown; caught?: unknown }) {
  const { snooper, target, key = '', find, caught } = look;
  const snooping = snoop();
  if (!snooping) return NO_SNOOP;
  let rolled = 0;
  // Calls alternate, starting with `find`: with `find` 0 and `caught` 1 the module draws 0, 1, 0,
  // 1. If only one is given, the other stays random. This relies on the module drawing in that
  // order.
  const nextRoll = () => {
    const roll = rolled++ % 2 ? caught : find;
    return typeof roll === 'number' ? roll : Math.random();
  };
  // With neither roll given the module's dice are left as they are.
  if (find !== undefined || caught !== undefined) snooping.setRandom(nextRoll);
  // `begin` runs before `open` because fields are evaluated in order, so `open` is read after the
  // attempt.
  return { ok: snooping.begin(String(snooper), String(target), key), open: snooping.open() };
}

async function snoopMove({ a, b, eyes, key }: Pair & { eyes?: unknown }) {
  const snooping = snoop();
  if (!snooping) return NO_SNOOP;
  const settled = await snooping.onMove(String(a), String(b), 'test', eyes);
  // The dice are reset only once the move has settled, so rolls made while it runs still get the
  // fixed values.
  snooping.setRandom(null);
  const decision = key ? newsAct()?.state().decided[`${a}|${key}`] : undefined;
  return {
    settled,
    stats: snooping.stats(),
    decided: decision ? { status: decision.status, found: decision.found, caught: decision.caught } : null,
    caughtItems: itemsFrom('snoop:')
      .slice(0, 5)
      .map((item) => ({ key: item.key, text: item.text, knows: knowersWithHow(item) })),
  };
}

function gossipWant({ zoi, key }: { zoi: Id; key: string }) {
  const [act, item] = [newsAct(), itemOf(key)];
  if (!act || !item) return { error: act ? 'no such item' : 'no newsact' };
  const want = { a: 'pass_on', status: 'pending', day: clock.dayNum, focus: item.actor ?? '', at: {}, p: {} };
  // Replaces any decision this Zoi had on the item. `wantsToPass` is asked afterwards so that it
  // can take the new wish into account.
  act.state().decided[`${zoi}|${key}`] = want;
  saveGame();
  return { wants: act.wantsToPass(String(zoi)) };
}

async function gossipTalk({ a, b, key }: Pair) {
  if (!services.HalcyraGossip) return { error: 'no gossip' };
  const passed = await pass(services.HalcyraGossip, 'onTalk', String(a), String(b), 'test');
  // Read after the talk has ended. An entry looks like `7:told<3:yes`, or `7:saw:yes` when there
  // is no source; an unknown key gives an empty list.
  const knows = Object.entries(itemOf(key)?.knows ?? {}).map(
    ([id, { how, from, believes }]) => `${id}:${how}${from ? `<${from}` : ''}:${believes}`,
  );
  return { passed, stats: gossip()?.stats() ?? null, knows };
}

interface Suggestion {
  intent?: string;
  other?: string;
  what?: string;
  yes?: boolean;
  why?: string;
  bag?: string;
  name?: string;
  targetName?: string;
  line?: string;
  tags?: unknown;
}

async function carryOut(tags: unknown, doer: string) {
  // Filled by the two callbacks. What they report after `act` has settled comes too late for the
  // answer.
  const heard: { done?: unknown; failed?: unknown } = {};
  await pass(services.HalcyraChat, 'act', tags, doer, {
    cause: 'a test',
    done: (done: unknown) => Object.assign(heard, { done }),
    failed: (failed: unknown) => Object.assign(heard, { failed }),
  });
  return { ran: true, ...heard, outcome: pass(services.HalcyraActions, 'outcome', doer) };
}

async function suggest(text: {
  doer: Id;
  asker?: Id;
  askerName?: string;
  texts?: [];
  recent?: [];
  run?: boolean;
}) {
  const { asker = null, askerName, texts = [], recent = [], run } = text;
  const [chat, doer] = [services.HalcyraChat, String(text.doer)];
  if (!suggestLive() || !chat?.suggestion) refuse('suggestions are not loaded');
  const made = await pass<Suggestion | null>(chat, 'suggestion', {
    doer,
    asker,
    askerName,
    texts,
    recent,
    key: '',
  });
  if (!made) return { none: true };
  const { intent, other, what, yes, why, bag, name, targetName, line, tags } = made;
  const found = { intent, other: other || undefined, what, yes, why, bag, name, target: targetName, line };
  // Acting needs all three: the `run` flag, a yes, and tags. Otherwise the suggestion is only
  // shown.
  return run && yes && tags ? { ...found, ...(await carryOut(tags, doer)) } : found;
}

export const talkCommands: Commands = {
  snoop() {
    const snooping = snoop();
    const limits = (services.HalcyraSnoop as { LIMITS?: unknown } | undefined)?.LIMITS;
    return snooping ? { stats: snooping.stats(), open: snooping.open(), limits } : NO_SNOOP;
  },
  snoopBegin,
  snoopMove,
  gossipWant,
  gossipTalk,
  suggest,
};
