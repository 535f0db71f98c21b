/*
 * Boots the phone app as a side effect of being imported, with the flag module loaded first.
 */
import '../companion/flag';
import { bootPhone } from '../companion/boot';

bootPhone();
