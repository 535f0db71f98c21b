// Every game command that the screens send, with its parameters and its answer. Types only: the command
// wrapper and the simulated game both compile against them.
import type { FileCommands } from './files';
import type { PeopleCommands } from './people';
import type { PlayCommands } from './play';
import type { RelationshipCommands } from './relationships';
import type { TownCommands } from './town';
import type { UiCommands } from './ui';

type Commands = FileCommands &
  PeopleCommands &
  PlayCommands &
  RelationshipCommands &
  TownCommands &
  UiCommands;

export type CommandName = keyof Commands;

export type ParamsOf<Name extends CommandName> = Commands[Name]['params'];

/** What the game puts inside the envelope when it carries the command out. */
export type PayloadOf<Name extends CommandName> = Commands[Name]['answer'];

/** What any answer may carry. A refusal has `success` false and its reason in `message`. */
export interface AnswerStatus {
  success?: boolean;
  message?: string;
  /** Set by the mod host: the answer counts as none. */
  _failed?: boolean;
  /** The mod host's own text of the answer. */
  _text?: string;
}

type OrRefusal<Payload> = Payload extends string | readonly unknown[]
  ? Payload | AnswerStatus
  : Partial<Payload> & AnswerStatus;

/** An unwrapped answer. A refusal arrives as one too, so any field may be missing; null means no answer. */
export type Answer<Name extends CommandName> = OrRefusal<PayloadOf<Name>> | null;

/** The parameters may be left out when none of them is required. */
type Args<Name extends CommandName> =
  Record<string, never> extends ParamsOf<Name> ? [params?: ParamsOf<Name>] : [params: ParamsOf<Name>];

/** Sends a command and gives its unwrapped answer. */
export type Ask = <Name extends CommandName>(command: Name, ...args: Args<Name>) => Promise<Answer<Name>>;

/** Sends a command and gives whatever the host gives, envelope and all. */
export type AskRaw = <Name extends CommandName>(command: Name, ...args: Args<Name>) => unknown;

/** `Ask` for a command whose name is only known at run time. */
export type AskAny = (command: string, params?: Record<string, unknown>) => Promise<unknown>;
