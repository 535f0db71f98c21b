/** What a model says when it has no reason to text: where it is, how long it has been, whom it met. */

import { LEADING_SPACE, pattern, wholeWords } from '../pattern';

const I_AM = /i'?m|i am/;
const UP_TO_THE_STOP = /[^.!?]*/;
const REST_OF_SENTENCE = pattern()`${UP_TO_THE_STOP}[.!?]*\s*`;

const GREETING = /(?:hey+|hi+|hello|yo|hiya)\s*(?:[,!.]+\s*)?/;

const NO_PLACE = /a loss|(?:my )?wits|(?:my|the) (?:limit|end)|peace|least|it|last|first|this point/;
const STATE_OF_MIND = /mood|zone|head|feelings/;
const IN_A_PLACE = [
  pattern()`(?:the|my)(?!\s+${STATE_OF_MIND}\b)`,
  /bed|class|town|line|traffic|a (?:meeting|cab|taxi|car|queue|class|store|shop|cafe|bar)/,
];
const ERRAND = [
  /ready|coffee|food|lunch|dinner|breakfast|groceries|gas|drinks|off work|home/,
  /a (?:coffee|drink|snack|haircut)|my (?:hair|nails)/,
];
const WHEREABOUTS = [
  /out|on my way|here at|still at|stuck|sitting|standing|waiting|heading|about to|got to/,
  pattern()`at(?!\s+${NO_PLACE}\b)`,
  pattern()`in\s+${IN_A_PLACE}`,
  pattern()`getting\s+${ERRAND}`,
];

const HOW_IT_GOES =
  /well|good|great|fine|ok|okay|better|alright|amazing|awesome|terrible|bad|badly|worse|nothing/;
const NO_ACTIVITY = [/it|that|this/, pattern()`(?:(?:so|really|pretty|very|super)\s+)?${HOW_IT_GOES}`];
const MEAL_OR_BREAK = [
  /lunch|dinner|breakfast|brunch|coffee|tea|drinks/,
  /a (?:drink|coffee|snack|bath|shower|beer|break|smoke)/,
];
const ACTIVITY = [
  /eating|drinking|watching|making|cooking|cleaning|working/,
  pattern()`doing(?!\s+${NO_ACTIVITY}\b)`,
  pattern()`having\s+${MEAL_OR_BREAK}`,
];

const STATUS_CLAUSE = [pattern()`${[I_AM, 'just']}\s+${WHEREABOUTS}`, pattern()`${I_AM} ${ACTIVITY}`];

/** "Hey! I'm out getting groceries. " */
export const STATUS_HEAD = pattern('i')`^${GREETING}?${STATUS_CLAUSE}\b${REST_OF_SENTENCE}`;

/** What makes a status a reason to text after all. */
export const INVITE = pattern('i')`\?|${wholeWords(/come|join|wanna|want|should|let'?s|you/)}`;

const AS = /while|since|now that|because|as/;
const BUSY_THERE =
  /out|at|on|in|here|home|still|stuck|busy|waiting|sitting|standing|working|heading|about to/;

/** ", since I'm home early" */
export const STATUS_TAIL = pattern(
  'i',
)`[,;]?${LEADING_SPACE}\b${AS}\s+${I_AM}\s+${BUSY_THERE}\b${UP_TO_THE_STOP}`;

const LONG = /forever|ages|a while|a minute|too long/;
const SO_LONG = [LONG, /so long|a hot minute/];
const IN_TOUCH = /talked|spoken|chatted|texted|heard from you|seen you/;
const SILENCE = [
  pattern()`haven'?t ${IN_TOUCH}\s+(?:in|for)\s+(?:like\s+)?${SO_LONG}`,
  pattern()`it'?s been (?:like\s+)?${[...SO_LONG, 'way too long']}`,
  /long time no (?:see|talk|text|chat)/,
  pattern()`been ${LONG} since`,
];

/** "Long time no talk! " */
export const STOCK_SILENCE = pattern('i')`\b${SILENCE}\b${REST_OF_SENTENCE}`;

const MET = [
  /[Rr]an into|[Bb]umped into|[Mm]et up with|[Hh]ung out with/,
  /[Hh]ad (?:coffee|lunch|dinner|drinks|a drink) with|[Ss]aw|[Mm]et/,
];

/** "Ran into Rowan": it captures a pronoun or else a name. */
export const MET_CLAIM = pattern('u')`\b${MET}\s+(?:(him|her|them)|(\p{Lu}\p{Ll}+))(?!\p{L})`;

const WHERE_OR_WHEN = [
  /at|in|on|by|near|outside|there|and|but/,
  /today|tonight|yesterday|earlier|again|last|this|when|while/,
];

/** What follows "her" when it means the person, and not "her cat". */
export const AFTER_A_PERSON = pattern('i')`^(?:\s*(?:[.,!?;:]|$)|\s+${WHERE_OR_WHEN}\b)`;
