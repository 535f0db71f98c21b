import type { GameHost, Host, ModHost, Params, ViewEngine } from '../../src/core/host-env';
import { MOD_ID } from '../game/folders';
import { type Game, readModState, writeModState } from '../game/game';

type Execute = (command: string, params: Params) => Promise<unknown>;
type Elements = Pick<ModHost, 'root' | 'content'>;

/** Everything crosses as JSON, so the mod never holds an object of the game's, nor one of another frame. */
const across = <T>(value: T): T => JSON.parse(JSON.stringify(value));

function gameHost(game: Game, execute: Execute): GameHost {
  return {
    cli: {
      async execute(command, params) {
        try {
          return across(await execute(command, across(params ?? {})));
        } catch (error) {
          throw new Error((error as Error).message);
        }
      },
    },
    saveState: true,
    view: {
      setContentRect(...rect) {
        game.view.rect = rect;
        game.signals.changed.emit();
      },
      hover() {},
    },
    trigger: { onActivated: (listener) => game.signals.event.on((event) => listener(across(event))) },
  };
}

const viewEngine = (game: Game): ViewEngine => ({
  call(name, text) {
    const request = name === '_uimod_request' ? JSON.parse(String(text)) : null;
    if (request?.event !== 'ui.set_keyboard_focus') return;
    game.view.keyboard = JSON.parse(request.params).focused === true;
    game.signals.changed.emit();
  },
});

/**
 * Puts `wf`, `inzoi` and `engine` on `scope`. As in the game, the view starts without the save's data:
 * the function that is returned hands it over.
 */
export function installModHost(scope: Host, game: Game, execute: Execute, elements: Elements): () => void {
  const wf: ModHost = {
    MOD_ID,
    APP_NAME: 'phone',
    ...elements,
    state: {},
    save() {
      if (game.view.hasState) writeModState(game, JSON.stringify(wf.state));
    },
    cli: (command, params) => scope.inzoi?.cli?.execute(command, params),
    loadSeq: () => (game.view.hasState ? game.loadSeq : 0),
    stateReady: () => game.view.hasState,
  };
  function deliverState(): void {
    wf.state = JSON.parse(readModState(game));
    game.view.hasState = true;
    // Only the mod says when somebody puts theirs away, and it has forgotten who was texting.
    game.phonesOut.clear();
    scope._onStateLoaded?.(wf.state);
  }
  game.signals.saving.on(wf.save);
  game.signals.stateLoaded.on(deliverState);
  Object.assign(scope, { wf, inzoi: gameHost(game, execute), engine: viewEngine(game) });
  return deliverState;
}
