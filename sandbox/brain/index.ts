import { gamePage } from '../host/game-page';
import { installBrain } from './install';

// Opened by itself, outside the game's page, the app is a plain preview without a brain.
if (gamePage()) installBrain();
