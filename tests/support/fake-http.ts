import { vi } from 'vitest';

/** A request as the code under test made it, with the levers that end it. */
export interface FakeRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  timeout: number;
  /** The text that was sent, and the same parsed. */
  sent: string;
  body: Record<string, unknown>;
  progress(bodySoFar: string): void;
  answer(status: number, body?: unknown, headers?: Record<string, string>): Promise<void>;
  /** Answers with an OpenAI-style reply. */
  reply(text: string): Promise<void>;
  fail(how: 'onerror' | 'ontimeout'): Promise<void>;
}

export interface FakeHttp {
  requests: FakeRequest[];
  /** The request of that number, counted back from the newest when negative. It must have been made. */
  at(index: number): FakeRequest;
}

type Handlers = Partial<Record<'onload' | 'onprogress' | 'onerror' | 'ontimeout', () => void>>;

function fakeXhr(requests: FakeRequest[]): object {
  const made = { method: '', url: '', headers: {} as Record<string, string> };
  let answerHeaders: Record<string, string> = {};

  async function fire(event: keyof Handlers): Promise<void> {
    xhr[event]?.();
    await vi.advanceTimersByTimeAsync(0);
  }

  const answer: FakeRequest['answer'] = (status, body = '', headers = {}) => {
    Object.assign(xhr, { status, responseText: typeof body === 'string' ? body : JSON.stringify(body) });
    answerHeaders = headers;
    return fire('onload');
  };

  const xhr = {
    ...({} as Handlers),
    timeout: 0,
    responseText: '',
    open: (method: string, url: string) => Object.assign(made, { method, url }),
    setRequestHeader: (name: string, value: string) => Object.assign(made.headers, { [name]: value }),
    getResponseHeader: (name: string) => answerHeaders[name] ?? null,
    send(sent = '{}'): void {
      requests.push({
        ...made,
        timeout: xhr.timeout,
        sent,
        body: JSON.parse(sent),
        progress(bodySoFar) {
          xhr.responseText = bodySoFar;
          xhr.onprogress?.();
        },
        answer,
        reply: (content) => answer(200, { choices: [{ message: { content } }] }),
        fail: fire,
      });
    },
  };
  return xhr;
}

/** Replaces the platform's HTTP client and its clock. */
export function fakeHttp(): FakeHttp {
  const requests: FakeRequest[] = [];
  vi.useFakeTimers();
  vi.stubGlobal('XMLHttpRequest', new Proxy(Object, { construct: () => fakeXhr(requests) }));
  return {
    requests,
    at(index) {
      const request = requests.at(index);
      if (!request) throw new Error(`no request ${index}: ${requests.length} were made`);
      return request;
    },
  };
}
