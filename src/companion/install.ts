/*
 * Ties the phone companion to the shared code: it binds the session handler, publishes the phone's
 * API and answers the neighbours' questions from `services`. Each answer looks its service up when
 * asked, not at installation.
 */
import { neighbours } from '../chrome/neighbours';
import { door } from '../core/door';
import { publish, services } from '../core/services';
import { phoneApi } from '../game/api/phone-api';
import { onSession } from './take-session';

export function installPhone(): void {
  door.session.bind(onSession);
  publish('HalcyraPhone', phoneApi);
  neighbours.join({
    replicaAiReady: () => services.HalcyraRemoteHost?.state?.aiReady,
    // With no link published, the game counts as online.
    gameOnline: () => services.HalcyraLink?.status().game ?? true,
    inCall: () => (services.HalcyraCall?._state?.().phase ?? 'idle') !== 'idle',
    previewProvider(mode) {
      services.HalcyraProviderPreview?.(mode);
      return services.HalcyraProviderPreview !== undefined;
    },
    setBackdrop: async (paint) => services.NimblaSpeech?.setBackdrop?.(paint),
    getInsets: async () => (await services.NimblaSpeech?.getInsets?.()) ?? null,
  });
}
