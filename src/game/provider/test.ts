import { requestUrl } from '../../ai/providers/wire';
import { testModel } from '../../ai/setup/connection-test';
import { setText } from '../../core/basics/dom';
import { log } from '../../core/log';
import type { Settings } from '../../core/records/settings-record';
import { inSeconds } from '../../screens/provider/words';

type Say = (words: string, look?: 'good' | 'bad' | 'busy') => void;

/** One test at a time, across every Test button of the screen. */
let underWay: { connection: string; end(): void } | null = null;

/** Another provider is in use, which the answer would not be about. */
export const dropTest = (): void => underWay?.end();

/**
 * Sends one tiny message as a real chat would, and says how it went. It saves nothing. A server that hangs
 * keeps nobody from testing another connection: that test takes the place of the one before.
 */
export async function runTest(cfg: Settings, say: Say, buttonWords: HTMLElement): Promise<void> {
  const connection = JSON.stringify(cfg);
  if (underWay?.connection === connection) return;
  underWay?.end();
  const test = {
    connection,
    end() {
      underWay = null;
      setText(buttonWords, 'Test connection');
      say('');
    },
  };
  underWay = test;
  setText(buttonWords, 'Testing...');
  say(`Testing ${cfg.model || 'the model'}...`, 'busy');
  const { ok, reply, ms, why, host, kind } = await testModel(cfg);
  log.info('settings', `model test ${ok ? 'worked' : 'failed'}`, {
    host,
    kind,
    request_url: cfg.url ? requestUrl(cfg) : '',
    model: cfg.model,
    ms,
    key_set: Boolean(cfg.key),
  });
  if (underWay !== test) return;
  test.end();
  const where = host && ` (${host})`;
  if (ok) say(`Working. ${cfg.model || 'It'} answered in ${inSeconds(ms)} s${where}: "${reply}"`, 'good');
  else say(`Test failed${where}. ${why}`, 'bad');
}
