/** What a chat says under a text that will never arrive. */

export const BLOCKED_REASON = 'This person has blocked you.';
export const JAIL_REASON = 'This person is in jail right now.';
export const GONE_REASONS = [
  'This number is no longer in service.',
  'This number has been disconnected.',
  "The number you're texting can't be reached.",
] as const;
