/*
 * Checks how a typed address and the saved settings turn into a service, a wire kind, a chat
 * address, a key and a waiting time. The tables pass plain records to lookups that send nothing,
 * so the cases share no state and need no order. Many rows set a real host beside one that merely
 * resembles it, because the same kind of matching decides who is sent the service key. The maker's
 * rows are built from `CLIENT_HOST`, which a build may change.
 */
import { describe, expect, it } from 'vitest';
import type { Settings } from '../../core/records/settings-record';
import { CLIENT_HOST } from './hosts';
import { apiUrl, cloudKey, cloudModel, host, isLocalHost, kindOf, serviceFor, waitMs } from './providers';

it.each([
  [{ url: 'https://openrouter.ai/api/v1/' }, 'openrouter'],
  [{ url: 'https://openrouter.ai' }, 'openai-compatible'],
  [{ url: 'https://api.openai.com.evil.example' }, 'openai-compatible'],
  [{ url: 'http://localhost:11434' }, 'selfhosted'],
  [{ url: ' HTTP://localhost:11434/v1/chat/completions' }, 'ollama'],
  [{ host: 'api.anthropic.com' }, 'anthropic'],
  [{ kind: 'gemini' }, 'gemini'],
  [{ kind: 'openai' }, 'openai-compatible'],
  [{ url: 'https://proxy.example', kind: 'gemini' }, 'openai-compatible'],
])('%j is the service %s', (given, id) => expect(serviceFor(given).id).toBe(id));

// The address outranks the saved kind, which counts only where `kindForUrl` returns an empty
// string, as for a proxy or Anthropic's bare `/v1`. The `constructor` row needs the lookup to use
// own keys: an `in` test would find the inherited name and accept it.
it.each<[Settings, string]>([
  [{ url: 'https://generativelanguage.googleapis.com', kind: 'openai' }, 'gemini'],
  [{ url: 'https://generativelanguage.googleapis.com/v1beta/openai/', kind: 'gemini' }, 'openai'],
  [{ url: 'https://europe-west4-aiplatform.googleapis.com:443/v1' }, 'gemini'],
  [{ url: 'https://notaiplatform.googleapis.com' }, 'openai'],
  [{ url: 'https://api.anthropic.com/v1/messages?beta=true' }, 'anthropic'],
  [{ url: 'https://api.anthropic.com/v1', kind: 'gemini' }, 'gemini'],
  [{ url: 'https://api.anthropic.com/v1/chat/completions', kind: 'anthropic' }, 'openai'],
  [{ url: 'https://api.groq.com/openai/v1', kind: 'anthropic' }, 'openai'],
  [{ url: 'https://proxy.example', kind: 'anthropic' }, 'anthropic'],
  [{ url: 'https://proxy.example', kind: 'constructor' as 'openai' }, 'openai'],
  [{ url: 'https://api.anthropic.com', provider: 'cloud' }, 'openai'],
])('%j speaks %s', (cfg, kind) => expect(kindOf(cfg)).toBe(kind));

// `/v1` is added only when no version ends the path, so `/v1beta/openai` stays whole while a bare
// `/openai` gets one. The switch to https must stop at the end of the maker's host name, or the
// `.lan` server would be changed too.
it.each([
  ['https://a.example/', 'https://a.example/v1/chat/completions'],
  ['https://a.example/api/v2.1', 'https://a.example/api/v2.1/chat/completions'],
  ['https://a.example/v1beta/openai', 'https://a.example/v1beta/openai/chat/completions'],
  ['https://a.example/openai', 'https://a.example/openai/v1/chat/completions'],
  ['http://a.example/x/Chat/Completions', 'http://a.example/x/Chat/Completions'],
  [`http://${CLIENT_HOST}`, `https://${CLIENT_HOST}/v1/chat/completions`],
  [`http://${CLIENT_HOST}.lan`, `http://${CLIENT_HOST}.lan/v1/chat/completions`],
])('chats of %s go to %s', (url, address) => expect(apiUrl({ url })).toBe(address));

it('tells home hosts from the rest', () => {
  // 172.31 is the last private block of its range, so 172.32 stands among the hosts that are away.
  const home = ['localhost:1234', '127.0.0.1', '172.31.0.9', '192.168.1.2:80', '[::1]:5001', 'Box.LAN:8000'];
  const away = ['172.32.0.9', 'localhost.example', '10.0.0.1.example', 'lan', ''];
  expect([...home, ...away].filter(isLocalHost)).toEqual(home);
  // The user part ends at the last `@` before the first slash, so neither the one in the password
  // nor the one in the path may split the host off wrongly.
  expect(host('https://me:p@ss@box.lan:8000/a@b')).toBe('box.lan:8000');
});

describe("the maker's service", () => {
  it.each([
    [`https://${CLIENT_HOST}/v1`, true],
    [` ${CLIENT_HOST.toUpperCase()}`, true],
    [`https://${CLIENT_HOST}:8443`, false],
    [`https://evil.example//${CLIENT_HOST}/`, false],
    [`https://${CLIENT_HOST}.evil.example`, false],
    [`https://${CLIENT_HOST}@evil.example`, false],
  ])('at %s gets its key and its model: %s', (url, ours) => {
    const cfg = { url, cloud: { key: 'service-key' } };
    // Key and model are checked together, since `cloudKey` and `cloudModel` each test the address
    // on their own and must agree.
    expect([cloudKey(cfg), cloudModel(cfg, 'gpt')]).toEqual(
      ours ? ['service-key', 'nimbla-chat'] : ['', 'gpt'],
    );
  });

  // The address decides, even with `provider` set to `cloud`. In the second row the service key
  // sits in the player's own key field and is still withheld, because `cloudKey` compares the
  // values and not the fields they came from.
  it.each<[Settings, string]>([
    [{ url: 'https://own.example' }, ''],
    [{ url: 'https://own.example', key: 'service-key' }, ''],
    [{ url: 'https://own.example', key: 'mine' }, 'mine'],
    [{ url: 'https://own.example', key: '“mine”\u200b\n' }, 'mine'],
    [
      { url: 'https://dev.example', cloud: { url: 'https://dev.example', key: 'service-key' } },
      'service-key',
    ],
  ])('in use, but with the live connection %j, is sent the key "%s"', (live, key) => {
    expect(cloudKey({ provider: 'cloud', cloud: { key: 'service-key' }, ...live })).toBe(key);
  });

  it('waits the usual time, where an own provider waits its own within bounds', () => {
    // Rounding comes before the bounds: 59.6 becomes 60 s, 5 rises to 10 s and 5000 falls to 1800
    // s. Zero and undefined are no positive number, so the usual 7 ms comes back.
    expect([5, 59.6, 5000, 0, undefined].map((timeoutS) => waitMs({ timeoutS }, 7))).toEqual([
      10_000, 60_000, 1_800_000, 7, 7,
    ]);
    expect(waitMs({ provider: 'cloud', timeoutS: 60 }, 7)).toBe(7);
  });
});
