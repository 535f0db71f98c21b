/*
 * Puts the brain together and hangs its parts on the shared globals under their Halcyra names.
 * Settings are read first, then the parts are created or started and published in one go, and last
 * come the steps that need the page or another global: the memory trimmer, the talk set-up and the
 * settings sections. It expects to run inside the game's page, which the entry point checks before
 * calling it.
 */
import type { Brain } from '../../src/core/brain';
import { gamePage } from '../host/game-page';
import { actions, doings } from './actions';
import { backupSection, startBackups } from './backups';
import { createBoot } from './boot';
import { startBridge } from './bridge';
import { calendar } from './calendar';
import { calls } from './calls/line';
import { voiceSection } from './calls/voices';
import { facts } from './character/facts';
import { looks } from './character/looks';
import { memory } from './memory';
import { trimMemories } from './memory/recall';
import { modFolder } from './mod-folder';
import { news } from './news';
import { photoFit } from './photo-fit';
import { photoPick } from './photo-pick';
import { plans } from './plans';
import { prompts } from './prompts';
import { rules } from './prompts/rules';
import { readout } from './readout';
import { relations } from './relations';
import { aiSection } from './settings/levers';
import { readSettings, settings } from './settings/record';
import { blockHold, goodWord } from './social/blocks';
import { fallingOutSection } from './social/levers';
import { lifeSection } from './social/life-levers';
import { startReactions, ties } from './social/reactions';
import { textRead } from './social/text-read';
import { treat } from './social/treat';
import { pleas, visits } from './social/visits';
import { globals } from './surroundings';
import { installTalk, talk } from './talk';
import { voice } from './voice';

/** Between the log and the screens, which look for some of these once, as they load. */
export function installBrain(): void {
  readSettings();
  // The whole object is built before anything is assigned. The create and start calls therefore
  // run in the order written, while none of these names is on globals yet, so they cannot reach
  // each other through it as they start. Where parts are spread together, as in HalcyraChat, a
  // later part wins if two share a key.
  Object.assign(globals, {
    HalcyraBoot: createBoot(),
    HalcyraBackup: startBackups(),
    HalcyraChat: {
      ...settings,
      ...readout,
      ...facts,
      ...relations,
      ...rules,
      ...doings,
      ...talk,
      ...calls,
      ...pleas,
    },
    HalcyraMemory: memory,
    HalcyraVoice: voice,
    HalcyraLooks: looks,
    HalcyraPrompts: prompts,
    HalcyraActions: actions,
    HalcyraCalendar: calendar,
    HalcyraNews: news,
    HalcyraBridge: startBridge(),
    HalcyraPlans: { ...plans, ...visits },
    HalcyraTextRead: textRead,
    HalcyraBlockHold: blockHold,
    HalcyraGoodWord: goodWord,
    HalcyraTreat: treat,
    HalcyraTies: ties,
    HalcyraReactions: startReactions(),
    HalcyraModFolder: modFolder,
    HalcyraPhotoFit: photoFit,
    HalcyraPhotoPick: photoPick,
  } satisfies Partial<Brain>);
  // HalcyraNet is not among the names set above, so the trimmer is handed over only if it is
  // already there.
  globals.HalcyraNet?.setMemoryTrimmer(trimMemories);
  installTalk();
  // gamePage() is used without a check here, which holds only because the caller has tested it.
  gamePage().addSection(aiSection());
  gamePage().addSection(voiceSection());
  gamePage().addSection(backupSection());
  gamePage().addSection(lifeSection());
  gamePage().addSection(fallingOutSection());
}
