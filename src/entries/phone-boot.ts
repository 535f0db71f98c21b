import '../phone/flag';
import { bootPhone } from '../phone/boot';

bootPhone();
