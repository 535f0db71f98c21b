import { publish } from '../core/services';
import { callTokens } from './call-tokens';
import { clockText, defaultClock, learnClock, loadClockFormat } from './clock';
import { copyScore, nearCopies, repeatNote } from './copies';
import { bondLine, dayDividers, dayLabel, movedOn, stampOf } from './days';
import {
  AI_FAILED,
  aiChip,
  aiShown,
  aiStage,
  dayDivider,
  rcText,
  receiptSrc,
  undelivered,
  waitIcon,
  waitLine,
} from './delivery';
import { draftShown, dropWordless, noWords, partialText } from './drafts';
import { emojiUnits, stripEmojiText, tameEmoji } from './emoji';
import { jsonExtras, TONES } from './extras';
import { tameFaces } from './faces';
import { CODE_FIELDS, CODE_SECTIONS, fieldsFor, sectionsFor } from './fields';
import { firstTextFix } from './first-text';
import { freshTexts } from './fresh';
import { applyHabits, CODE_HABITS, HABIT_RATE } from './habits';
import { installHints, placeholders, syncPlaceholders } from './hints';
import { historyText, stripPet } from './history';
import { ensureIds, find, newId } from './ids';
import { emptyReply, skippedReply } from './judge';
import { tameLaughs } from './laughs';
import { dropClock, withLive } from './live';
import { closeMenu, openHeadMenu, openMenu } from './menu';
import { messageMotion } from './motion';
import { OLD_ASK_MIN, oldAsk } from './old-ask';
import { plainType } from './plain';
import { quote } from './quote';
import { replyContext } from './quote-context';
import { seededRnd } from './random';
import { recase } from './recase';
import { replyBar } from './reply-bar';
import { richText } from './rich';
import { replySchema } from './schema';
import { scroller, settleAll } from './scroller';
import { sharedLately, sharedNote } from './shared-ring';
import { stripSignature } from './signature';
import { similar, similarRule } from './similar';
import { callClips, callPacker } from './speech-clips';
import { callStyle } from './speech-style';
import { CALL_WORDS, callSentences, callTrim, callTurn } from './speech-turn';
import { callWords, keepStress, stageDirection } from './speech-words';
import { unstock } from './stock';
import { aiTags, stripNums, stripStamps } from './tags';
import { badges, KINDS, kindOf, label, pop, REACTIONS, snippet } from './tapbacks';
import { typingBubble, typingSlot } from './typing';
import { typingWatch } from './typing-watch';
import { faceTokens, wornFaces, wornWords } from './worn';

/** The kit as chats outside this code use it: the brain's Talk above all. */
export const chatKit = {
  // Tapback words, ids, snippets
  REACTIONS,
  KINDS,
  label,
  kindOf,
  snippet,
  newId,
  ensureIds,
  find,

  // Tapback badges, reply quotes
  badges,
  pop,
  quote,

  // Menus and the reply bar
  openMenu,
  openHeadMenu,
  closeMenu,
  replyBar,

  // Phone-like scrolling
  scroller,
  settleAll,

  // Game days, stamps, receipts, delivery marks
  dayLabel,
  dayDividers,
  dayDivider,
  stampOf,
  movedOn,
  undelivered,
  aiStage,
  aiShown,
  aiChip,
  AI_FAILED,
  receiptSrc,
  rcText,
  waitLine,
  waitIcon,
  bondLine,

  // Message motion, typing, wordless texts, field hints
  messageMotion,
  typingBubble,
  typingSlot,
  draftShown,
  partialText,
  noWords,
  dropWordless,
  placeholders,
  syncPlaceholders,

  // Reply context and reply tags
  replyContext,
  aiTags,
  stripNums,
  stripStamps,

  // Emoji, text faces, laughs
  tameEmoji,
  stripEmojiText,
  emojiUnits,
  tameFaces,
  tameLaughs,

  // Texting habits by code
  applyHabits,
  seededRnd,
  recase,
  CODE_HABITS,
  HABIT_RATE,

  // Stock and shared phrases, plain typing, signatures
  unstock,
  sharedNote,
  sharedLately,
  plainType,
  stripSignature,

  // JSON extras, live placement, empty replies
  jsonExtras,
  TONES,
  withLive,
  emptyReply,
  skippedReply,
  dropClock,

  // Rich text and history text
  richText,
  historyText,
  stripPet,

  // Code-decided fields and sections, reply schema, first texts
  fieldsFor,
  sectionsFor,
  firstTextFix,
  replySchema,
  CODE_FIELDS,
  CODE_SECTIONS,

  // Clock format, typing watch
  learnClock,
  defaultClock,
  clockText,
  typingWatch,

  // Near-copies, old questions
  similar,
  similarRule,
  nearCopies,
  wornWords,
  wornFaces,
  faceTokens,
  repeatNote,
  copyScore,
  freshTexts,
  oldAsk,
  OLD_ASK_MIN,

  // Call speech
  keepStress,
  callWords,
  callStyle,
  callTurn,
  stageDirection,
  callTrim,
  callClips,
  callPacker,
  callSentences,
  callTokens,
  CALL_WORDS,
};

declare module '../core/services' {
  interface Services {
    HalcyraChatKit: typeof chatKit;
  }
}

export function installChatKit(): void {
  if (typeof document !== 'undefined') installHints();
  loadClockFormat();
  publish('HalcyraChatKit', chatKit);
}
