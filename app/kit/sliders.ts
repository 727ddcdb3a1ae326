/** Browsers don't paint a slider's track up to its value, so the styles read the share from `--fill`. */
function paint(slider: HTMLInputElement): void {
  const min = Number(slider.min || 0);
  const share = (slider.valueAsNumber - min) / (Number(slider.max || 100) - min);
  // The thumb is 24 px wide: its middle travels from 12 px to the width less 12 px.
  const fill = `calc(${12 - 24 * share}px + ${100 * share}%)`;
  if (slider.style.getPropertyValue('--fill') !== fill) slider.style.setProperty('--fill', fill);
}

const paintAll = () => document.querySelectorAll<HTMLInputElement>('input[type=range]').forEach(paint);

document.addEventListener('input', ({ target }) => {
  if (target instanceof HTMLInputElement && target.type === 'range') paint(target);
});
new MutationObserver(paintAll).observe(document, { childList: true, subtree: true });
paintAll();
