import { onClick } from './clicks';
import { onChange, onInput, onSubmit } from './forms';

/** From then on everything that features have registered for their controls counts. */
export function listenToControls(): void {
  document.addEventListener('click', onClick);
  document.addEventListener('submit', onSubmit);
  document.addEventListener('change', onChange);
  document.addEventListener('input', onInput);
}
