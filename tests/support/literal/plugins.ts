import { only } from './only';

type Plugins = Record<string, object>;
type Method = (...args: unknown[]) => unknown;

const SPEAK = 'url voice provider model callId sentences speeds pitches volumes moods speed';
const SPOKEN = 'failed played status retry limit resets_at limit_minutes timing';
const TAPPED = 'key app other zoi msg';

/** What each method takes and answers, by name. One without an answer may refuse, but never says that it is done. */
const METHODS: Record<string, [takes: string, answers?: string]> = {
  linkSecretGet: ['', 'value'],
  linkSecretSet: ['value', ''],
  linkSecretClear: ['', ''],
  keyStatus: ['slot', 'set'],
  keySet: ['value slot', ''],
  keyClear: ['slot', ''],
  keyCopy: ['from to', ''],
  voicesList: ['kind url', 'status body'],
  apiCall: ['method url json', 'status body'],
  getInsets: ['', 'barTop top barBottom gapBottom full'],
  setBackdrop: ['colors ms'],
  openUrl: ['url'],

  available: ['', 'available'],
  start: ['language quiet'],
  stop: [''],
  cancel: [''],
  recStart: ['', ''],
  recStop: ['url model slot language', 'skipped status text'],
  recCancel: [''],
  speak: ['text language', ''],
  speakRemote: [SPEAK, SPOKEN],
  speakStream: [SPEAK, SPOKEN],
  speakLive: [SPEAK, SPOKEN],
  speakLiveAdd: ['text speed pitch volume mood'],
  speakLiveEnd: [''],
  hush: [''],
  chatStream: ['url json', 'status text aborted blocked'],
  chatAbort: [''],
  toneStart: ['kind ms'],
  toneStop: [''],

  notify: [`${TAPPED} title text unread`],
  launch: ['', TAPPED],
  permission: [''],
  clear: ['key'],
  clearAll: [''],
  keepAlive: ['on'],
  batterySettings: [''],
};

/** What each event tells. */
const EVENTS: Record<string, string> = {
  ready: '',
  partial: 'text',
  final: 'text',
  error: 'code',
  end: '',
  chatDelta: 'text',
  open: TAPPED,
};

/**
 * The same plugins, held to their word: they offer, take and tell only what is promised. A call without an answer
 * never settles unless it is refused, and speech that is hushed ends in a refusal.
 */
export function literalPlugins(plugins: Plugins): Plugins {
  const speaking = new Set<(refusal: Error) => void>();
  const untilHushed = (work: unknown) =>
    Promise.race([work, new Promise((_, refuse) => speaking.add(refuse))]);

  const literal = (plugin: object) =>
    new Proxy(plugin, {
      get(_, name: string) {
        const method = Reflect.get(plugin, name) as Method | undefined;
        const [takes, answers] = METHODS[name] ?? [];
        if (!method) return undefined;
        if (name === 'addListener')
          return (event: string, listener: Method) =>
            void method(event, (detail: unknown) => listener(only(EVENTS[event] ?? '', detail)));
        if (takes === undefined) return undefined;
        return async (argument: unknown) => {
          if (name === 'hush') for (const refuse of speaking) refuse(new Error('hushed'));
          const work = method(only(takes, argument));
          const answer = await (answers === SPOKEN ? untilHushed(work) : work);
          return answers === undefined ? new Promise(() => {}) : only(answers, answer);
        };
      },
    });
  return Object.fromEntries(Object.entries(plugins).map(([name, plugin]) => [name, literal(plugin)]));
}
