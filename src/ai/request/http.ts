import type { HeaderSet } from '../providers/headers';

interface HttpRequest {
  url: string;
  headers: HeaderSet;
  /** Sent as JSON with a POST; without one the request is a GET. */
  body?: object;
  /** For a POST without a body. */
  method?: 'POST';
  /** For the whole request, so that a body that never ends runs into it too. */
  timeoutMs: number;
  onProgress?(bodySoFar: string): void;
}

export interface HttpAnswer {
  ended: 'answered';
  status: number;
  body: string;
  retryAfter: string | null;
}

export type HttpOutcome =
  HttpAnswer | { ended: 'network' | 'timeout' } | { ended: 'unstarted'; error: unknown };

/** The game's web view has no `fetch`. */
export type HttpMaker = () => XMLHttpRequest;

/** Without the halves of emoji that a text may hold: strict services refuse the whole body for one. */
export const bodyJson = (body: object): string =>
  JSON.stringify(body, (_, value: unknown) =>
    typeof value === 'string' ? value.replace(/\p{Surrogate}/gu, '') : value,
  );

export const isSuccess = (status: number): boolean => status >= 200 && status <= 299;

function answerOf(xhr: XMLHttpRequest): HttpAnswer {
  const retryAfter = isSuccess(xhr.status) ? null : xhr.getResponseHeader('Retry-After');
  return { ended: 'answered', status: xhr.status, body: xhr.responseText ?? '', retryAfter };
}

/** Never rejects, and only the first outcome counts. */
export function send(
  request: HttpRequest,
  make: HttpMaker = () => new XMLHttpRequest(),
): Promise<HttpOutcome> {
  const { url, headers, body, timeoutMs, onProgress } = request;
  return new Promise((settle) => {
    try {
      const xhr = make();
      xhr.open(request.method ?? (body ? 'POST' : 'GET'), url, true);
      xhr.timeout = timeoutMs;
      for (const [name, value] of Object.entries(headers)) xhr.setRequestHeader(name, value);
      if (onProgress) xhr.onprogress = () => onProgress(xhr.responseText ?? '');
      xhr.onload = () => settle(answerOf(xhr));
      xhr.ontimeout = () => settle({ ended: 'timeout' });
      xhr.onerror = () => settle({ ended: 'network' });
      xhr.onabort = () => settle({ ended: 'network' });
      xhr.send(body && bodyJson(body));
    } catch (error) {
      settle({ ended: 'unstarted', error });
    }
  });
}
