/*
 * Copies a text and confirms it with a toast; when copyText reports no success, a dialog shows the
 * text for selecting by hand.
 */
import { copyText } from '../core/copy';
import { hub } from '../core/hub';
import { toast } from '../core/toast';
import { html } from '../kit/index';

export async function clipboard(text: string): Promise<void> {
  if (await copyText(text)) {
    toast('Copié.');
    return;
  }
  hub.modal(
    'Copier ce code',
    html`<code class="selectable">${text}</code><p>Maintenez le texte pour le sélectionner et le copier.</p>`,
  );
}
