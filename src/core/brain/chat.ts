import type { Block } from '../records/conversation';
import type { Settings } from '../records/settings-record';
import type { Bond, BondEdit, BondOutcome, BondStart } from './bond';
import type { ChatTools } from './developer';
import type { Later } from './later';
import type {
  ActOutcome,
  ActReport,
  ActTags,
  ActTexts,
  AgeLists,
  AgreeOptions,
  GroundingOptions,
  KinState,
  LiveReadout,
  ReplyRuleOptions,
  RomanceState,
  SuggestionAsk,
  Ties,
  Verdict,
} from './reply';
import type { Tier } from './voice';

export interface TalkSummary {
  who: string | number;
  name: string;
  /** How many it holds. */
  texts: number;
  last?: { role: string; content: string; time?: string; day?: number } | null;
}

export interface MoodReason {
  emotion?: string;
  title?: string;
  reason?: string;
  /** The name of the person behind it. */
  from?: string;
  /** Its weight, with a sign. */
  value?: number;
}

/** What the game itself remembers of a Zoi, and of one other. */
export interface GameMemories {
  text: string;
  data?: {
    /** Oldest first. */
    milestones?: { title: string; withName?: string; desc?: string }[];
    people?: { id: string | number; text: string }[];
  };
}

export interface Feelings {
  mood?: string;
  reasons?: MoodReason[];
  doing?: { name?: string; hint?: string } | null;
}

export interface ProfileFacts {
  /** The life stage in words, and its key. */
  stage?: string;
  step?: string;
  pronouns?: string;
  /** The running game day of birth. */
  born?: number | null;
  birthday?: string;
  home?: string;
  work?: string;
  student?: boolean;
}

/** Talk, the shared settings, and what the brain reads of a Zoi in the game. */
export interface ChatBrain extends ChatTools {
  getCfg(): Settings;
  /** Each key of the patch replaces the record's value, visibly at once. */
  update(patch: Partial<Settings>): void;
  settingsRead?(): boolean;
  keysPending?(): boolean;
  restoredFromBackup?(): boolean;

  // Talk
  setOwner?(id: string): void;
  unread?(): boolean;
  unreadCount?(): number;
  historyLength?(): number;
  talkChats?(): Promise<TalkSummary[]>;
  onShow?(): void;
  refreshHead?(): void;
  redraw?(): void;
  scrollToMsg?(id: string): void;
  clearTalk?(who: string): Later<unknown>;
  foldTalk?(all: boolean): Later<boolean>;
  foldAllTalk?(): Promise<number>;
  heardMove?(move: unknown): void;
  /** Opens Talk with the Zoi's words about a plan. */
  planTalk?(id: string, reason: string): unknown;
  /** Tries again an action that had to wait. */
  actLaterTick?(): unknown;
  /** A short question to the AI: its prompt, text, schema, the Ruza concerned, the most tokens, and whether it is long. */
  askSmall?(...question: unknown[]): Later<unknown>;
  stageWord?(stat: string, level: number): Later<string>;

  // Profile cards
  profileFacts?(id: string): Promise<ProfileFacts | null>;
  /** A lighter read than `feelingsData`. */
  moodNow?(id: number): Promise<Feelings | null>;
  feelingsData?(id: string | number): Promise<Feelings | null>;
  bondGet?(id: string): Promise<Bond | null>;
  bondSet?(id: string, key: BondStart, custom?: BondEdit): Later<BondOutcome>;
  bondEdit?(id: string, edit: BondEdit): Later<BondOutcome>;
  bondReset?(who: string | null): Later<BondOutcome & { count: number }>;
  gameMemories?(id: string, other?: string): Promise<GameMemories | null>;

