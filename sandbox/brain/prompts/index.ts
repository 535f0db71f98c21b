import type { PromptsBrain, PromptText } from '../../../src/core/brain/prompts';
import { TEXTS } from './texts';

const BY_NAME = new Map<string, string>(Object.entries(TEXTS));

/** In one pass, so that braces in somebody's own words stay as they are. */
const t = (name: string, vars: Record<string, string> = {}): string =>
  (BY_NAME.get(name) ?? '').replace(/\{(\w+)\}/g, (_, variable: string) => vars[variable] ?? '').trim();

export const T: PromptText = t;

export const prompts: PromptsBrain = { t, text: TEXTS };
