import type { ResultOf } from '../../../../src/companion/link/protocol/ops';
import { EDITION } from '../../../../src/core/build';
import { settings } from '../../settings/record';
import { type Answers, member, need, phone, text } from '../reach';

const account = (name: string, ...args: unknown[]) =>
  need(member<Promise<ResultOf<'privacy'>>>(phone(), name))(...args);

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
    'provider.unlink': () => account('providerUnlink'),
    'voice.key': () => need(phone().voiceKey)(),
    privacy: ({ op, scope, clearLocal }) => account('privacy', text(op), { scope, clearLocal }),
    usage: () => account('usage'),
    strikes: () => account('strikes'),
  };
