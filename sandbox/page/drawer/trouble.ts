/*
 * Describes two drawer sections: one makes the game's commands fail on purpose, the other lists
 * the commands sent. The first keeps a command and a repeat setting locally, and a press hands
 * both to the sandbox; what is still waiting is read back from the game's faults. The second
 * filters and formats the game's sent commands anew on each refresh.
 */
import { COMMANDS } from '../../game/execute';
import type { Fault, FaultScope } from '../../game/faults';
import type { Game, SentCommand } from '../../game/game';
import { buttons, type Option, type Section } from './controls';

const DELAY_MS = 5000;
const LOG_LINES = 80;

/** What the app asks several times a second, whatever happens. */
const POLLS =
  /^(ui\.(list_windows|get_blocking|find)|entity\.(get_possessed|reflect)|interaction\.get_current)$/;
const OUTCOME_MARKS = { waiting: '…', answered: '✓', refused: '✗', unanswered: '∅' };

/**
 * The pattern is anchored at both ends, so a longer name that merely begins with ui.find is not a
 * poll. Reads of lua_out are told by their section, as the command name alone does not show it.
 */
const isPoll = ({ command, params }: SentCommand): boolean =>
  POLLS.test(command) || params.section === 'lua_out';

/** Stored settings may hold a key, so of a value only its length shows. */
function logLine({ command, params: { value, mod_id: _, ...params }, outcome }: SentCommand): string {
  // A value that is not text is dropped altogether, because spreading false adds nothing.
  const shown = { ...params, ...(typeof value === 'string' && { value: value.length }) };
  // The slice takes off the outer braces, so { key: 'a', value: 'hello' } ends up as
  // "key":"a","value":5.
  return `${OUTCOME_MARKS[outcome]} ${command} ${JSON.stringify(shown).slice(1, -1)}`;
}

const faultWords = ({ kind, command, times }: Fault): string =>
  `${kind} ${command}${times === 'always' ? ', always' : ''}`;

function faults(game: Game): Section {
  // Shared by all the buttons below and kept after a press, so the same fault can be given again.
  // The star stands for any command.
  const next = { command: '*', always: false };
  // A function, so the switch is read at the press and not when the section is built.
  const scope = (): FaultScope => ({ times: next.always ? 'always' : 1 });
  const commands = Object.keys(COMMANDS).map((name): Option => [name, name]);
  return {
    title: 'Make the game misbehave',
    controls: [
      {
        kind: 'choice',
        label: 'Command',
        // The star sits outside the sorted names and so stays on top.
        options: () => [['*', 'Any command'], ...commands.sort()],
        get: () => next.command,
        set: (command) => Object.assign(next, { command }),
      },
      {
        kind: 'switch',
        label: 'Every time, not just the next',
        get: () => next.always,
        set: (always) => Object.assign(next, { always }),
      },
      buttons(
        ['Refuse', () => sandbox.refuse(next.command, 'answer', scope())],
        ['Rate limit', () => sandbox.refuse(next.command, 'rateAnswer', scope())],
        ['Answer late', () => sandbox.delay(next.command, DELAY_MS, scope())],
        ['Never answer', () => sandbox.silence(next.command, scope())],
        ['Behave again', sandbox.clearFaults],
      ),
      { kind: 'note', text: () => `Waiting: ${game.faults.map(faultWords).join('; ') || 'nothing'}.` },
    ],
  };
}

function commandLog(game: Game): Section {
  const show = { polls: false };
  // Polls go before the cut, so they cannot crowd other commands out of the last 80. The slice
  // makes a copy, which lets reverse put the newest on top without disturbing the game's own list.
  const lines = () =>
    game.sent
      .filter((sent) => show.polls || !isPoll(sent))
      .slice(-LOG_LINES)
      .reverse()
      .map(logLine);
  return {
    title: 'Command log',
    controls: [
      {
        kind: 'switch',
        label: 'Show the polls too',
        get: () => show.polls,
        set: (polls) => Object.assign(show, { polls }),
      },
      { kind: 'log', lines },
      { kind: 'note', text: () => `The keyboard is with ${game.view.keyboard ? 'Nimbla' : 'the game'}.` },
      buttons(['Clear', sandbox.clearCommands]),
    ],
  };
}

export const troubleSections = (game: Game): Section[] => [faults(game), commandLog(game)];
