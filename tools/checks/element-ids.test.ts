/*
 * Runs unknownIds over a small project held in memory, with one piece of script added per case, to
 * show which ids it follows to a lookup.
 */
import { expect, it } from 'vitest';
import { unknownIds } from './element-ids';

/**
 * `data-id` must not make `typo` a known id. `show` is not exported, so a `show` imported
 * elsewhere counts as another function.
 */
const PROJECT = {
  'page.html': '<p id="version" data-id="typo"></p>',
  'dom.ts': `export const $ = (id: string) => document.getElementById(id);
    export function setNote(text: string, id: string) { return () => $(id).append(text); }
    function show(id: string) { $(id).hidden = false; }`,
};

const check = (code: string) =>
  unknownIds({ ...PROJECT, 'screen.ts': `import { $, setNote } from './dom';\n${code}` });

it.each([
  "$('typo')",
  "$<HTMLInputElement>('typo')",
  "document.getElementById('typo')",
  "$(on ? 'version' : 'typo')",
  "setNote('Saved', 'typo')",
  "for (const id of ['version', 'typo']) setNote('', id)",
  "const clear = (line: string) => setNote('', line); clear('typo')",
])('finds the misspelt id in %s', (code) => {
  expect(check(code)).toEqual(['src/screen.ts:2 looks for the element "typo", which no page has.']);
});

// In the last case the inner `id` hides the outer one, so '101' never reaches the lookup.
it.each([
  "$('version'); // not $('typo')",
  "row.id = 'made'; $('made')",
  "function make(id: string) { row.id = id; } make('made'); $('made')",
  "import { show } from './nav'; show('hub')",
  "function open(id: string) { ids.map((id) => $(id)); } open('101')",
])('has nothing against %s', (code) => {
  expect(check(code)).toEqual([]);
});
