/*
 * Builds the drawer section that sets off unprompted texts and promotions on demand. Its small
 * state lives as long as the section object and holds the picked Zoi and the phone's last answer,
 * which the note shows.
 */
import { canRise } from '../../game/promotion';
import { gameLevers } from '../../host/game-page';
import { buttons, note, type Option, type Section } from '../../page/drawer/controls';
import { fullName } from '../../world/person';
import { acquaintances } from '../../world/world';
import { globals, town, zoiOf } from '../surroundings';

/** The played Zoi, and those they know. */
function withCareers(): Option[] {
  const me = town().played ?? 0;
  // `flat` drops the empty list that stands in when the played Zoi is not found.
  return [zoiOf(me) ?? [], acquaintances(town(), me).map(({ zoi }) => zoi)]
    .flat()
    .filter(canRise)
    .map((zoi) => [String(zoi.id), fullName(zoi)]);
}

export function lifeSection(): Section {
  const state = { chosen: '', answer: '' };
  // Falls back to the first in the list once the picked Zoi can rise no further, and to '' when
  // nobody can.
  const who = (): string =>
    (withCareers().find(([id]) => id === state.chosen) ?? withCareers()[0])?.[0] ?? '';
  const force = (kind: string) => () => {
    // Cuts the answer off where its pointer to the log begins.
    state.answer = globals.HalcyraPhone?.proForce?.(kind).replace(/ \(see the log.*/, '.') ?? '';
  };
  return {
    title: 'Texts out of the blue',
    controls: [
      buttons(['Somebody texts first', force('')], ['Family does', force('family')]),
      { kind: 'note', text: () => state.answer },
      {
        kind: 'choice',
        label: 'Who',
        options: withCareers,
        get: who,
        set: (chosen) => Object.assign(state, { chosen }),
      },
      buttons(['Gets promoted', () => who() && gameLevers().promote(Number(who()))]),
      note('Friends and family text about a promotion or a death. Left alone, somebody texts now and then.'),
    ],
  };
}
