import { host } from '../../ai/providers/providers';
import { setStatus } from '../../chrome/kit/states';
import { nav } from '../../chrome/nav';
import { defineScreen, type ScreenName } from '../../chrome/screens';
import { BUILD_NO, VERSION } from '../../core/build';
import { copyText } from '../../core/command';
import { $, setText } from '../../core/dom';
import { log } from '../../core/log';
import { sharedCfg } from '../../core/settings';

const LOG_COPY_MAX = 40_000;

function providerName(): string {
  const { provider, url } = sharedCfg();
  if (provider === 'cloud') return 'Nimbla AI';
  return url ? host(url) : 'Not set up';
}

function renderSettings(): void {
  setText($('set-ai-value'), providerName());
  setText($('set-theme-value'), sharedCfg().theme === 'dark' ? 'Dark' : 'Light');
  setText($('set-version'), `${VERSION} · build ${BUILD_NO}`);
}

async function copyLog(head: string): Promise<void> {
  log.info('log', 'Player copied the log');
  await copyText({ text: head + log.text(LOG_COPY_MAX) }).then(
    () => setStatus($('log-status'), 'Log copied. Paste it into a message to send it.', 'good'),
    () => setStatus($('log-status'), 'Could not copy the log. Try again.', 'bad'),
  );
}

export function installSettings(logHead = (): string => ''): void {
  defineScreen({ name: 'settings', onShow: () => setStatus($('log-status'), ''), redraw: renderSettings });
  defineScreen({ name: 'ai', depth: 2, redraw: () => setText($('ai-now'), providerName()) });
  for (const row of $('scr-settings').querySelectorAll<HTMLElement>('[data-go]')) {
    row.addEventListener('click', () => nav(row.dataset.go as ScreenName));
  }
  $('log-copy').addEventListener('click', () => copyLog(logHead()));
}
