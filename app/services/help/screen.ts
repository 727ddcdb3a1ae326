/*
 * Draws the help page: account links, the question search, the form and drafts for a new request,
 * and the requests already made. The pieces with behaviour of their own come from neighbouring
 * modules; the rest is markup whose buttons carry data attributes, with no handler attached here.
 * What the server said is read from the `support` reply at each drawing, and every use of it must
 * cope with that reply not being there yet.
 */
import { accountSession } from '../../core/account-session';
import { header, html, icon, iconButton, listRow, type Markup } from '../../kit';
import { reply, serviceStatus } from '../resources';
import { composeForm } from './compose';
import { draftList } from './draft-list';
import './help.css';
import { helpSearch } from './search';
import { supportThreads } from './tickets';

/** Answers to what players often ask, and the way to the team for all the rest. */
export const renderHelp = (): Markup =>
  html`<div class="help">${header(
    'Aide et assistance',
    'Trouvez une réponse ou échangez avec l’équipe.',
    html`<button type="button" class="btn" data-support-compose>${icon('send')}Nous écrire</button>`,
  )}
<section class="help-account"><h2>Compte et connexion</h2><p class="muted">Un code reçu, un mot de passe oublié ? Retrouvez le bon écran.</p>${accountLinks()}</section>
<div class="screen-grid"><section class="help-answers">${helpSearch()}<div class="rows">${destinations()}</div></section>
<aside class="rows">${composeForm()}${draftList()}</aside>
<section class="help-requests stack">${requests()}</section></div></div>`;

/** The page goes by these names too. */
export { renderHelp as helpScreen, renderHelp as serviceHelp };

function accountLinks(): Markup {
  // An expired session counts as signed out: it gets the login link, as entering a code needs a
  // live account. The link for a forgotten password stands in both cases.
  const account = accountSession();
  const link = (mode: string, text: string) =>
    html`<button type="button" class="btn link" data-account-mode="${mode}">${text}${icon('arrow')}</button>`;
  // The note about e-mail needs an explicit `false`. While there is no reply the value is
  // `undefined`, and nothing is claimed.
  return html`<div class="cluster">${
    account && !account.expired ? link('verify', 'Saisir mon code') : link('login', 'Se connecter')
  }${link('forgot', 'Mot de passe oublié')}</div>${
    reply('support')?.mailConfigured === false &&
    html`<p class="muted">L’envoi des e-mails n’est pas encore activé sur ce service.</p>`
  }`;
}

const destinations = () =>
  html`${listRow('Vérifier ma connexion et mon audio', html`data-route="diagnostic"`)}${listRow(
    'Apprendre avec Pimlo',
    html`data-route="tutorial"`,
    { text: 'Un didacticiel pour prendre le jeu en main' },
  )}${listRow('Documents et confidentialité', html`data-route="legal"`)}`;

function requests(): Markup {
  // Without a reply both defaults apply, and 0 > 0 selects the general sentence. With 20 tickets
  // out of a `total` of 35 the page says that it shows the latest 20 of 35.
  const { tickets = [], total = 0 } = reply('support') ?? {};
  const status = serviceStatus();
  // `supportThreads` gives `undefined` when there is nothing to list. The invitation to write then
  // appears only if `status` is empty too, so that it never stands beside a status message.
  return html`<div class="section-title"><h2>Mes demandes</h2>${iconButton(
    'Actualiser mes demandes',
    'refresh',
    html`data-service-refresh`,
  )}</div><p class="muted">${
    total > tickets.length
      ? `Les ${tickets.length} dernières demandes sur ${total}`
      : 'Votre conversation avec l’équipe, du premier message à la réponse.'
  }</p>${status}${supportThreads() ?? (!status && nothingAsked)}`;
}

const nothingAsked = html`<div class="empty-state">${icon('chat')}<h3>Votre assistance commence ici</h3><p class="muted">Écrivez à l’équipe pour retrouver votre demande et ses réponses dans cet espace.</p></div>`;
