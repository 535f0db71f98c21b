import { ok, page, type Routes } from './route';

const HEADLINES = {
  ok: 'All systems working',
  down: 'Nimbla AI is down',
  maint: 'Nimbla AI is down for maintenance',
};
const MAINTENANCE_MS = 1_800_000;

export const STATUS_PAGE: Routes = {
  'GET /api': ({ books: { health } }) =>
    ok({
      overall: health,
      text: HEADLINES[health],
      updated: Date.now(),
      ...(health === 'maint' && {
        maintenance: { note: 'Moving to a bigger machine', until: Date.now() + MAINTENANCE_MS },
      }),
      comps: [
        { id: 'cloud', name: 'Nimbla AI', state: health === 'ok' ? 'up' : health },
        { id: 'link', name: 'Phone link', state: 'up' },
        { id: 'voice', name: 'Nimbla Voice', state: 'up' },
      ],
    }),
  'GET /': ({ books }) => page('Nimbla status', `<p>${HEADLINES[books.health]}</p>`),
};

export const WEBSITE: Routes = {
  'GET /link-phone/': () =>
    page(
      'Link your phone',
      '<p>On the phone, open Settings &gt; Game link. Type its code into the game, under Settings &gt; Phone app.</p>',
    ),
  'GET /download/': () => page('Get the phone app', '<p>The sandbox has it built in.</p>'),
  'GET /patreon': () => page('Join Nimbla', "<p>Membership is a switch in the sandbox's drawer.</p>"),
};
