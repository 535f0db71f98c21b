/*
 * Gathers the chat functions and constants of many modules into one object, `chatKit`, and
 * publishes it as the service `HalcyraChatKit`. The members are the modules' own exports without
 * wrappers, so a call through the kit runs the same code, on the same module state, as a direct
 * import. Each member carries its export's name, so renaming an export here also changes the name
 * that users of the kit must call. Importing the module only builds the object; hints, clock
 * format and publishing wait until `installChatKit` is called.
 */
import { noWords } from '../ai/no-words';
import { publish } from '../core/services';
import { jsonExtras, TONES } from './model/extras';
import { CODE_FIELDS, CODE_SECTIONS, fieldsFor, sectionsFor } from './model/fields';
import { historyText, stripPet } from './model/history';
import { emptyReply, skippedReply } from './model/judge';
import { dropClock, withLive } from './model/live';
import { replyContext } from './model/quote-context';
import { replySchema } from './model/schema';
import { aiTags, stripNums, stripStamps } from './model/tags';
import { copyScore, nearCopies, repeatNote } from './repeats/copies';
import { freshTexts } from './repeats/fresh';
import { OLD_ASK_MIN, oldAsk } from './repeats/old-ask';
import { similar, similarRule } from './repeats/similar';
import { faceTokens, wornFaces, wornWords } from './repeats/worn';
import { callClips, callPacker } from './speech/clips';
import { callStyle } from './speech/style';
import { callTokens } from './speech/tokens';
import { CALL_WORDS, callSentences, callTrim, callTurn } from './speech/turn';
import { callWords, keepStress, stageDirection } from './speech/words';
import { emojiUnits, stripEmojiText, tameEmoji } from './style/faces/emoji';
import { tameFaces } from './style/faces/faces';
import { tameLaughs } from './style/faces/laughs';
import { firstTextFix } from './style/first-text';
import { applyHabits, CODE_HABITS, HABIT_RATE } from './style/habits';
import { plainType } from './style/plain';
import { seededRnd } from './style/random';
import { recase } from './style/recase';
import { sharedLately, sharedNote } from './style/shared-ring';
import { stripSignature } from './style/signature';
import { unstock } from './style/stock';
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
} from './thread/bubbles/delivery';
import { messageMotion } from './thread/bubbles/motion';
import { quote } from './thread/bubbles/quote';
import { richText } from './thread/bubbles/rich';
import { badges, KINDS, kindOf, label, pop, REACTIONS, snippet } from './thread/bubbles/tapbacks';
import { typingBubble, typingSlot } from './thread/bubbles/typing';
import { installHints, placeholders, syncPlaceholders } from './thread/composer/hints';
import { replyBar } from './thread/composer/reply-bar';
import { typingWatch } from './thread/composer/typing-watch';
import { closeMenu, openHeadMenu, openMenu } from './thread/menu/menu';
import { clockText, defaultClock, learnClock, loadClockFormat } from './thread/rules/clock';
import { bondLine, dayDividers, dayLabel, movedOn, stampOf } from './thread/rules/days';
import { draftShown, dropWordless, partialText } from './thread/rules/drafts';
import { ensureIds, find, newId } from './thread/rules/ids';
import { scroller, settleAll } from './thread/scroll/scroller';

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

/**
 * Declaration merging adds the kit to the `Services` interface of the core module. It exists for
 * the compiler only and leaves nothing at run time. `typeof chatKit` takes the type from the
 * object itself, so a member added or removed above needs no second edit here. The property name
 * has to stay the same as the string given to `publish` below.
 */
declare module '../core/services' {
  interface Services {
    HalcyraChatKit: typeof chatKit;
  }
}

/**
 * Publishing is the last step on purpose of order: whoever finds the kit through the service finds
 * it after the hints and the clock format have had their calls. If one of those calls throws, the
 * kit is not published at all.
 */
export function installChatKit(): void {
  // `typeof` is used because naming an undeclared `document` directly would throw. Where there is
  // no page, as in a plain Node run, only the hints are skipped, and the clock format and the kit
  // are still set up.
  if (typeof document !== 'undefined') installHints();
  loadClockFormat();
  publish('HalcyraChatKit', chatKit);
}
