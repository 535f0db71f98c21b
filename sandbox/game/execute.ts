import type { Params } from '../../src/core/host-env';
import { type Commands, isRefused, refused } from './commands/answers';
import { FILE_COMMANDS } from './commands/files';
import { PEOPLE_COMMANDS } from './commands/people';
import { PLAY_COMMANDS } from './commands/play';
import { RELATIONSHIP_COMMANDS } from './commands/relationships';
import { TOWN_COMMANDS } from './commands/town';
import { UI_COMMANDS } from './commands/ui';
import { type Fault, REFUSALS, takeFault } from './faults';
import type { Game, SentCommand } from './game';

const SENT_KEPT = 5000;

export const COMMANDS: Commands = {
  ...FILE_COMMANDS,
  ...PEOPLE_COMMANDS,
  ...PLAY_COMMANDS,
  ...RELATIONSHIP_COMMANDS,
  ...TOWN_COMMANDS,
  ...UI_COMMANDS,
};

/** The mod may send any name with any parameters, and so may its brain. */
const byName = COMMANDS as Record<string, (game: Game, params: Params) => object>;

function answer(game: Game, { command, params }: SentCommand, fault: Fault | undefined): unknown {
  if (fault?.kind !== 'refuse')
    return byName[command]?.(game, params) ?? refused(`Unknown command: ${command}`);
  const { rejects, message } = REFUSALS[fault.how];
  if (rejects) throw new Error(message);
  return refused(message);
}

/**
 * Runs one command of the mod. A refused or unanswered one changes nothing. A delayed one acts at once and
 * only its answer is late, so it can arrive from a world that is gone.
 */
export async function execute(game: Game, command: string, params: Params = {}): Promise<unknown> {
  const sent: SentCommand = { command, params: structuredClone(params), at: Date.now(), outcome: 'waiting' };
  if (game.sent.push(sent) > SENT_KEPT) game.sent.shift();
  const fault = takeFault(game.faults, command, params);
  if (fault?.kind === 'silence') {
    sent.outcome = 'unanswered';
    return new Promise(() => {});
  }
  let outcome: SentCommand['outcome'] = 'refused';
  try {
    const result = answer(game, sent, fault);
    if (!isRefused(result)) outcome = 'answered';
    return result;
  } finally {
    if (fault?.kind === 'delay') await new Promise((arrive) => setTimeout(arrive, fault.ms));
    sent.outcome = outcome;
  }
}
