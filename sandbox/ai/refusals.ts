export interface Refusal {
  status: number;
  /** A text is sent as it stands, anything else as JSON. */
  body?: unknown;
  headers?: Record<string, string>;
}

/** Short enough for somebody in the sandbox to see the limit end. */
const LIMIT_S = 120;

const refusal = (status: number, type: string, message: string, more?: object): Refusal => ({
  status,
  body: { error: { type, message, code: String(status), ...more } },
});

/** The ways in which the maker's service turns a request down. */
export const REFUSALS = {
  key: refusal(401, 'auth_error', 'Invalid key.'),
  allowance: refusal(403, 'budget_exceeded', 'The budget of this key has been used up.'),
  denied: refusal(403, 'auth_error', 'This key is blocked.'),
  model: refusal(403, 'team_model_access_denied', 'This key is not allowed to access model.'),
  brief: refusal(429, 'throttling_error', 'Rate limit exceeded.'),
  requestRate: refusal(429, 'throttling_error', 'Rate limit exceeded. Limit type: requests.'),
  dailyLimit: refusal(429, 'daily_message_limit', `The next message frees up in ${LIMIT_S / 60} minutes.`, {
    resets_in_s: LIMIT_S,
  }),
  autoLimit: refusal(429, 'auto_limit', 'No more texts of their own for now.'),
  playerLimit: refusal(429, 'auto_limit', 'The player has no messages left.', {
    reason: 'player',
    resets_in_s: LIMIT_S,
  }),
  rerollLimit: refusal(429, 'reroll_limit', 'That reply has had all its tries.'),
  guard: refusal(400, 'content_guardrail', 'The request was stopped by the content guard.'),
  busy: refusal(503, 'service_unavailable', 'No model is free.'),
  outage: { status: 502, body: '<html><body><h1>502 Bad Gateway</h1></body></html>' },
  malformed: refusal(400, 'invalid_request_error', 'The body is not a chat request.'),
} satisfies Record<string, Refusal>;

export type RefusalName = keyof typeof REFUSALS;
