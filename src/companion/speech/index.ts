import { services } from '../../core/services';
import { begin, cancel, finish } from './listening';
import { hush, speak } from './speaking/speak';
import { voiceState } from './state';

const Voice = Object.assign(voiceState, { begin, finish, cancel, speak, hush });

declare module '../../core/services' {
  interface Services {
    /** Outside code may listen and speak in place of ours. */
    HalcyraCallVoice: typeof Voice;
  }
}

/** Whoever listens and speaks on a call. */
export const voice = (): typeof Voice => services.HalcyraCallVoice ?? Voice;

export const voiceIsOurs = (): boolean => voice() === Voice;
