import { hub } from '../core/hub';
import { toast } from '../core/toast';
import { html } from '../kit/index';

export async function clipboard(text: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
    toast('Copié.');
  } catch {
    hub.modal(
      'Copier ce code',
      html`<code class="selectable">${text}</code><p>Maintenez le texte pour le sélectionner et le copier.</p>`,
    );
  }
}
