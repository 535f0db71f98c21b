import { port } from '../../core/port';

/** How the card's sources tell it that what it shows is out of date. The card joins it. */
export const todayCard = port('the Today card', 'both', { changed(): void {} });
