/** Calls back when the page shows something else than the table: what lay over it has no place any more. */
export function whenTableLeft(clean: () => void): void {
  new MutationObserver(() => {
    if (document.body.dataset.route !== 'game') clean();
  }).observe(document.body, { attributeFilter: ['data-route'] });
}
