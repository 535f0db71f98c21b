/*
 * Checks the model list and the connection test against a fake HTTP layer. Most tests start a call
 * without awaiting it, answer or fail the first fake request by hand, and only then await the
 * result. The first group covers the address asked, the reading of different list shapes and the
 * words for failures; the second covers the outcome of `testModel`.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { type FakeHttp, fakeHttp } from '../../../tests/support/fake-http';
import type { Settings, WireKind } from '../../core/records/settings-record';
import { testModel } from './connection-test';
import { listModels, modelsRequest, parseModels } from './models';

const VERTEX = 'https://aiplatform.googleapis.com';
const local: Settings = { url: 'http://localhost:1234/v1', model: 'plain' };

let http: FakeHttp;
// A fresh fake for each test, so `http.at(0)` is the first request of that test.
beforeEach(() => {
  http = fakeHttp();
});

describe('the model list', () => {
  // A bare host gains the whole path, a full Anthropic messages address is cut back to its base
  // first, and a Vertex address loses its version and project path.
  it.each([
    ['https://a.example', 'https://a.example/v1/models'],
    ['https://api.anthropic.com/v1/messages', 'https://api.anthropic.com/v1/models?limit=1000'],
    [`${VERTEX}/v1/projects/p/locations/l`, `${VERTEX}/v1beta1/publishers/google/models?pageSize=200`],
  ])('of %s is asked at %s', (url, address) => expect(modelsRequest({ url }).url).toBe(address));

  // The rows cover duplicates, null and empty entries, sorting without regard to case, and models
  // that are not for chat. `nimbla-altavo` must survive although it begins much like the excluded
  // `auto` names. Text that is no JSON gives null, which differs from an empty list.
  it.each<[WireKind, unknown, string[] | null]>([
    ['openai', '["B-model","a-model","B-model",null,""]', ['a-model', 'B-model']],
    [
      'openai',
      { data: ['nimbla-chat', 'nimbla-summary', 'nimbla-tts-2', 'nimbla-altavo'].map((id) => ({ id })) },
      ['nimbla-altavo', 'nimbla-chat'],
    ],
    [
      'gemini',
      {
        models: [
          { name: 'models/gemini-2.5-flash' },
          { name: 'models/text-embedding-004' },
          { name: 'models/aqa', supportedGenerationMethods: [] },
        ],
      },
      ['gemini-2.5-flash'],
    ],
    [
      'gemini',
      {
        publisherModels: [
          { name: 'publishers/google/models/gemini-2.5-pro@001' },
          { name: 'publishers/google/models/veo' },
        ],
      },
      ['gemini-2.5-pro'],
    ],
    ['openai', '<html>', null],
  ])('of the %s kind is read from %j', (kind, body, ids) => expect(parseModels(body, kind)).toEqual(ids));

  // An empty list is a success for an ordinary provider but a failure for Vertex. The `length: 8`
  // is the number of suggested Vertex models and must follow that list. The 401 row also shows
  // that the provider's own message, with the key in it, stays out of the error.
  it.each<[string | undefined, number, unknown, object]>([
    [local.url, 200, { data: [] }, { ok: true, models: [] }],
    [local.url, 200, 'hello', { ok: false, error: 'Connected, but the provider sent no model list.' }],
    [
      local.url,
      401,
      { error: { code: 401, message: 'key sk-1' } },
      { error: 'The provider refused the key (HTTP 401).' },
    ],
    [
      local.url,
      500,
      { error: { status: 'INTERNAL' } },
      { error: 'The provider answered HTTP 500. Google says: INTERNAL.' },
    ],
    [VERTEX, 401, 'CREDENTIALS_MISSING', { ok: true, suggested: true, models: { length: 8 } }],
    [VERTEX, 200, { models: [] }, { ok: false, error: expect.stringContaining('Type the model name') }],
  ])('from %s answering %i %j', async (url, status, body, result) => {
    // Not awaited here: the promise can settle only after the next line has answered the request.
    const list = listModels({ url });
    await http.at(0).answer(status, body);
    expect(await list).toMatchObject({ status, ...result });
  });

  it('has words for no answer, and takes only the first outcome', async () => {
    const list = listModels(local);
    await http.at(0).fail('ontimeout');
    // This answer comes after the timeout and must change nothing, neither the models nor the
    // status.
    await http.at(0).answer(200, ['late']);
    expect(await list).toEqual({ ok: false, models: [], error: 'localhost:1234 took too long to answer.' });
    expect(await listModels(local, () => JSON.parse(''))).toMatchObject({
      error: 'Could not start the request.',
    });
  });
});

describe('the connection test', () => {
  it('gives the reply on one line', async () => {
    const test = testModel(local);
    // Checked before anything is awaited, so the request has to leave during the call to
    // `testModel` itself.
    expect(http.at(0)).toMatchObject({ timeout: 30_000, body: { stream: true, max_tokens: 40 } });
    await http.at(0).reply('  Hi  there.\nAll good. ');
    expect(await test).toEqual({
      ok: true,
      reply: 'Hi there. All good.',
      why: '',
      ms: 0,
      host: 'localhost:1234',
      kind: 'openai',
    });
  });

  // A model name of one blank counts as no model.
  it.each<[Settings, string]>([
    [{}, 'Add an API base URL first.'],
    [{ url: 'https://api.openai.com', model: ' ' }, 'Pick or type a model first.'],
    [{ ...local, provider: 'cloud', cloud: { key: 'k' } }, 'Nimbla AI needs a key first.'],
  ])('is refused for %j', async (cfg, why) => expect(await testModel(cfg)).toMatchObject({ ok: false, why }));

  // With `timeoutS: 5` the message names 10 seconds, so the number shown is the wait really used
  // and not the raw setting. The two 401 rows differ only in the key, and each gets its own
  // advice.
  it.each<[Settings, number, string]>([
    [{ timeoutS: 5 }, 0, 'localhost:1234 took too long to answer (over 10 seconds). A model on your PC'],
    [{}, 401, 'no key was sent'],
    [{ key: 'k' }, 401, 'Check it in Settings'],
    [{}, 422, 'refused the test (HTTP 422)'],
    [{}, 200, 'answered with nothing'],
  ])('with %j words the status %i', async (cfg, status, why) => {
    const test = testModel({ ...local, ...cfg });
    // Status 0 does two jobs: it selects the timeout here, and it is the status expected when no
    // answer came.
    await (status ? http.at(0).answer(status) : http.at(0).fail('ontimeout'));
    expect(await test).toMatchObject({ ok: false, status, why: expect.stringContaining(why) });
  });
});
