/*
 * Gathers the functions of the game and of the screens into one object for callers outside. Many
 * members are passed through as they are; the short ones written here read the session, the
 * settings or the world at the moment of the call. The game's members are spread last, so on a
 * shared name they win over those of the screens.
 */
import { services } from '../../core/services';
import { session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { screensApi } from '../../screens/phone-api';
import { whereOwner } from '../../world/places';
import { portraitSources } from '../../world/portraits/sources';
import { accountApi } from '../account/install';
import { callSettingsChanged } from '../autonomy/calls/install';
import { callBuildDm, callCheck } from '../autonomy/calls/lines';
import { proForce, proPlan } from '../autonomy/first-texts/views';
import { writingNow } from '../exchange/asking/draft';
import { portraitStamp } from '../portraits/addresses';
import { photoVersions } from '../portraits/album';
import { setZoiPhoto, zoiPhoto } from '../portraits/photos/wait';
import { playthrough, playthroughPending } from '../portraits/playthrough';
import { askedLine, knownFirstNames } from '../prompt/gather/asked';
import { voiceByCode } from '../prompt/typing-style';
import { serviceStatus } from '../provider/cloud/answering';
import {
  providerCloudSave,
  providerDelete,
  providerSave,
  providerSavePreset,
  providerSetModel,
  providerUse,
} from '../provider/phone/changes';
import { providerInfo, providerModels, providerTest } from '../provider/phone/reads';
import { answerCall, declineCall } from '../social/rings/ring';
import { callEnded } from '../social/treat/calls';
import { treatLastFact } from '../social/treat/fact';
import { treatStatus, treatTalk } from '../social/treat/texts';
import { saveByName } from '../town/save-by-name';
import { housemates, tooYoung, world } from '../town/world';
import { calendarForPhone, planCancelFromPhone } from './calendar';
import { phoneSnapshot } from './snapshot';

/**
 * Looks only at the first portrait address. Without an address, the photo module or a stored crop
 * the answer is null.
 */
function portraitCrop(id: string): unknown {
  const [address] = portraitSources(id);
  return (address && services.HalcyraPhotoFit?.read?.(address)?.crop) ?? null;
}

/** The members of `HalcyraPhone` that only the game has. */
const gameApi = {
  // For the brain
  askedLine,
  knownFirstNames,
  voiceByCode,
  saveByName,
  // An owner whose place is not known gives an empty string.
  whereAmI: async (): Promise<string> => (await whereOwner())?.name ?? '',
  playthrough,
  playthroughPending,
  // A function rather than a plain value, since a value would stay as it was when this object was
  // built.
  worldRead: () => world.landed,
  treatTalk,
  treatStatus,
  treatFact: treatLastFact,
  callCheck,
  callBuildDm,
  callEnded,

  // For the game's end of the phone link
  providerInfo,
  providerUse,
  providerModels,
  providerTest,
  providerSave,
  providerSavePreset,
  providerCloudSave,
  providerDelete,
  providerSetModel,
  ...accountApi,
  /** The only key that ever leaves the game. */
  voiceKey: () => ({ key: sharedCfg().cloud?.key ?? '' }),
  // Cuts off what follows the hash sign, so "a.png#x" becomes "a.png"; null when there is no
  // portrait.
  portraitUrl: (id: string) => portraitSources(id)[0]?.split('#')[0] ?? null,
  portraitCrop,
  zoiPhoto,
  setZoiPhoto,
  photoVersions,
  answerCall,
  declineCall,
  callSettingsChanged,
  calendarForPhone,
  planCancelFromPhone,
  serviceStatus,
  portraitStamp,
  writingNow,
  phoneSnapshot,
  // Reads the owner at each call, so it follows a swap to another Zoi.
  ownerTooYoung: () => tooYoung(session.ownerId),

  // For the developer's tools
  proForce,
  proPlan,

  // The world as last read; none of them waits
  goneNow: () => world.goneIds ?? {},
  // The ids are dropped, so two people with the same name appear twice.
  namesNow: () => Object.values(session.nameCache),
  // An id that the world has no entry for gives undefined, here and in the two below.
  marriedNow: (id: string) => world.marriedIds[id],
  spouseNow: (id: string) => world.spouseIds[id],
  jobNow: (id: string) => world.jobIds[id],
  // The id is made a string even though its type says so, which covers a caller that passes a
  // number.
  housematesNow: (id: string) => housemates(String(id)),
};

/** What the screens offer to code outside them, published as `HalcyraPhone`. It keeps no state of its own. */
export const phoneApi = { ...screensApi, ...gameApi };

/**
 * Taken from the object itself, so a member added above is typed without a second list.
 */
type GameApi = typeof gameApi;

declare module '../../screens/phone-api' {
  // Declaration merging adds the game's members to the interface that the screens declare, so
  // their module need not import this one for the types.
  interface HostApi extends GameApi {}
}
