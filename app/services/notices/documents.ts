import type { ServiceDocument } from '../../../shared/protocol/notices';
import { legalScreen } from '../../account/documents';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { access } from '../../core/owner';
import { html, type Markup, pill } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { resting } from '../../kit/resting';
import { reloadService, reply, serviceStatus } from '../resources';

/** The documents of the game itself, and those that whoever runs the server has published. */
export function serviceLegal(): Markup {
  const documents = reply('documents')?.documents ?? [];
  return html`${legalScreen()}<section class="stack published-documents"><h2>Documents publiés par le service</h2>${serviceStatus()}${
    documents.length > 0
      ? html`<div class="rows">${documents.map(published)}</div>`
      : html`<p class="muted">Les versions publiées sur le serveur apparaîtront ici.</p>`
  }</section>`;
}

const published = ({ id, title, version, body, acceptedAt }: ServiceDocument) =>
  disclosure(
    `document-${id}`,
    `${title} · ${version}`,
    undefined,
    html`<p class="written">${body}</p><div>${
      acceptedAt
        ? pill('Version consultée et acceptée', 'good', 'check')
        : html`<button type="button" class="btn" data-document-accept="${id}">J’ai lu et j’accepte cette version</button>`
    }</div>`,
  );

registerControls({
  documentAccept: (id, control) =>
    resting(control, async () => {
      await access();
      // Refused is what has changed since it was read: the new text is fetched in that case too.
      await api('/v1/documents/accept', 'POST', { id }).finally(reloadService);
    }),
});
