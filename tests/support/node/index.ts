export * from '../cast';
export { brain, changeBrain, delayBrain, withBrain } from './brain';
export { startCompanion } from './companion';
export { chatOf, failWith, farGame, silence } from './far-game';
export { startHost } from './game-host';
export { fill, key, mouse, read, screen, shown, tap, WORD_LIST } from './page';
export { gameAlone, type Reply } from './simulated-game';
export { pass, settled, slowly, until } from './time';
