import { QB } from '../../core/build';
import { installMembership, membershipApi } from './membership/install';
import { installPastedKey, pastedKeyApi } from './pasted-key/install';

/** The full edition gets its service key by linking a membership; in the qb edition the player pastes one. */
export const installAccount = QB ? installPastedKey : installMembership;

/** The members of `HalcyraPhone` through which the phone app reaches the account. */
export const accountApi: typeof membershipApi = QB ? pastedKeyApi : membershipApi;
