import { resolve } from 'node:path';
import { assemble } from '../../tools/pages';

/** Fills the test's document with the app's real markup. The test file needs `@vitest-environment happy-dom`. */
export function loadPage(host: 'game' | 'phone' = 'game'): void {
  document.documentElement.className = '';
  document.body.innerHTML = assemble(resolve('src', `${host}.html`)).replace(/^.*<body>|<script.*$/gs, '');
}
