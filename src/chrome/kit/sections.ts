import { isHidden } from '../../core/basics/dom';

const DOTS = ['dot0', 'dot1', 'dot2', 'dot3'];

/** A card that ends in an action row has no last row: the setting above it keeps the divider between them. */
function markLastRow(card: Element): void {
  const rows = [...card.children].filter((child) => child.matches('.set-row, .pf-row, .act-row'));
  const last = rows.filter((row) => !isHidden(row)).pop();
  for (const row of rows) row.classList.toggle('lastrow', row === last && !row.matches('.act-row'));
}

/** Gives the screen's section titles their pastel dots in turn, and ends each card without a divider. */
export function dotSections(screen: HTMLElement): void {
  screen.querySelectorAll('.pf-section:not(.people-head)').forEach((title, place) => {
    for (const [i, dot] of DOTS.entries()) title.classList.toggle(dot, i === place % DOTS.length);
  });
  screen.querySelectorAll('.set-group, .pf-card').forEach(markLastRow);
}
