import type { Plugin } from 'vite';

/** The comments in the app's pages that stand for scripts which the game, or the phone, puts there. */
const SCRIPTS = {
  "<!-- the game's own UI-mod scripts -->": '/sandbox/host/index.ts',
  '<!-- the brain modules: with defer or type="module", or they run before the log -->':
    '/sandbox/brain/index.ts',
  "<!-- the phone's native side -->": '/sandbox/handset/native-side.ts',
};

export const MOD_SCRIPTS = Object.values(SCRIPTS);

export const withModScripts = (html: string): string =>
  Object.entries(SCRIPTS).reduce(
    (page, [marker, script]) => page.replace(marker, `<script type="module" src="${script}"></script>`),
    html,
  );

export const modScripts = (): Plugin => ({
  name: 'sandbox-mod-scripts',
  transformIndexHtml: { order: 'pre', handler: withModScripts },
});
