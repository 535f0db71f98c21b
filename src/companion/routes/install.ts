/*
 * Puts the calendar, the plans and the knowledge among the services once a snapshot's caps say
 * that the game can answer for them. It also clears what was learnt about people when the save
 * changes or the link ends. installRoutes must run before the first snapshot, as its steps do the
 * rest.
 */
import { publish, services } from '../../core/services';
import { readHolidaysAgain } from '../../screens/today/holidays';
import { linkEnded } from '../link/ended';
import { replica } from '../replica/record';
import { greeted, snapshotTaken } from '../replica/steps';
import { forgetBonds } from '../substitutes/chat';
import { calendar, forgetCalendar, plans } from './calendar';
import { forgetAnswers } from './kept-answers';
import { askKnowsAnew, knowledge } from './knows';

declare module '../../core/services' {
  interface Services {
    HalcyraGameRoutes: { arm(): void };
  }
}

/** A game too old to answer leaves the hub and the card as they are without these. Once there, they stay. */
function arm(): void {
  if (replica.caps?.calendar) {
    services.HalcyraCalendar ??= calendar;
    services.HalcyraPlans ??= plans;
  }
  if (replica.caps?.knows) services.HalcyraNews ??= knowledge;
}

function forgetEverybody(): void {
  forgetAnswers();
  forgetBonds();
  forgetCalendar();
  askKnowsAnew();
}

export function installRoutes(): void {
  snapshotTaken.on('arm the game routes', ({ otherSave }) => {
    // Ids mean other people in another save, so old answers go before anything is armed.
    if (otherSave) forgetEverybody();
    arm();
  });
  linkEnded.on('forget the kept answers', forgetEverybody);
  greeted.on('read the holidays', readHolidaysAgain);
  publish('HalcyraGameRoutes', { arm });
}
