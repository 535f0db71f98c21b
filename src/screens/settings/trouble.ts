import { setStatus } from '../../chrome/kit/states';
import { defineScreen } from '../../chrome/screens';
import { copyText } from '../../core/command';
import { $ } from '../../core/dom';
import { log } from '../../core/log';

const LOG_COPY_MAX = 40_000;

async function copyLog(head: string): Promise<void> {
  log.info('log', 'Player copied the log');
  await copyText({ text: head + log.text(LOG_COPY_MAX) }).then(
    () => setStatus($('log-status'), 'Log copied. Paste it into a message to send it.', 'good'),
    () => setStatus($('log-status'), 'Could not copy the log. Try again.', 'bad'),
  );
}

export function installTrouble(logHead = (): string => ''): void {
  defineScreen({ name: 'trouble', depth: 2, onShow: () => setStatus($('log-status'), '') });
  $('log-copy').addEventListener('click', () => copyLog(logHead()));
}
