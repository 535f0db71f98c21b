/** What a page's words and buttons are like for somebody who reads it, or has it read out. Both run in the app's frame. */

export interface Reading {
  /** The element and its first words. */
  what: string;
  /** As `#rrggbb`, before any opacity. */
  colour: string;
  contrast: number;
}

/**
 * The contrast in that theme of every text that is laid out, scrolled away or not. Its ground is whatever its
 * ancestors paint, each gradient at its worst stop. Whatever matches `skipped` is left out.
 */
export function readContrasts({ dark, skipped }: { dark: boolean; skipped: string }): Reading[] {
  document.documentElement.classList.toggle('hc-dark', dark);

  /** Red, green and blue from 0 to 1, already multiplied by the alpha that follows them. */
  type Paint = number[];
  const CLEAR = [0, 0, 0, 0];

  const paintsIn = (style: string): Paint[] =>
    (style.match(/rgba?\([^)]+\)/g) ?? []).map((colour) => {
      const [red = 0, green = 0, blue = 0, alpha = 1] = (colour.match(/[\d.]+/g) ?? []).map(Number);
      return [red, green, blue, 255].map((part) => (part / 255) * alpha);
    });
  const over = (top: Paint, under: Paint) =>
    top.map((part, at) => part + (under[at] ?? 0) * (1 - (top[3] ?? 0)));

  function luminance(paint: Paint): number {
    const [red = 0, green = 0, blue = 0] = paint.map((part) =>
      part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4,
    );
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
  }

  function contrastOf(element: Element, ink: Paint): number {
    // A pixel of a letter and one beside it, for each ground that they may lie on.
    let pairs = [[ink, CLEAR]];
    for (let at: Element | null = element; at; at = at.parentElement) {
      const { backgroundImage, backgroundColor, opacity } = getComputedStyle(at);
      for (const stops of [backgroundImage, backgroundColor].map(paintsIn))
        if (stops.length && pairs.some(([, ground]) => (ground?.[3] ?? 0) < 1))
          pairs = pairs.flatMap((pair) => stops.map((stop) => pair.map((paint) => over(paint, stop))));
      pairs = pairs.map((pair) => pair.map((paint) => paint.map((part) => part * Number(opacity))));
    }
    const lights = pairs.map((pair) => pair.map((paint) => luminance(paint) + 0.05));
    return Math.min(...lights.map((light) => Math.max(...light) / Math.min(...light)));
  }

  function wordsOf(element: Element): string {
    if (element.matches('textarea, input:not([type=range])')) return (element as HTMLInputElement).value;
    const own = [...element.childNodes].filter((node) => node instanceof Text);
    return own.map((node) => node.data).join('');
  }

  return [...document.body.querySelectorAll('*')].flatMap((element) => {
    const written = wordsOf(element).trim();
    const words = written || element.getAttribute('placeholder') || '';
    const shows = element.checkVisibility({ visibilityProperty: true, opacityProperty: true });
    if (!shows || !/[\p{L}\p{N}]/u.test(words) || element.closest(skipped)) return [];
    const [ink = CLEAR] = paintsIn(getComputedStyle(element, written ? null : '::placeholder').color);
    if (!ink[3]) return [];
    const hex = ink.slice(0, 3).map((part) => (256 + Math.round(part * 255)).toString(16).slice(1));
    return {
      what: `${element.id || element.className || element.localName} "${words.slice(0, 24)}"`,
      colour: `#${hex.join('')}`,
      contrast: Math.floor(contrastOf(element, ink) * 100) / 100,
    };
  });
}

/** The controls that show, and for which a screen reader would have no word. */
export function namelessControls(): string[] {
  const nameOf = (control: HTMLInputElement) => [
    control.textContent,
    control.title,
    control.placeholder,
    control.ariaLabel,
    document.getElementById(control.getAttribute('aria-labelledby') ?? '')?.textContent,
    ...[...(control.labels ?? [])].map((label) => label.textContent),
    ...[...control.querySelectorAll('img')].map((image) => image.alt),
  ];
  return [...document.querySelectorAll<HTMLInputElement>('button, [role=button], input, textarea')]
    .filter((control) => control.checkVisibility({ visibilityProperty: true }))
    .filter((control) => !/[\p{L}\p{N}]/u.test(nameOf(control).join('')))
    .map((control) => `${control.localName} ${control.id || control.className}`);
}
