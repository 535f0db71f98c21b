/*
 * Turns the finished reads, the memory records and the settings into the first reply context.
 * `firstRecord` works out the standing of the two first, because the memory part needs its tier,
 * and then merges the parts for world, memory, standing and brief into one object. Fields that
 * later steps work out, such as the kin word and the notes, start empty here. Where a service or
 * an answer is missing, an empty text, null or a default takes its place.
 */
import { dropClock } from '../../../chatkit/model/live';
import { convKey } from '../../../conversations/pair';
import type { LiveReadout } from '../../../core/brain/reply';
import { log } from '../../../core/log';
import { isOn, type Settings } from '../../../core/records/settings-record';
import { services } from '../../../core/services';
import { clock } from '../../../core/session';
import { paragraphs } from '../../prompt-text';
import { callOffer } from '../../social/rings/ring';
import { romanceAgesOk } from '../../town/world';
import { type Brief, DEFAULT_KEEP, type Prior, type ReplyContext, type Standing } from '../reply-context';
import { newsOf } from './asked';
import { changingFacts, looksLines, otherFeelings, steadyFacts } from './facts';
import { isZoiReply, type Occasion, seedOf } from './occasion';
import type { Reads } from './reads';
import { tierOf } from './relationship';

/**
 * Returns a copy, so the readout in `reads` keeps its own `now`. The seed counts the chat's
 * messages, so another attempt at the same request asks with the same one.
 */
function quieted(live: LiveReadout, occasion: Occasion): LiveReadout {
  if (!live.now) return live;
  const now = services.HalcyraChat?.quietActivity?.(live.now, occasion.said, seedOf(occasion));
  return { ...live, now: now ?? live.now };
}

function fromTheWorld(occasion: Occasion, reads: Reads) {
  const live = quieted(reads.live, occasion);
  // The live read gives an empty object when it failed or did not apply, hence the defaults.
  const { who = '', now = '' } = live;
  if (!who && !now) log.debug('dm', 'no live state for this Zoi', { zoi: occasion.responder });
  // The facts say the time and the weather themselves, once the clock is known.
  const untimed = (text: string) => (clock.hour === null ? text : dropClock(text));
  return {
    otherPro: reads.pronouns ?? '',
    facts: steadyFacts(occasion, reads, live),
    factsNow: changingFacts(occasion, reads, live),
    live: untimed(paragraphs(who, now)),
    liveWho: who,
    liveNow: untimed(now),
    asleep: Boolean(live.asleep),
    looks: looksLines(occasion, reads),
    voice: reads.voice ?? '',
    moments: reads.moments ?? null,
    selfFacts: reads.selfFacts ?? '',
    named: reads.named ?? '',
    otherFeelings: otherFeelings(occasion, reads),
    together: Boolean(reads.place),
    gameMem: reads.gameMemories?.text ?? '',
    knows: newsOf(occasion),
  };
}

function fromMemory({ responder, sender, other }: Occasion, { tier }: Standing) {
  const memory = services.HalcyraMemory;
  // Second choice for the fields below. `??` passes over null and undefined alone, so an empty
  // text from `manner` or `backstory` stands and the card is not used.
  const myCard = memory?.profile?.(responder) ?? {};
  const theirCard = memory?.profile?.(sender) ?? {};
  const opinion = memory?.opinion?.(responder, sender);
  return {
    personality: memory?.manner?.(responder) ?? myCard.personality ?? '',
    ownFacts: memory?.backstory?.(responder) ?? myCard.facts ?? '',
    otherFacts: services.HalcyraVoice?.knownAbout?.(theirCard, tier, '\n') ?? theirCard.looks ?? '',
    nickname: memory?.nickname?.(responder, sender) ?? '',
    memory: memory?.promptBlock?.(responder, sender, other) ?? '',
    memorySteady: memory?.promptBlock?.(responder, sender, other, true) ?? '',
    memNow: memory?.nowLine?.(true) ?? '',
    opinion: opinion?.t ?? '',
    opinionWhen: (opinion && memory?.opinionWhen?.(opinion)) ?? '',
    notes: memory?.notes?.(responder, sender) ?? '',
  };
}

/**
 * The tier is already kept from romance when the ages do not allow it; `settleKin` fills `kin`
 * afterwards and may change the tier again.
 */
const standingOf = ({ responder, sender }: Occasion, { stats, tie, young, ages }: Reads): Standing => ({
  ...tie,
  tier: tierOf(stats, !romanceAgesOk(responder, sender)),
  kin: '',
  ties: {},
  young,
  content: services.HalcyraChat?.contentRules?.(ages) ?? '',
});

function briefOf(occasion: Occasion, { turn }: Reads, prior: Prior, cfg: Readonly<Settings>): Brief {
  const { conv, responder, sender, twoRuza, isReply, event, unblock } = occasion;
  const memory = services.HalcyraMemory;
  // An unblock decision counts as well, since between two Ruza an event is all that rules it out.
  // Such a request gets `canBlock` and `bond` but no `canCall`, which needs a plain reply.
  const mayDecide = twoRuza && !event;
  return {
    initiate: event,
    unblock,
    prior,
    style: services.HalcyraChat?.promptStyle?.() ?? (isOn(cfg, 'promptV2') ? 'cydonia' : 'classic'),
    keep: memory?.span?.(cfg) ?? DEFAULT_KEEP,
    from: memory?.start?.(responder, sender, convKey(responder, sender), conv.msgs.length) ?? 0,
    turn: turn ?? null,
    act: isOn(cfg, 'act'),
    canAct: mayDecide,
    canMood: mayDecide,
    canSave: mayDecide,
    canBlock: mayDecide,
    canCall: isZoiReply(occasion) && callOffer(sender, responder),
    bond: twoRuza && (isReply || Boolean(unblock)),
  };
}

/** The reply context as far as the reads and the brain's records give it; code has found nothing yet. */
export function firstRecord(
  occasion: Occasion,
  reads: Reads,
  prior: Prior,
  cfg: Readonly<Settings>,
): ReplyContext {
  const standing = standingOf(occasion, reads);
  // `plead` needs its empty list here: `pleaCandidates` leaves the field alone when the request is
  // no reply.
  return {
    name: occasion.name,
    other: occasion.other,
    ...fromTheWorld(occasion, reads),
    ...fromMemory(occasion, standing),
    ...standing,
    ...briefOf(occasion, reads, prior, cfg),
    actNote: '',
    plead: [],
    askedNote: '',
    pleadNote: '',
    treatNote: '',
  };
}
