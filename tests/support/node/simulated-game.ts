import { ok } from '../../../sandbox/game/commands/answers';
import { type Disk, openDisk } from '../../../sandbox/game/disk';
import { COMMANDS, execute } from '../../../sandbox/game/execute';
import { createGame } from '../../../sandbox/game/game';
import { createLevers, type ModState } from '../../../sandbox/game/levers';
import { installModHost } from '../../../sandbox/host/mod-host';
import type { SaveName } from '../../../sandbox/world/saves';
import type { Host, ModHost, Params } from '../../../src/core/host-env';
import type { Settings } from '../../../src/core/records/settings-record';
import { freshRealm } from './realm';
import { slowly } from './time';

type CommandName = keyof typeof COMMANDS;

/** The envelope in which the game answers. */
export interface Reply {
  success?: boolean;
  message?: string;
  data?: unknown;
}

/** The data of an answer, or a function that gives it, at once or as a promise. What it throws is a rejection. */
type Answer = ((params: Params) => unknown) | object | string | null;
export type Answers = { [Name in CommandName]?: Answer };

export interface GameSetup {
  /** The Parks unless said. */
  save?: SaveName;
  /** The mod's data in that save, in place of the few chats it ships with. */
  state?: ModState;
  /** The stored settings record. Without an address in it, the sandbox's AI service is chosen. */
  settings?: Settings;
  /** Commands that answer this in place of what the game would. */
  answers?: Answers;
  /** Changes the form in which every answer comes. */
  form?: (answer: Reply) => unknown;
  /** How long each command takes. No time unless said. */
  answerMs?: number;
  /** The disk of an earlier game, to carry on from. */
  disk?: Disk;
}

const USUAL = { ...COMMANDS };

/** A scripted answer is still recorded, and still meets the faults that the levers plant. */
function answer(answers: Answers): void {
  for (const [command, given] of Object.entries(answers))
    Reflect.set(COMMANDS, command, (_game: unknown, params: Params) => {
      const data = typeof given === 'function' ? given(params) : given;
      return data instanceof Promise ? data.then(ok) : ok(data);
    });
}

/**
 * The sandbox's game behind the mod host's globals, and nothing of the product. Its clock is held at
 * Tuesday 13:05, and nobody texts unasked. As in the game, the save's data is not there until `deliverState()`.
 */
export function simulateGame({
  save,
  state,
  settings,
  answers = {},
  form = (answer) => answer,
  answerMs,
  disk = openDisk(),
}: GameSetup = {}) {
  const game = createGame(disk);
  const sandbox = createLevers(game);
  sandbox.holdClock();
  sandbox.hush();
  if (settings) sandbox.putSetting('ui/phone/saved', 'api_config', JSON.stringify(settings));
  if (save || state) sandbox.loadSave(save ?? 'park', state);
  Object.assign(COMMANDS, USUAL);
  answer(answers);

  function send(command: string, params: Params): Promise<unknown> {
    const answered = execute(game, command, params).then((answer) => form(answer as Reply));
    return answerMs ? answered.finally(() => slowly(answerMs, null)) : answered;
  }

  const element = (id: string) => globalThis.document?.getElementById(id) as HTMLElement;
  const scope = globalThis as Host;
  const deliverState = installModHost(scope, game, send, {
    root: element('app-root'),
    content: element('content'),
  });
  return {
    game,
    /** Every lever and reading of sandbox/game/levers.ts. */
    sandbox,
    wf: scope.wf as ModHost,
    send,
    deliverState,
    answer,
    /** The parameters of each command of that name that reached the game. */
    sent: (command: CommandName) => sandbox.commands(command).map(({ params }) => params),
  };
}

export type SimulatedGame = ReturnType<typeof simulateGame>;

/** The game alone, for one module whose every command and step a test counts. Import the module afterwards. */
export function gameAlone(answers?: Answers): SimulatedGame {
  freshRealm();
  const simulated = simulateGame({ state: {}, answers });
  simulated.deliverState();
  return simulated;
}
