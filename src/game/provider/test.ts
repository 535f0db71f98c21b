import { requestUrl } from '../../ai/providers/wire';
import { testModel } from '../../ai/setup/connection-test';
import { setText } from '../../core/basics/dom';
import { log } from '../../core/log';
import type { Settings } from '../../core/records/settings-record';
import { inSeconds } from '../../screens/provider/words';

/** One test at a time, across every Test button of the screen. */
let testing = false;

type Say = (words: string, look: 'good' | 'bad' | 'busy') => void;

/** Sends one tiny message as a real chat would, and says how it went. It saves nothing. */
export async function runTest(cfg: Settings, say: Say, buttonWords: HTMLElement): Promise<void> {
  if (testing) return;
  testing = true;
  setText(buttonWords, 'Testing...');
  say(`Testing ${cfg.model || 'the model'}...`, 'busy');
  const { ok, reply, ms, why, host, kind } = await testModel(cfg);
  testing = false;
  setText(buttonWords, 'Test connection');
  log.info('settings', `model test ${ok ? 'worked' : 'failed'}`, {
    host,
    kind,
    request_url: cfg.url ? requestUrl(cfg) : '',
    model: cfg.model,
    ms,
    key_set: Boolean(cfg.key),
  });
  const where = host && ` (${host})`;
  if (ok) say(`Working. ${cfg.model || 'It'} answered in ${inSeconds(ms)} s${where}: "${reply}"`, 'good');
  else say(`Test failed${where}. ${why}`, 'bad');
}
