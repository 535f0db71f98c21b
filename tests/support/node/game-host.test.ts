/*
 * Checks the started host end to end on a fake clock: a text typed into the page gets its scripted
 * reply and outlives a restart, and a test can override a game answer and slow a brain method.
 */
import { expect, it } from 'vitest';
import { CAST, delayBrain, fill, key, pass, read, SORA, screen, startHost, tap, until } from '.';

const settings = { tourSeen: true };

it('carries a text from the page to the AI service and back, and keeps it over a restart', async () => {
  const host = await startHost({ settings });
  await host.openApp();
  expect([screen(), read('#hub-name')]).toEqual(['hub', ['Mina Park']]);
  await tap('.hub2-tile[data-app="list"]');
  await tap('#thread-list .row', 'Sora');
  host.ai.next({ texts: ['noodles'] });
  key(await fill('#msg-input', 'Lunch?'), 'Enter');
  await until(() => read('#msgs .bubble').includes('noodles'));
  localStorage.setItem('kept', 'yes');
  await pass(2000);

  // The restart copies `localStorage` as it stands now but makes a new AI script, so the empty
  // `reply` list below means that the kept chat set off no new request.
  const { globals, ai } = await host.restart();
  expect(globals.HalcyraHost.threads.get(SORA)?.msgs.map(({ t }) => t)).toContain('noodles');
  expect([localStorage.getItem('kept'), ai.requests('reply')]).toEqual(['yes', []]);
});

it('lets a test answer for the game and hold the brain up', async () => {
  const host = await startHost({ settings, answers: { 'entity.get_possessed': { entity_id: CAST.spouse } } });
  await host.openApp();
  expect(read('#hub-name')).toEqual(['Jun Park']);

  delayBrain('HalcyraChat', 'context', 40_000);
  host.globals.HalcyraHost.threads.send(SORA, 'Are you there?');
  // One second short of the 40 that `context` is held back, so no request may have gone out.
  await pass(39_000);
  expect(host.ai.requests('reply')).toEqual([]);
  await until(() => host.ai.requests('reply').length);
});
