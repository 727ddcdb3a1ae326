import { spaced } from './typography';

/** Longer than anybody needs to read a sentence out; nobody meets it on the page afterwards. */
const KEPT_FOR = 10_000;

/** Tells those who listen to the page what the others see at a glance. It is said once, after what is being said. */
export function sayAloud(text: string): void {
  const line = document.createElement('p');
  line.textContent = spaced(text.trim());
  document.getElementById('aloud')?.append(line);
  setTimeout(() => line.remove(), KEPT_FOR);
}
