/** Every host name the AI client knows. A build sets the maker's own through the environment. */

export const MAKER_DOMAIN: string = import.meta.env?.VITE_MAKER_DOMAIN ?? 'nimbla.example';
/** Nimbla AI, the maker's AI service. */
export const CLIENT_HOST: string = import.meta.env?.VITE_CLIENT_HOST ?? `ai.${MAKER_DOMAIN}`;
export const SITE_URL = `https://${MAKER_DOMAIN}`;
export const PATREON_URL: string = import.meta.env?.VITE_PATREON_URL ?? `${SITE_URL}/patreon`;
export const STATUS_BASE = `https://status.${MAKER_DOMAIN}`;
/** The relay between the game and the phone app. */
export const PHONE_RELAY = `wss://link.${MAKER_DOMAIN}`;

export const GOOGLE_API_DOMAIN = 'googleapis.com';
export const VERTEX_LABEL = 'aiplatform';

export const HOSTS = {
  openai: 'api.openai.com',
  anthropic: 'api.anthropic.com',
  gemini: `generativelanguage.${GOOGLE_API_DOMAIN}`,
  vertex: `${VERTEX_LABEL}.${GOOGLE_API_DOMAIN}`,
  deepseek: 'api.deepseek.com',
  groq: 'api.groq.com',
  mistral: 'api.mistral.ai',
  xai: 'api.x.ai',
  together: 'api.together.xyz',
  openrouter: 'openrouter.ai',
  vercel: 'ai-gateway.vercel.sh',
  anyrouter: 'anyrouter.dev',
};
