/*
 * Lays out measured figures as text in fixed columns: a shared head, then one block per part, in
 * which each value stands beside its ratio to a floor.
 */
import type { Figure } from './figure';

/** A negative width aligns to the right. With the gaps they fit a terminal of 110 columns. */
const WIDTHS = [50, -7, 7, -7, -7, 26];

const NUMBER = new Intl.NumberFormat('en', { maximumSignificantDigits: 3, useGrouping: false });

function line(cells: readonly string[]): string {
  const padded = WIDTHS.map((width, i) =>
    (cells[i] ?? '')[width < 0 ? 'padStart' : 'padEnd'](Math.abs(width)),
  );
  return padded.join(' ').trimEnd();
}

function row({ what, value, unit, floor }: Figure): string {
  const beside = [`${(value / floor.value).toFixed(2)}×`, NUMBER.format(floor.value), floor.what];
  return line([`  ${what}`, NUMBER.format(value), unit, ...beside]);
}

/**
 * The columns take 104 characters and the 5 joints between them 5 more, so the rule is 109 wide,
 * like a full line.
 */
const RULE = WIDTHS.map((width) => '─'.repeat(Math.abs(width))).join('─');

export const HEAD = `${line(['', 'figure', '', 'ratio', 'floor'])}\n${RULE}`;

export const part = (title: string, figures: readonly Figure[]): string =>
  [title, ...figures.map(row), ''].join('\n');
