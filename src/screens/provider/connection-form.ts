/** The Connection form of an own provider, as far as it is the same in both hosts. */
import { host } from '../../ai/providers/providers';
import type { Service } from '../../ai/providers/services';
import { setHint } from '../../chatkit/thread/composer/hints';
import { $, setHidden, setText } from '../../core/basics/dom';
import { serviceNow, showsAddress, showsTimeout, type Typed } from './connection';
import { pickService, urlAfterPick } from './services';
import { type Texts, typedBoxes } from './typed-boxes';

type Ids = Record<'kind' | 'url' | 'urlRow' | 'key' | 'timeout', string>;

export function connectionForm(ids: Ids, saved: () => Typed['saved']) {
  const boxes = typedBoxes();
  const box = $<HTMLInputElement>;
  let picked: Service | null = null;
  /** As of the last `show`. */
  let savedHost: string | undefined;

  const typed = (): Typed => ({ url: box(ids.url).value, picked, saved: saved() });
  const leadsTo = () => host(box(ids.url).value.trim()) || savedHost;
  const drawTimeoutRow = (): void => setHidden($(ids.timeout), !showsTimeout(typed()));

  function draw(): void {
    const { name, hint, url = '' } = serviceNow(typed());
    setText($(ids.kind), name);
    setHint(box(ids.url), hint ?? url);
    setHidden($(ids.urlRow), !showsAddress(typed()));
    drawTimeoutRow();
  }

  return {
    ...boxes,
    typed,
    drawTimeoutRow,
    show(now: Texts): void {
      const before = leadsTo();
      boxes.show(now);
      savedHost = saved()?.host;
      // A key that was typed without an address is for the saved one, and must not go to another.
      if (leadsTo() !== before) box(ids.key).value = boxes.stored(ids.key) ?? '';
      draw();
    },
    openServices(onPicked?: () => void): void {
      pickService(serviceNow(typed()), (service) => {
        picked = service;
        box(ids.url).value = urlAfterPick(service, box(ids.url).value);
        draw();
        onPicked?.();
      });
    },
    saved(sent?: Texts): void {
      boxes.saved(sent);
      picked = null;
    },
    drop(): void {
      boxes.drop();
      picked = null;
    },
  };
}
