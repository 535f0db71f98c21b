import type { Plugin } from 'vite';

export interface BuildMode {
  /** False for a developer copy. */
  shipping: boolean;
  edition: 'full' | 'qb';
}

/** A misspelt value must not quietly build something else. */
function choice<Value extends string>(name: string, values: readonly [usual: Value, ...Value[]]): Value {
  const asked = process.env[name] || values[0];
  const value = values.find((one) => one === asked);
  if (!value) throw new Error(`${name} is "${asked}". It can be ${values.join(' or ')}.`);
  return value;
}

/** The shipped full edition, unless `chosen` or else the environment says otherwise. */
export const buildMode = (chosen: Partial<BuildMode> = {}): BuildMode => ({
  shipping: chosen.shipping ?? choice('NIMBLA_SHIPPING', ['true', 'false']) === 'true',
  edition: chosen.edition ?? choice('NIMBLA_EDITION', ['full', 'qb']),
});

/** The words with which markup and styles ask for one kind of build. */
const CONDITIONS: Record<string, (mode: BuildMode) => boolean> = {
  shipping: ({ shipping }) => shipping,
  developer: ({ shipping }) => !shipping,
  full: ({ edition }) => edition === 'full',
  qb: ({ edition }) => edition === 'qb',
};

export function holds(condition: string, mode: BuildMode): boolean {
  const test = CONDITIONS[condition];
  if (!test) throw new Error(`"${condition}" is no kind of build: ${Object.keys(CONDITIONS).join(', ')}.`);
  return test(mode);
}

const CSS_CONDITION = /^\(--([\w-]+)\)$/;

/**
 * Makes constants of `SHIPPING` and `EDITION`, so that code behind them is dropped. Styles follow suit with
 * `@import "./x.css" (--developer);` or `@media (--qb) { … }`.
 */
export const modeConstants = (mode: BuildMode): Plugin => ({
  name: 'nimbla-build-mode',
  config: () => ({
    define: {
      'import.meta.env.NIMBLA_SHIPPING': JSON.stringify(String(mode.shipping)),
      'import.meta.env.NIMBLA_EDITION': JSON.stringify(mode.edition),
    },
    css: {
      postcss: {
        plugins: [
          {
            postcssPlugin: 'nimbla-build-mode',
            AtRule: {
              media(rule) {
                const condition = rule.params.match(CSS_CONDITION)?.[1];
                if (condition) rule.replaceWith(holds(condition, mode) ? (rule.nodes ?? []) : []);
              },
            },
          },
        ],
      },
    },
  }),
});
