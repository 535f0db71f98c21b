/*
 * Holds the routes of the status page and of the website. The status routes read the service's
 * health at each request and take their words from the same headlines, so the data and the page
 * agree. The website's pages are fixed text that ignores the call, and the photo page does its
 * work in the visitor's browser.
 */
import { ok, page, type Routes } from './route';

/**
 * The keys are the possible values of health, so a new value needs its headline here.
 */
const HEADLINES = {
  ok: 'All systems working',
  down: 'Nimbla AI is down',
  maint: 'Nimbla AI is down for maintenance',
};
/**
 * Half an hour, counted from each request, so the announced end keeps moving ahead.
 */
const MAINTENANCE_MS = 1_800_000;

/**
 * The maintenance entry exists only in that state, since spreading false adds nothing. Only the
 * first component follows the health; the other two stay up.
 */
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

/** The middle square of a picture, small enough for a photo code. */
const PHOTO_STUDIO = `<p>Choose a picture, then paste its code into the game.</p>
  <input id="file" type="file" accept="image/*" aria-label="Picture" style="font: inherit; letter-spacing: 0">
  <button id="copy" hidden>Copy code</button><p id="note" role="status"></p>
  <script type="module">
    const [file, copy, note] = ['file', 'copy', 'note'].map((id) => document.getElementById(id));
    const canvas = Object.assign(document.createElement('canvas'), { width: 160, height: 160 });
    file.onchange = async () => {
      const picture = await createImageBitmap(file.files[0]).catch(() => null);
      copy.hidden = !picture;
      note.textContent = picture ? '' : 'That is not a picture.';
      if (!picture) return;
      const side = Math.min(picture.width, picture.height);
      const [left, top] = [picture.width, picture.height].map((length) => (length - side) / 2);
      const pen = canvas.getContext('2d');
      pen.reset();
      pen.drawImage(picture, left, top, side, side, 0, 0, canvas.width, canvas.height);
    };
    copy.onclick = async () => {
      const code = 'nimbla-photo:1:' + canvas.toDataURL('image/jpeg', 0.8).split(',')[1];
      note.textContent = await navigator.clipboard.writeText(code).then(() => 'Copied.', () => 'Could not copy it.');
    };
  </script>`;

/**
 * Paths are matched whole, so the closing slash counts. In the photo page a picture of 400 by 300
 * gives a side of 300, cut 50 from the left and 0 from the top, then scaled to 160 by 160.
 */
export const WEBSITE: Routes = {
  'GET /photos/': () => page('Photo Studio', PHOTO_STUDIO),
  'GET /link-phone/': () =>
    page(
      'Link your phone',
      '<p>On the phone, open Settings &gt; Game link. Type its code into the game, under Settings &gt; Phone app.</p>',
    ),
  'GET /download/': () => page('Get the phone app', '<p>The sandbox has it built in.</p>'),
  'GET /patreon': () => page('Join Nimbla', "<p>Membership is a switch in the sandbox's drawer.</p>"),
};
