/*
 * Pins the wording at the limits where seconds turn into minutes and minutes into hours.
 */
import { expect, it } from 'vitest';
import { headline, incidentWords } from './words';

/**
 * Months count from 0, so 10 is November. Local time parts make 14:03 hold in every time zone.
 */
const NOW = new Date(2026, 10, 5, 14, 3).getTime();
const known = { text: 'Some trouble', comps: [], incidents: [] };

it.each([
  [{ updated: NOW - 89_000 }, false, 'Last checked 89 s ago'],
  [{ updated: NOW - 5_399_000 }, true, 'Last checked 90 min ago · could not refresh'],
  [{ updated: NOW - 5_400_000 }, false, 'Last checked 2 h ago'],
  [{ updated: NOW, maintenance: { note: 'New disks', until: NOW } }, true, 'New disks · back around 14:03'],
])('says of %j, failed %s: %s', (more, failed, line) => {
  expect(headline({ ...known, ...more }, failed, NOW)).toEqual(['Some trouble', line]);
});

it.each([
  [89, 'Phone link was down for 89 min'],
  [90, 'Phone link was down for 2 h'],
  [0, 'Phone link is down right now'],
])('words an incident of %i minutes', (minutes, title) => {
  // For 0 minutes `to` becomes 0, which incidentWords takes as an incident that still lasts.
  const incident = { name: 'PHONE LINK', from: NOW, to: minutes && NOW + minutes * 60_000 };
  expect(incidentWords(incident)).toEqual({ title, sub: '5 Nov, 14:03' });
});
