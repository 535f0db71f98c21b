import type { PromptName, PromptText } from '../core/brain/prompts';
import { services } from '../core/services';

/** A prompt text by name. The wording is the brain's: without its prompts module every text is empty. */
export const T: PromptText = (name: PromptName, vars?: Record<string, string>) =>
  services.HalcyraPrompts?.t(name, vars) ?? '';

export type Piece = string | false | null | undefined;

/** The pieces that have something to say. */
export const present = (...pieces: Piece[]): string[] =>
  pieces.filter((piece): piece is string => Boolean(piece));

export const lines = (...pieces: Piece[]): string => present(...pieces).join('\n');

export const paragraphs = (...pieces: Piece[]): string => present(...pieces).join('\n\n');

export const bullets = (items: readonly string[]): string => items.map((item) => `- ${item}`).join('\n');

export const quotedList = (texts: readonly string[]): string => texts.map((text) => `“${text}”`).join(' ; ');
