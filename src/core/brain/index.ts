import type { ChatBrain } from './chat';
import type { KnowsTestBrain } from './developer';
import type { MemoryBrain } from './memory';
import type { BootBrain } from './mod/boot';
import type { BridgeBrain } from './mod/bridge';
import type { BackupBrain, ModFolderBrain } from './mod/folders';
import type { LiveFeedBrain } from './mod/live-feed';
import type { PhotoFitBrain, PhotoPickBrain } from './mod/photos';
import type { ActionsBrain, CalendarBrain, PlansBrain, RumoursBrain, SeenHearBrain } from './modules';
import type { PromptsBrain } from './prompts';
import type { BlockHoldBrain, GoodWordBrain, NewsActBrain, NewsBrain, TextReadBrain } from './social';
import type { EventModules } from './town/events';
import type { NewsModules } from './town/news';
import type { TreatBrain } from './treat';
import type { LooksBrain, VoiceBrain } from './voice';

/**
 * The mod's brain modules, which run beside the screens and are not part of this code. These types say
 * only what the screens rely on. Any module, and any optional member, may be missing.
 */
export interface Brain extends NewsModules, EventModules {
  HalcyraBoot: BootBrain;
  HalcyraChat: ChatBrain;
  HalcyraMemory: MemoryBrain;
  HalcyraVoice: VoiceBrain;
  HalcyraLooks: LooksBrain;
  HalcyraPrompts: PromptsBrain;
  HalcyraTextRead: TextReadBrain;
  HalcyraNews: NewsBrain;
  HalcyraNewsAct: NewsActBrain;
  HalcyraGoodWord: GoodWordBrain;
  HalcyraBlockHold: BlockHoldBrain;
  HalcyraTreat: TreatBrain;
  HalcyraActions: ActionsBrain;
  HalcyraCalendar: CalendarBrain;
  HalcyraPlans: PlansBrain;
  /** Reads whether a text asks about somebody. */
  HalcyraAskRead: { read(text: string, firstNames: string[]): unknown };
  HalcyraKnowsTest: KnowsTestBrain;
  HalcyraPhotoFit: PhotoFitBrain;
  HalcyraPhotoPick: PhotoPickBrain;
  HalcyraBridge: BridgeBrain;
  HalcyraSeenHear: SeenHearBrain;
  HalcyraRumours: RumoursBrain;
  HalcyraLiveFeed: LiveFeedBrain;
  HalcyraModFolder: ModFolderBrain;
  HalcyraBackup: BackupBrain;
}
