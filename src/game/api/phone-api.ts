import * as account from '../../account/absent';
import { limit } from '../../ai/failures/limits';
import { nav } from '../../chrome/nav';
import { aiReady, needProfile } from '../../chrome/nav/set-up';
import { notify } from '../../chrome/notices/banner';
import { render, route, type ScreenName } from '../../chrome/screens';
import { devOn } from '../../core/build';
import { services } from '../../core/services';
import { session } from '../../core/session';
import { sharedCfg } from '../../core/settings';
import { view } from '../../core/view';
import { setWriting } from '../../screens/messages/thread/composer';
import { openProfile } from '../../screens/open-profile';
import * as people from '../../screens/people/absent';
import * as settings from '../../screens/settings/absent';
import { whereOwner } from '../../world/places';
import { setPortrait } from '../../world/portraits/avatar';
import { portraitSources, portraitStamp } from '../../world/portraits/sources';
import { writingNow } from '../exchange/draft';
import { openFrom } from '../gamephone/ways-in/open-from';
import { playthrough, playthroughPending } from '../portraits/sync';
import { askedLine, knownFirstNames } from '../prompt/gather/asked';
import { voiceByCode } from '../prompt/typing-style';
import { cloudState } from '../service/status';
import * as social from '../social/absent';
import { saveByName } from '../town/save-by-name';
import { housemates, tooYoung, world } from '../town/world';
import { calendarForPhone, planCancelFromPhone } from './calendar';
import { phoneSnapshot } from './snapshot';

function portraitCrop(id: string): unknown {
  const [address] = portraitSources(id);
  return (address && services.HalcyraPhotoFit?.read?.(address)?.crop) ?? null;
}

/** What the screens offer to code outside them, published as `HalcyraPhone`. It keeps no state of its own. */
export const phoneApi = {
  // For the brain
  askedLine,
  knownFirstNames,
  voiceByCode,
  treatFact: social.treatFact,
  aiReady,
  saveByName,
  setPortrait: (image: HTMLImageElement, id: string) => setPortrait(image, id, portraitSources(id)),
  open: nav,
  openProfile: () => void (session.ownerId && openProfile(session.ownerId)),
  openYou: () => openProfile('player'),
  needProfile,
  whereAmI: async (): Promise<string> => (await whereOwner())?.name ?? '',
  isVisible: (name: ScreenName): boolean => view.panelOpen && route.screen === name,
  refreshHub: () => void (route.screen === 'hub' && render()),
  notify,
  openFrom,
  viewing: () => ({ screen: route.screen, open: route.openId }),
  owner: () => session.ownerId,
  dev: devOn,
  ownerName: () => session.ownerName,
  playthrough,
  playthroughPending,
  worldRead: () => world.landed,

  // For the game's end of the phone link
  providerInfo: settings.providerInfo,
  providerUse: settings.providerUse,
  providerModels: settings.providerModels,
  providerTest: settings.providerTest,
  providerSave: settings.providerSave,
  providerSavePreset: settings.providerSavePreset,
  providerCloudSave: settings.providerCloudSave,
  providerUnlink: account.providerUnlink,
  /** The only key that ever leaves the game. */
  voiceKey: () => ({ key: sharedCfg().cloud?.key ?? '' }),
  privacy: account.privacyRun,
  usage: account.usageApi,
  strikes: account.strikesApi,
  providerDelete: settings.providerDelete,
  providerSetModel: settings.providerSetModel,
  redraw: render,
  portraitUrl: (id: string) => portraitSources(id)[0]?.split('#')[0] ?? null,
  portraitCrop,
  calendarForPhone,
  planCancelFromPhone,
  zoiPhoto: people.zoiPhoto,
  setZoiPhoto: people.setZoiPhoto,
  photoVersions: people.photoVersions,
  serviceStatus: () => ({
    cloud: cloudState(),
    limit: limit()?.secs ?? 0,
    strikesOff: account.strikesOff(),
    keyBanner: account.keyBannerView(),
  }),
  callCheck: social.callCheck,
  callBuildDm: social.callBuildDm,
  callEnded: social.callEnded,
  treatTalk: social.treatTalk,
  treatStatus: social.treatStatus,
  callSettingsChanged: social.callSettingsChanged,
  answerCall: social.answerCall,
  declineCall: social.declineCall,
  portraitStamp,
  writingNow,
  setWriting,
  phoneSnapshot,
  ownerTooYoung: () => tooYoung(session.ownerId),

  // The world as last read; none of them waits
  goneNow: () => world.goneIds ?? {},
  namesNow: () => Object.values(session.nameCache),
  marriedNow: (id: string) => world.marriedIds[id],
  spouseNow: (id: string) => world.spouseIds[id],
  jobNow: (id: string) => world.jobIds[id],
  housematesNow: (id: string) => housemates(String(id)),

  // For the developer screens
  proForce: social.proForce,
  proPlan: social.proPlan,
};

declare module '../../core/services' {
  interface Services {
    HalcyraPhone: typeof phoneApi;
  }
}
