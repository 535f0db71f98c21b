/**
 * The game's web view, for the app's frame in Chromium. It is not a full browser, and here it is no better than the
 * mod can count on. Call it before the page is opened.
 */
import type { BrowserContext } from 'playwright-core';

/** The layer gives way to every style of the app's own. */
const STYLES = `
  @layer view {
    body :not(script, p[cohinline] *) { display: block }
    b, strong, i, em { font: inherit }
  }
  *, ::before, ::after { animation-duration: 1ms !important; animation-iteration-count: 1 !important }
  ::placeholder { color: transparent !important }
`;
const DROPPED = /\b(?:calc|clamp|min|max)(?=\()|\bsticky\b/g;

/** Runs in every frame before its scripts. */
function behave(): void {
  if (window.name !== 'app') return;

  function misread(name: string, reading: (element: Element, size: number) => number): void {
    const owner = name in Element.prototype ? Element.prototype : HTMLElement.prototype;
    const { get } = Object.getOwnPropertyDescriptor(owner, name) ?? {};
    Reflect.defineProperty(owner, name, {
      get(this: Element) {
        return reading(this, get?.call(this));
      },
    });
  }
  // A text box that is being typed into says that it is hardly wide.
  for (const name of ['offsetWidth', 'clientWidth', 'scrollWidth'])
    misread(name, (element, width) =>
      element === document.activeElement && element.matches('input, textarea') ? 1 : width,
    );
  // A text that has just changed is as high as the one before.
  for (const name of ['offsetHeight', 'clientHeight', 'scrollHeight']) {
    const known = new WeakMap<Element, { text: string | null; height: number }>();
    misread(name, (element, height) => {
      const text = element.firstElementChild ? null : element.textContent;
      const before = known.get(element);
      if (!before || before.text === text) {
        known.set(element, { text, height });
        return height;
      }
      setTimeout(() => known.delete(element), 60);
      return before.height;
    });
  }

  // A part of a profile card that was hidden comes back as the last.
  const parts = '#pf-scroll > *, #pf-scroll > * > *, #pf-stand-bars > *';
  const hidden = new WeakSet<Element>();
  new MutationObserver((changes) => {
    for (const part of changes.map(({ target }) => target as Element).filter((one) => one.matches(parts)))
      if (getComputedStyle(part).display === 'none') hidden.add(part);
      else if (hidden.delete(part)) part.parentElement?.append(part);
  }).observe(document, { subtree: true, attributeFilter: ['class', 'style'] });

  // A Backspace is no input, and nothing can be clicked by script.
  const swallow = (event: Event) =>
    (event as InputEvent).inputType === 'deleteContentBackward' && event.stopImmediatePropagation();
  addEventListener('input', swallow, true);
  Reflect.deleteProperty(HTMLElement.prototype, 'click');
}

export async function literalWebView(context: BrowserContext): Promise<void> {
  await context.addInitScript(behave);
  await context.route('**/*.css', async (route) => {
    if (route.request().frame().name() !== 'app') return route.continue();
    const response = await route.fetch();
    const styles = (await response.text()).replace(DROPPED, 'dropped');
    await route.fulfill({ response, body: styles + STYLES });
  });
}
