import { pageVersion } from '../core/installation';
import { native } from '../core/native';
import { mascotAsset, mascotClass } from '../core/theme';
import { button, header, html, type Markup } from '../kit/index';
import './about.css';

export const about = (): Markup =>
  html`<div class="about">${header(
    'À propos',
    'Korvane rassemble vos règles, les cartes classiques et le plaisir de jouer ensemble.',
  )}
<div class="about-identity"><img src="assets/icon.svg" alt="Logo Korvane" width="72" height="72"><div><h2>Korvane</h2><p class="muted">Version ${pageVersion()} · ${
    native ? 'Application Android' : 'Version navigateur'
  }</p><p class="muted">Édité par <b>l’atelier Korvane</b>.</p></div></div>
<div class="stack"><p>Jouez hors ligne contre des robots, créez une table entre amis, ajustez vos règles et construisez votre propre salon.</p>
<p>Pimlo, votre carte complice animée, vous accompagne dans le didacticiel et autour de la table.</p>
<h2>La personnalisation, à votre choix</h2>
<p>Tous les objets de la boutique sont offerts par défaut. Les administrateurs décident de leur statut offert, premium, bloqué ou retiré. Les paiements MTN et Orange Money attendent leur activation.</p></div>
<div class="cluster" role="group" aria-label="Informations de l’application">${button(
    'Lire la confidentialité',
    'privacy',
    { icon: 'shield' },
  )}${button('Crédits et licences', 'credits', { icon: 'info' })}</div>
<section class="panel stitched about-companion"><img class="${mascotClass()}" src="${mascotAsset()}" alt="Pimlo, votre carte complice" width="120" height="142"><div><h2>Votre prochain tour vous attend.</h2><p>Que vous aimiez les longues banques, les retournements de situation ou les duels d’As, la table est à vous.</p></div></section>
<div>${button('Revenir à l’accueil', 'home', { icon: 'home' })}</div></div>`;
