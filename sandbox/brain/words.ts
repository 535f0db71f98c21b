type Piece = string | false | null | undefined;

export const lines = (...pieces: Piece[]): string => pieces.filter(Boolean).join('\n');

export const paragraphs = (...pieces: Piece[]): string => pieces.filter(Boolean).join('\n\n');

export const bullets = (items: Piece[]): string => lines(...items.map((item) => item && `- ${item}`));

/** A heading over its items; nothing when there are none. */
export const listed = (heading: string, items: Piece[]): string =>
  items.some(Boolean) ? lines(heading, bullets(items)) : '';

export const oneLine = (text: string): string => text.replace(/\s+/g, ' ').trim();

export const capital = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);

export const firstWord = (text: string): string => oneLine(text).split(' ')[0] ?? '';

const bareWords = (text: string): string => ` ${oneLine(text.toLowerCase().replace(/\P{L}+/gu, ' '))} `;

/** Whether a name stands in the text in words of its own, in any case. */
export const mentions = (text: string, name: string): boolean => bareWords(text).includes(bareWords(name));

export const clockLabel = ({ hour, minute }: { hour: number; minute: number }): string =>
  [hour, minute].map((part) => String(part).padStart(2, '0')).join(':');
