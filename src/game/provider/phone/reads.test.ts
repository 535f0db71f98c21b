/*
 * Checks which saved key providerModels sends along when a developer tries the cloud at another
 * address. The settings and the model request are mocked, so the test reads the key from the last
 * call.
 */
import { expect, it, vi } from 'vitest';
import { providerModels } from './reads';

/**
 * Vitest moves vi.mock above the imports, so what the mock factories use must be hoisted too.
 */
const { listModels, cfg } = vi.hoisted(() => {
  vi.stubEnv('NIMBLA_SHIPPING', 'false').stubGlobal('localStorage', { getItem: () => '1' });
  return {
    listModels: vi.fn(async (_: { key: string }) => ({ ok: true, models: [] })),
    cfg: { provider: '', url: 'https://home.test', key: 'own-key', cloud: { key: 'service-key' } },
  };
});
vi.mock('../../../ai/setup/models', () => ({ listModels }));
vi.mock('../../../core/settings', () => ({ sharedCfg: () => cfg }));

it.each([
  ['cloud', 'service-key'],
  ['own', ''],
])(
  "with %s in use, a developer's try of the service at another address carries the key %j",
  async (provider, key) => {
    // The mocked sharedCfg returns this same object, so the change is seen by the next call.
    cfg.provider = provider;
    await providerModels({ id: 'cloud', url: 'https://other.test' });
    expect(listModels.mock.lastCall?.[0].key).toBe(key);
  },
);
