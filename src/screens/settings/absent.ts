/**
 * What other rooms ask of the settings screens and backups, none of which is built yet.
 * Each function gives the answer that its callers take as "nothing there".
 */

// What the paired phone's provider page asks of the game.
export const providerInfo = (): Record<string, unknown> => ({});
export const providerUse = (_id: string): boolean => false;
export const providerModels = async (_typed: unknown) => ({
  ok: false,
  models: [] as string[],
  current: '',
  error: 'Could not load the model list.',
});
export const providerTest = async (_typed: unknown) => ({
  ok: false,
  reply: '',
  ms: 0,
  why: 'The test did not go through.',
});
export const providerSave = (_typed: unknown) => ({ ok: false });
export const providerSavePreset = (_typed: unknown) => ({ ok: false });
export const providerCloudSave = (_typed: unknown) => ({ ok: false });
export const providerDelete = (_id: string): boolean => false;
export const providerSetModel = (_model: string): boolean => false;

declare module '../../core/services' {
  interface Services {
    /** Wakes the maker's service ahead of a request. */
    HalcyraWarm(why: string): unknown;
  }
}
