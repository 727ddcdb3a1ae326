/*
 * Builds the notifications page as markup from what is already held: the inbox reply, the release
 * notice and the settings. It sends no request and attaches no listener itself; its buttons carry
 * data attributes, those of an announcement with its id. Announcements and sanctions share one
 * entry layout and one list, while the unread figure comes from unreadIn and may exceed what is
 * listed. The page also draws before the inbox has arrived, with serviceStatus telling how the
 * load stands.
 */
import { validAnnouncementAction } from '../../../shared/announcement-action';
import type { Inbox, Sanction } from '../../../shared/protocol/notices';
import { state } from '../../core/state';
import { header, html, icon, iconButton, listRow, type Markup, pill, switchRow } from '../../kit';
import { disclosure, keptOpen } from '../../kit/disclosure';
import { moment } from '../../kit/moment';
import '../../online/players/actions';
import { socialNotificationsPanel } from '../../online/players/notices';
import { reply, serviceStatus } from '../resources';
import { releaseNoticeSection } from '../updates/release-notices';
import './actions';
import { announcementControls } from './permission';
import './notices.css';
import { sanctionTitle } from './sanctions';
import { unreadIn } from './unread';

/** Everything that the game and other players have to say to the player, in one place. */
export const renderNotifications = (): Markup =>
  html`<div class="notifications">${header(
    'Notifications',
    'Les nouvelles de votre jeu, au même endroit.',
    iconButton('Actualiser les notifications', 'refresh', html`data-service-refresh`),
  )}
<div class="screen-grid"><div class="stack">${announcements(reply('inbox'))}${socialNotificationsPanel()}${updates()}</div>
<aside class="stack"><div class="rows">${preferences()}</div><p class="notice">${icon('shield')}Les annonces attendent la fin de votre partie.</p></aside></div></div>`;

/** The page goes by these names too. */
export { renderNotifications as notificationsScreen, renderNotifications as serviceNotifications };

function announcements(inbox?: Inbox): Markup {
  const unread = unreadIn(inbox);
  const shown = inbox?.announcements.length ?? 0;
  // Sanctions follow the announcements and are left out of shown, so the hint at the foot compares
  // announcements alone.
  const entries = [
    ...(inbox?.announcements.map(announced) ?? []),
    ...(inbox?.sanctions.map(sanctioned) ?? []),
  ];
  // The empty state needs an inbox: without one, nobody knows yet whether there is anything to
  // read. The hint needs more unread messages than listed ones: 20 listed and 25 unread gives 20
  // of 25, while 20 listed and 3 unread gives no hint.
  return html`<section class="panel stitched stack announcements"><div class="section-title"><h2>Annonces du jeu</h2>${
    unread > 0 && pill(`${unread} non lue${unread > 1 ? 's' : ''}`, 'warn')
  }</div>${serviceStatus()}${entries.length > 0 ? html`<ul>${entries}</ul>` : inbox && nothingNew}${
    unread > shown &&
    shown > 0 &&
    html`<p class="muted">Les ${shown} annonces les plus récentes sont affichées sur ${unread}. Les suivantes apparaissent à mesure que vous marquez les messages comme lus.</p>`
  }</section>`;
}

const nothingNew = html`<div class="empty-state">${icon('bell')}<h3>Aucune annonce à lire</h3><p class="muted">Les annonces de Korvane apparaîtront ici.</p></div>`;

const entry = (symbol: string, content: Markup) =>
  html`<li><span class="notice-sign">${icon(symbol)}</span><div>${content}</div></li>`;

function announced({ id, title, body, action, publishedAt, isRead }: Inbox['announcements'][number]): Markup {
  // Without a valid action the entry keeps its text and only loses this button.
  const way = validAnnouncementAction(action);
  return entry(
    'bell',
    html`<small>${moment(publishedAt)}${!isRead && html` · <b>Non lue</b>`}</small><h3>${title}</h3><p class="written">${body}</p><div class="cluster">${
      way &&
      html`<button type="button" class="btn small" data-notification-action="${id}">${way.label}</button>`
    }${
      !isRead &&
      html`<button type="button" class="btn link small" data-notification-read="${id}">Marquer comme lue</button>`
    }</div>`,
  );
}

function sanctioned(sanction: Sanction): Markup {
  const { reason, expiresAt } = sanction;
  // Compared with undefined, not tested for truth, so a time of 0 still counts as an end. A
  // sanction without an end gets no date line.
  const end = expiresAt === undefined ? undefined : moment(expiresAt);
  return entry(
    'shield',
    html`${end && html`<small>Jusqu’au ${end}</small>`}<h3>${sanctionTitle(sanction)}</h3><p class="written">${reason}</p><button type="button" class="btn link" data-route="help">Contacter l’assistance</button>`,
  );
}

function updates(): Markup {
  // With no release notice to show, a plain row leads to the updates page instead.
  const summary = releaseNoticeSection();
  if (summary) return html`<section class="stack"><h2>Mise à jour disponible</h2>${summary}</section>`;
  const text = 'Vérifier les versions disponibles';
  return html`<div class="rows">${listRow('Mises à jour', html`data-route="updates"`, { text })}</div>`;
}

function preferences(): Markup {
  // A setting that was never stored counts as on; only an explicit false turns it off.
  const isOn = state.settings.notifyUpdates !== false;
  // The switch stands outside the fieldset: disabling that blocks the form controls inside, and
  // the switch must stay usable to bring them back.
  return disclosure(
    'notification-preferences',
    'Mes préférences',
    'Fenêtres et rappels sur cet appareil',
    html`${switchRow(
      'notifyUpdates',
      'Annonces et mises à jour',
      'Autoriser les fenêtres et les rappels. Les messages restent consultables ici.',
      isOn,
    )}<fieldset class="stack"${!isOn && html` disabled`}>${announcementControls()}</fieldset>`,
    keptOpen('notification-preferences'),
  );
}
