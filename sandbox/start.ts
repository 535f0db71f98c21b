import { createServer } from 'vite';
import { LOOPBACK, sandboxConfig } from './server/config';

/** The browser keeps the sandbox's saves by address, so the same port is tried first every time. */
const USUAL_PORT = 5183;

const asked = process.env.PORT;
const server = await createServer({
  ...sandboxConfig(),
  server: { host: LOOPBACK, port: asked ? Number(asked) : USUAL_PORT, strictPort: Boolean(asked) },
});
await server.listen();

console.log('Nimbla is running in its simulated game. Open this address; Ctrl-C stops it.\n');
console.log(server.resolvedUrls?.local[0]);

process.once('SIGINT', async () => {
  await server.close();
  process.exit(0);
});
