/** Runs in every frame of the browser, before the scripts of the surroundings. */
import { literalBrain } from './brain';
import { literalPlugins } from './plugins';
import { whenPublished } from './published';

if (location.pathname.endsWith('/game.html')) literalBrain();
whenPublished('NativeBridge', ({ plugins, ...bridge }) => ({
  ...bridge,
  plugins: plugins && literalPlugins({ ...plugins }),
}));
