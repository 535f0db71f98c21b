import { installScreens } from './screens';

installScreens();
