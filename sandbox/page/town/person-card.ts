/*
 * Shows who was clicked in town and offers buttons that act on them. The click stores an id, and
 * from then on every changed signal redraws that person from the current world, so mood, place and
 * buttons keep up. One step writes the description, another decides which actions apply. The
 * actions go through levers on the global sandbox, so the card never edits a person itself.
 */
import { NO_PHONE } from '../../../src/world/ages';
import { type Game, showToast } from '../../game/game';
import { spaced } from '../../world/calendar';
import { fullName } from '../../world/person';
import { type Activity, activityOf } from '../../world/routine';
import type { Tie } from '../../world/ties';
import { findZoi, playedZoi, tieBetween, type Zoi } from '../../world/world';
import { byId, fill, make, sentence } from '../dom';
import { closeButton } from '../overlays';
import { portraitOf } from '../portraits';

type Action = [label: string, act: () => void];

/** Plays somebody as a player would: within the household it is a swap, beyond it a household switch. */
export function playAs({ world }: Game, id: number): void {
  // The comparison is with whoever is played at the moment of the click. If nobody is, a person
  // with a household counts as outside and the household switch is used.
  const atHome = findZoi(world, id)?.household === playedZoi(world)?.household;
  if (atHome) sandbox.play(id);
  else sandbox.switchHousehold(id);
}

/**
 * The card asks for this tie even when nobody is played, and id 0 fills the place then.
 */
const tieOfPlayed = ({ world }: Game, { id }: Zoi): Tie => tieBetween(world, world.played ?? 0, id);

/** Both have a phone, and the played Zoi lacks the other's number. */
function lacksNumber(game: Game, zoi: Zoi): boolean {
  const played = playedZoi(game.world);
  // Nobody can ask themselves for a number, and without a played Zoi there is no one to ask.
  if (!played || played.id === zoi.id) return false;
  return ![played, zoi].some(({ stage }) => NO_PHONE.includes(stage)) && !tieOfPlayed(game, zoi).hasNumber;
}

function askNumber(game: Game, { id, first }: Zoi): void {
  sandbox.swapNumbers(id);
  const message = `${first}'s number will be in ${playedZoi(game.world)?.first}'s phone in a moment.`;
  showToast(game, { message, lifetime: 5 });
}

/**
 * Fixtures get no buttons at all. The toggles show the opposite of the present state and pass it
 * on: for a sleeper the label is Wake up and the lever receives false. Asking for a number is left
 * out while the person sleeps.
 */
function actions(game: Game, zoi: Zoi, { asleep }: Activity): Action[] {
  const { id, first, jailed, fixture } = zoi;
  if (fixture) return [];
  const play: Action[] = id === game.world.played ? [] : [[`Play ${first}`, () => playAs(game, id)]];
  const ask: Action = ['Ask for their number', () => askNumber(game, zoi)];
  return [
    ...play,
    ...(lacksNumber(game, zoi) && !asleep ? [ask] : []),
    [asleep ? 'Wake up' : 'Put to sleep', () => sandbox.sleep(id, !asleep)],
    [jailed ? 'Release' : 'Jail', () => sandbox.jail(id, !jailed)],
  ];
}

function describe(game: Game, zoi: Zoi, activity: Activity): HTMLElement[] {
  const played = playedZoi(game.world);
  const tie = played && tieOfPlayed(game, zoi).label;
  // The tie can come out as false or undefined, when its label is '...' or nobody is played, and
  // such entries are dropped when the chips are built. A label Friend with a played Zoi called Mia
  // reads Mia's friend.
  const chips = [tie !== '...' && tie && `${played?.first}'s ${tie.toLowerCase()}`, zoi.mood, ...zoi.traits];
  // Somebody without a job is described by their life stage.
  const about = [make('b', {}, fullName(zoi)), make('small', {}, zoi.job?.name ?? spaced(zoi.stage))];
  const buttons = actions(game, zoi, activity).map(([label, onclick]) =>
    make('button', { className: 'lever', onclick }, label),
  );
  return [
    make(
      'header',
      {},
      make('img', { src: portraitOf(zoi), alt: '' }),
      make('span', { className: 'lines' }, ...about),
    ),
    make('p', {}, zoi.personality),
    make('p', { className: 'chips' }, ...chips.flatMap((chip) => (chip ? make('span', {}, chip) : []))),
    make('small', {}, `${sentence(activity.doing)} · ${activity.site.name}`),
    make('p', { className: 'buttons' }, ...buttons),
  ];
}

/** A click on somebody in town says who they are. */
export function installPersonCard(game: Game): void {
  const card = byId('person-card');
  let shown: string | undefined;
  // The default applies only when the argument is undefined. Calling it bare therefore redraws the
  // remembered person, while an empty string replaces that memory and closes the card.
  function show(id = shown): void {
    shown = id;
    const zoi = findZoi(game.world, id);
    card.hidden = !zoi || Boolean(zoi.dead);
    if (!zoi) return;
    const activity = activityOf(game.world, zoi);
    // The played id and the tie are in the key because the chips and buttons depend on them as
    // well as on the person shown.
    fill(card, [zoi, activity, game.world.played, tieOfPlayed(game, zoi)], () => [
      closeButton(() => show('')),
      ...describe(game, zoi, activity),
    ]);
  }
  // The click usually lands on the picture or the name inside a button, so the search goes up to
  // the button, whose value is the person's id. A click outside any button gives an empty string.
  byId('town').addEventListener('click', ({ target }) =>
    show((target as Element).closest('button')?.value ?? ''),
  );
  game.signals.changed.on(() => show());
}
