/**
 * The rows of a long list, kept from one drawing to the next. A row is known by everything it shows, so
 * one that has not changed keeps its element: the page lays out only what differs, and a tap outlasts the drawing.
 */
export function keptRows<Row>() {
  let bySignature = new Map<string, HTMLElement>();
  let placed: readonly HTMLElement[] = [];

  function elementsFor(rows: readonly Row[], draw: (row: Row) => HTMLElement): HTMLElement[] {
    const earlier = bySignature;
    bySignature = new Map();
    return rows.map((row) => {
      const signature = JSON.stringify(row);
      const element = earlier.get(signature) ?? draw(row);
      earlier.delete(signature);
      bySignature.set(signature, element);
      return element;
    });
  }

  /** Whatever else stands in the box ends up after the rows. */
  function place(box: HTMLElement, elements: readonly HTMLElement[]): void {
    const staying = new Set(elements);
    for (const element of placed) if (!staying.has(element)) element.remove();
    placed = elements;
    let next = box.firstChild;
    for (const element of elements) {
      if (element === next) next = element.nextSibling;
      else box.insertBefore(element, next);
    }
  }

  /** For an element that was changed in place, and no longer shows what it was drawn from. */
  function forget(element: HTMLElement): void {
    for (const [signature, kept] of bySignature) if (kept === element) bySignature.delete(signature);
  }

  return { elementsFor, place, forget };
}

/** The same for a box that holds nothing but its rows. Gives the function that draws it. */
export function keptList<Row>(draw: (row: Row) => HTMLElement) {
  const kept = keptRows<Row>();
  return (box: HTMLElement, rows: readonly Row[]): void => {
    kept.place(box, kept.elementsFor(rows, draw));
    while (box.childNodes.length > rows.length) box.lastChild?.remove();
  };
}
