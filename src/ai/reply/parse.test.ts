/*
 * Feeds raw model answers to the reply parser and checks the status, texts and thought that come
 * out. The tables run from valid JSON through broken but repairable JSON to plain prose, then
 * cover narrated actions. The last cases must throw, because their JSON can be neither repaired
 * nor shown.
 */
import { expect, it, vi } from 'vitest';
import { log } from '../../core/log';
import { parseReply } from './parse';

// Texts outweigh the status: in the row with three objects, "a" and "b" are kept although the
// middle one says "unread". The braces inside its first string do not split it. In the "react"
// row, the colon after that string marks a field's name and ends the list. Nine texts are cut to
// eight.
it.each<[string | undefined, string, string[], string?]>([
  [
    '{"status":"reply","texts":["hey","*waves* see you"],"thought":" hm "}',
    'reply',
    ['hey', 'see you'],
    'hm',
  ],
  ['{"texts":"","text":"see you at 8"}', 'reply', ['see you at 8']],
  ['{"texts":[{"text":"hello"}, 5, null, ["x"], true, "  "]}', 'reply', ['hello', '5']],
  ['{"status":"read","texts":["ok"]}', 'reply', ['ok']],
  ['{"status":"UNREAD","texts":["ok"]}', 'unread', []],
  ['{"status":"Sleeping","thought":{"mood":"low"}}', 'read', []],
  ['{"texts":["a"],"thought":false}', 'reply', ['a']],
  ['{"texts":[1,2,3,4,5,6,7,8,9]}', 'reply', [...'12345678']],
  ['Here you go:\n```json\n{"texts":["a"]}\n```', 'reply', ['a']],
  ['{"texts":["a \\"}{"]} {"status":"unread","thought":"x"}{"texts":["b"}', 'reply', ['a "}{', 'b'], 'x'],
  ['{"status":"read"} {"status":"unread"}', 'unread', []],
  ['{"texts":["a","b"},"thought":"x"}', 'reply', ['a', 'b'], 'x'],
  ['{"texts":["hi", "react":"love"}', 'reply', ['hi']],
  ['{"texts":["a]"] "b"', 'reply', ['a]']],
  ['{"thought":"x","texts":["it\\\'s \\"on\\"\\nok","cut o', 'reply', ['it\\\'s "on"\nok'], 'x'],
  ['{"status":"unread", "texts": [', 'unread', []],
  ['sure, see you then *smiles*', 'reply', ['sure, see you then *smiles*']],
  ['I {love} you', 'reply', ['I {love} you']],
  ['{sighs} fine: you win', 'reply', ['{sighs} fine: you win']],
  ['{"status":"reply","texts":[]}', 'read', []],
  [
    '{"texts":["Hast du „Dark" gesehen?","komm vorbei"]}',
    'reply',
    ['Hast du „Dark“ gesehen?', 'komm vorbei'],
  ],
  ['{"texts":["To „Wiedźmin"","ok"],"thought":"„tak"}', 'reply', ['To „Wiedźmin“', 'ok'], '„tak'],
  ['{"texts":["Il a dit "non" hier","他说："不行""]}', 'reply', ['Il a dit "non" hier', '他说："不行"']],
  ['{"texts":["a" "b""c"]}', 'reply', ['a', 'b', 'c']],
  ['{"texts":["hey you"","she said "no""],"thought":"hm""}', 'reply', ['hey you', 'she said "no"'], 'hm'],
  ['```json\n["hey","how are you?"]\n```', 'reply', ['hey', 'how are you?']],
  ['["sure"] ok', 'reply', ['["sure"] ok']],
  ['{"status"："reply"，"texts"：["7：30，好的"， "嗯"]}', 'reply', ['7：30，好的', '嗯']],
  ['他说："好的"，{笑}', 'reply', ['他说："好的"，{笑}']],
  ['<think>{"texts":["draft"]}</think>\n{"texts":["real"]}', 'reply', ['real']],
  ['hm <think>{"texts":["draft"]}</think>{"texts":["real"]}', 'reply', ['real']],
  ['{"texts":["I <think>hard</think> so"]}', 'reply', ['I <think>hard</think> so']],
  ['I <think> so', 'reply', ['I <think> so']],
  [undefined, 'reply', ['...']],
])('reads %s', (content, status, texts, thought = '') => {
  expect(parseReply(content)).toEqual({ status, texts, thought });
});

// One to three words stay when letters stand on both sides in the same line, so "*really*" stays
// and the four words about the floor go. "*sighs*" and "*nods*" each have an empty side.
// "*shrugs*" leaves nothing, so there is no first text.
it.each([
  ["it's *really* good", "it's *really* good"],
  ['well *looks at the floor* fine', 'well fine'],
  ['fine *sighs*\n*nods* ok', 'fine\nok'],
  ['**bold** move', '**bold** move'],
  ['*shrugs*', undefined],
  ['나는 *안* 갈 거야', '나는 *안* 갈 거야'],
  ['Я *не* приду', 'Я *не* приду'],
  ['você *não* entende', 'você *não* entende'],
  ['*한숨* 그래', '그래'],
  ['*Не* приду', '*Не* приду'],
  ['ありがとう(*^_^*)', 'ありがとう(*^_^*)'],
  ['see you at *8*', 'see you at *8*'],
  ['sh*t you are so f*cking late *sighs*', 'sh*t you are so f*cking late'],
])('takes the actions out of %j', (text, left) => {
  // Wrapped in JSON because an answer in plain prose keeps its actions.
  expect(parseReply(JSON.stringify({ text })).texts[0]).toBe(left);
});

// These open like an object, but no text can be picked out. In the last row the cut string never
// closes, and a "reply" status without texts counts as a loss, not as "read".
it.each([
  "{'status':'reply','texts':['hey'],'thought':'I hate him'}",
  '```json\n{\n  status: "reply", texts: ["hey"]\n}\n```',
  '{“status”: “reply”, “texts”: [“hey”]}',
  '{“status”：“reply”，“texts”：[“好的”]}',
  JSON.stringify(JSON.stringify({ status: 'reply', texts: ['hey'] }, null, 1)),
  '{"sta',
  '{',
  '{"status":"reply","texts":["see you at',
])('neither shows %j nor takes it for silence', (content) => {
  expect(() => parseReply(content)).toThrow(expect.objectContaining({ kind: 'bad-reply' }));
});

it('refuses JSON beyond repair, and keeps its words out of the log', () => {
  const logged = vi.spyOn(log, 'error');
  expect(() => parseReply('{"texts": ["a secr')).toThrow(expect.objectContaining({ kind: 'bad-reply' }));
  // The arguments must match exactly, so an added excerpt of the raw answer would fail here. Only
  // its length, 18 characters, is logged.
  expect(logged).toHaveBeenCalledWith('ai', 'reply was unreadable JSON; retrying', { chars: 18 });
});
