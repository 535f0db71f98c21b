/** Built from the date's own parts in local time: the game's view ignores the options of locale formatting. */
import { twelveHour } from '../../../core/basics/text';

const NICE_MONTHS = 'Jan. Feb. March April May June July Aug. Sept. Oct. Nov. Dec.'.split(' ');
const ENDINGS = ['th', 'st', 'nd', 'rd'];

/** "Oct. 31st, 2026" */
export function niceDate(date: Date): string {
  const day = date.getDate();
  const ending = (day < 11 || day > 13 ? ENDINGS[day % 10] : undefined) ?? 'th';
  return `${NICE_MONTHS[date.getMonth()]} ${day}${ending}, ${date.getFullYear()}`;
}

/** "8:00 PM" */
export const niceTime = (date: Date): string => twelveHour(date.getHours(), date.getMinutes());