  // What a reply is built from
  /** Calls back once. `heard` is the burst being answered; null for a text the Zoi starts. */
  context?(
    id: number,
    done: (live: LiveReadout | null) => void,
    forDm: true,
    others?: string[],
    heard?: { said: string; english: boolean } | null,
  ): void;
  /** The `now` text to use: the activity may be left out, so that not every text is about it. */
  quietActivity?(now: string, burst: string, seed: string): string;
  feelings?(id: number, name: string): Later<string>;
  /** `days` since the last birthday, and the life stage it began. */
  birthday?(id: string): Later<{ days: number; stage: string } | null>;
  isYoung?(id: string): Later<boolean>;
  /** "young", "unknown", or any other class. */
  ageClass?(id: string): Later<string>;
  contentRules?(ages: AgeLists): string;
  peopleNamed?(id: string, texts: string, leaveOut: string[], card: string): Later<string>;
  selfFacts?(id: string, burst: string): Later<string>;
  pronounsOf?(gender: string): string;
  daysAgo?(days: number): string;
  /** "classic", "cydonia" or "claude". */
  promptStyle?(): string;
  tiesOf?(id: string, romance: boolean): Later<Ties | null>;
  romanceState?(id: string, other: string): Later<RomanceState>;
  kinState?(id: string, other: string): Later<KinState>;
  /** What the two are to each other ("siblings"); empty when they are not family. */
  kinOf?(id: string, other: string): Later<string>;
  /** The texts ask the Zoi to do something. */
  askedFor?(burst: string[]): boolean;
  sharedKnowledge?(id: string, other: string, otherName: string, tier: Tier | ''): Later<{ line: string }[]>;
  groundingText?(options: GroundingOptions): string;
  /** `flirt` is undefined when nothing decided it. */
  romanceRules?(ties: Ties, other: string, partner: boolean, flirt: boolean | undefined): string;
  loyaltyText?(ties: Ties, other: string): string;
  langLine?(other: string, firstText?: boolean): string;
  /** Paragraphs. They must state the JSON form: only the maker's service is sent the schema. */
  replyRules?(options: ReplyRuleOptions): string[];
  actTexts?(ok: boolean, tags: ActTags, outcome: ActOutcome | null | undefined, firstName?: string): ActTexts;
  tagsOf?(action: string | null | undefined, none: null): ActTags | null | undefined;
  /** Starts the search for the game action while the texts are still being shown. */
  prepareAct?(tags: ActTags, id: string): void;
  /** The action that the reply agreed to in words, if any. */
  askAgreed?(
    id: string,
    asked: string[],
    reply: string[],
    options: AgreeOptions,
  ): Promise<ActTags | null | undefined> | null | undefined;

  // What a reply sets off
  /** A Zoi takes the phone out in the game, or puts it away. */
  phoneHold?(id: string, on: boolean, reason?: string): void;
  /** Out for a glance, and away again. */
  phoneMoment?(id: string, reason: string): void;
  suggestion?(ask: SuggestionAsk): Later<Verdict | null | undefined>;
  act?(tags: ActTags, id: string, report: ActReport): Promise<unknown> | null | undefined;
  /** Like `askAgreed`, and acts through `run` on what it finds. */
  checkAct?(
    id: string,
    asked: string[],
    reply: string[],
    options: AgreeOptions & { run(tags: ActTags): unknown },
  ): Promise<unknown> | null | undefined;
  /** Must always call back, within about ten seconds: the chat stays busy until it does. */
  afterAct?(action: Promise<unknown>, done: () => void): void;
  /** The id of somebody that Zoi knows by this name. */
  findKnown?(id: string, name: string, leaveOut: string[]): Later<string | null | undefined>;

  // Blocks on the player, in Talk
  talkBlockChecks?(): void;
  talkBlockList?(): { id: string; why?: string; block: Block }[];
  /** A good word has reached the blocker. */
  talkPlea?(blocker: string, by: string, byName: string, said: string): void;
  /** Without it no good word is sent. */
  pleadForPlayer?(
    blocker: string,
    by: string,
    byName: string,
    said: string,
    blockerName: string,
    hooks: { settle?(): unknown; failed(): void },
  ): unknown;

  // Calls
  callBusy?(): boolean;
  /** Its answer goes to the phone app as it is. */
  callStart?(
    other: string,
    direction: 'in' | 'out',
    reason?: string,
  ): Promise<{ ok: boolean; error?: string }>;
}
