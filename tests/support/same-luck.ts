import { beforeEach } from 'vitest';
import { seededRnd } from '../../src/chatkit/style/random';

// Pauses, habits and ids are drawn by chance. With the same draws every time, a test that fails once fails again.
Math.random = seededRnd('the top of a file');
beforeEach(({ task }) => {
  Math.random = seededRnd(task.name);
});
