const NAMES = ['Busy', 'Expanded', 'Hidden', 'Invalid', 'Label', 'Pressed', 'Selected'];

/** Firefox knows these properties of elements only since autumn 2023; before, what they were told showed nowhere. */
for (const name of NAMES) {
  if (`aria${name}` in Element.prototype) continue;
  const attribute = `aria-${name.toLowerCase()}`;
  Object.defineProperty(Element.prototype, `aria${name}`, {
    get(this: Element) {
      return this.getAttribute(attribute);
    },
    set(this: Element, value: string | null) {
      if (value === null) this.removeAttribute(attribute);
      else this.setAttribute(attribute, value);
    },
  });
}

export {};
