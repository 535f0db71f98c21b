import './phone-boot';
import './log';
import { installScreens } from './screens';

installScreens();
