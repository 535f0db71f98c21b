/*
 * Passes the phone's requests about AI providers, the voice key, privacy, usage and strikes on to
 * the functions that the game's phone offers. A function that is absent makes `need` refuse with
 * "not_supported". Three of the provider calls have their result wrapped as `ok`; the others
 * answer with whatever the function returns.
 */
import { EDITION } from '../../../../src/core/build';
import { settings } from '../../settings/record';
import { type Answers, need, phone } from '../reach';

/** The screens check these arguments themselves. */
export const providerAnswers: Answers<`provider.${string}` | 'voice.key' | 'privacy' | 'usage' | 'strikes'> =
  {
    'provider.info': () => ({
      ...need(phone().providerInfo)(),
      edition: EDITION,
      keysPending: settings.keysPending(),
    }),
    'provider.use': ({ id }) => ({ ok: need(phone().providerUse)(id) }),
    'provider.model': ({ model }) => ({ ok: need(phone().providerSetModel)(model) }),
    'provider.delete': ({ id }) => ({ ok: need(phone().providerDelete)(id) }),
    'provider.models': (args) => need(phone().providerModels)(args),
    'provider.test': (args) => need(phone().providerTest)(args),
    'provider.cloudSave': (args) => need(phone().providerCloudSave)(args),
    'provider.savePreset': (args) => need(phone().providerSavePreset)(args),
    'provider.unlink': () => need(phone().providerUnlink)(),
    'voice.key': () => need(phone().voiceKey)(),
    // Only these two options are passed on; other fields of the request are dropped.
    privacy: ({ op, scope, clearLocal }) => need(phone().privacy)(op, { scope, clearLocal }),
    // `need` returns the bare function, so it runs without the phone as its `this`.
    usage: () => need(phone().usage)(),
    strikes: () => need(phone().strikes)(),
  };
