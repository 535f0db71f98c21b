/** What the game last said of its providers. The page and the key's copy both go by it. */
import { guarded } from '../../core/async';
import { isRecord } from '../../core/basics/text';
import type { ProviderOption } from '../../core/records/provider-info';
import { drawLinkRows } from '../../screens/account/state/redraw';
import { link } from '../link';
import type { ResultOf } from '../link/protocol/ops';
import { gameHolds } from './key-tags';

export type Info = ResultOf<'provider.info'>;

export const providers = {
  /** Null before the first answer, and after the page has failed to read it. */
  info: null as Info | null,
  /** Outlasts a failed read: a game that is closed, or has just started, has not lost its key. */
  lastKnown: null as Info | null,
  /** The side that the guided tour shows in place of the one in use. */
  forced: null as 'own' | 'cloud' | null,
  /** Set by the page. */
  draw(): void {},
};

export const optionsOf = (kind: ProviderOption['kind']): ProviderOption[] =>
  providers.info?.options.filter((option) => option.kind === kind) ?? [];

export const serviceOption = (): ProviderOption | undefined => optionsOf('cloud')[0];
export const customOption = (): ProviderOption | undefined => optionsOf('custom')[0];
/** Whichever writes the replies: the service, the custom provider or a preset. */
export const optionInUse = (): ProviderOption | undefined =>
  providers.info?.options.find(({ active }) => active);
export const activePreset = (): ProviderOption | undefined =>
  optionsOf('preset').find(({ active }) => active);
/** The own provider as it is saved. A preset that was just chosen is known before the game has been asked again. */
export const ownOption = (): ProviderOption | undefined => activePreset() ?? customOption();

export const qbGame = (): boolean => providers.info?.edition === 'qb';

function redraw(): void {
  guarded('provider', 'drawing the provider page', providers.draw);
  drawLinkRows();
}

/** Asks the game, and draws the answer. Null when it gave none: the record in hand then stays. */
export async function readInfo(): Promise<Info | null> {
  const answer = await link.request('provider.info', {}).catch(() => null);
  if (!Array.isArray(answer?.options)) return null;
  providers.info = { ...answer, options: answer.options.filter((option) => isRecord(option)) };
  // While the game is still putting its saved keys back, a missing one says nothing.
  if (!answer.keysPending) {
    const { keySet, keyTag } = serviceOption() ?? {};
    providers.lastKnown = providers.info;
    gameHolds((keySet && keyTag) || '', Boolean(answer.keyDead));
  }
  redraw();
  return providers.info;
}

/** The phone has no game any more that could have providers. */
export function forgetInfo(): void {
  Object.assign(providers, { info: null, lastKnown: null });
  gameHolds('');
  redraw();
}

/** The provider in use, named as the game's own Settings name it. Null when the game does not say. */
export async function providerInUse(): Promise<string | null> {
  const inUse = (await readInfo()) && optionInUse();
  if (!inUse) return null;
  return inUse.kind === 'cloud' ? inUse.name : inUse.host || 'Not set up';
}
