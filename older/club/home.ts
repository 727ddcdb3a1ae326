/*
 * Draws the club's first page from the current state: a greeting, strips for games that can be
 * taken up again, the player's table and ways into the other screens. Each section is a function
 * of its own that clubHome calls while drawing, so it reads the state afresh each time. Most
 * buttons name a route or an action, and the one action that belongs to this page is registered at
 * the end.
 */
import { registerActions } from '../../app/core/actions';
import { hasWithdrawn, tournamentRunning } from '../../app/core/game-session';
import { hub } from '../../app/core/hub';
import { ownSalon } from '../../app/core/rights';
import { state } from '../../app/core/state';
import { mascotAsset } from '../../app/core/theme';
import { button, header, html, icon, listRow, type Markup } from '../../app/kit';
import { studioTable, studioThumbnail } from '../../app/salon/host/tables';
import { STUDIO_TABLES } from '../../shared/catalog';
import { strip } from '../strip';
import { studioStage } from './stage';
import './tables';
import '../tiles.css';
import './club.css';

/**
 * The route goes into a data attribute and no handler is attached here. The salon screen uses this
 * link as well.
 */
export const textLink = (route: string, text: string): Markup =>
  html`<button type="button" class="btn link" data-route="${route}">${text}${icon('arrow')}</button>`;

/** The club's own first page. */
export function clubHome(): Markup {
  // 'Joueur' is treated as no name at all, so the greeting then ends without one; other names
  // follow after a comma.
  const { name } = state.profile;
  return html`<div class="club">${header(
    `On se fait une partie${name === 'Joueur' ? '' : `, ${name}`} ?`,
    'Retrouvez le plaisir des cartes. Dans un univers qui vous ressemble.',
  )}${savedGame()}${roomGame()}${hero()}
<div class="rows club-ways">${listRow('Un moment pour vous', html`data-route="setup"`, {
    icon: 'cpu',
    text: 'De 1 à 19 robots. À votre rythme.',
  })}${listRow('Une soirée entre amis', html`data-route="online"`, {
    icon: 'users',
    text: 'Une table privée, un code à partager.',
  })}</div>${discovery()}${invitation()}</div>`;
}

function savedGame(): Markup | undefined {
  const { offline } = state;
  // The check for a game comes first because the two calls after it need one. A finished
  // tournament or one the player has left gives undefined, and so no strip.
  if (!offline || !tournamentRunning(offline) || hasWithdrawn(offline)) return undefined;
  return strip({
    icon: 'clock',
    title: 'Votre partie est sauvegardée',
    text: `Manche ${offline.round} · retrouvez votre main`,
    buttons: [button('Reprendre', 'resume', { class: 'small', icon: 'play' })],
  });
}

function roomGame(): Markup | undefined {
  // Both must hold: the page is in online mode and the room has a game. A room that is still
  // waiting shows nothing.
  if (state.page.mode !== 'online' || !state.online.room?.game) return undefined;
  return strip({
    icon: 'users',
    title: 'Votre partie entre amis continue',
    buttons: [button('Revenir à la table', 'follow-game', { class: 'small', iconAfter: 'arrow' })],
  });
}

function hero(): Markup {
  // The player's own table, so one that is only being previewed in the salon does not appear here.
  const table = studioTable(ownSalon().table);
  return html`<section class="panel stitched club-hero"><div class="club-hero-text"><h2>La bonne table.<br>Les bons moments.</h2><p>Défiez les robots ou réunissez vos amis. Choisissez vos règles, prenez place et laissez les cartes vous surprendre.</p><div class="cluster">${button(
    'Jouer maintenant',
    'setup',
    { class: 'primary big', icon: 'play' },
  )}${button('Créer une table privée', 'online', { class: 'big', icon: 'users' })}</div><p class="notice">${icon('offline')}Votre partie vous suit, même hors ligne.</p></div>
<figure>${studioStage({ mode: 'home', table })}<figcaption><span><small>Votre table en 3D</small><b>${table.name}</b></span>${textLink('salon', 'Changer de salon')}</figcaption></figure></section>`;
}

/** Three tables of the same collection, to be looked at. */
const discovery = () =>
  html`<section class="stack club-discovery"><header><h2>Votre salon, votre signature.</h2><p class="muted">Dix tables originales à découvrir. Faites tourner la vue, approchez les matières et trouvez votre place.</p>${textLink('shop', 'Explorer la collection')}</header><div class="table-tiles">${STUDIO_TABLES.filter(
    ({ studio }) => studio.collection === 'signature',
  )
    .slice(1, 4)
    .map(
      (table) =>
        html`<button type="button" class="picture-tile" data-open-table="${table.id}" aria-label="Découvrir ${table.name}"><img src="${studioThumbnail(table)}" alt="" width="700" height="525" loading="lazy"><b>${table.name}</b></button>`,
    )}</div></section>`;

/**
 * Like the section before it, a constant that holds a function. It exists only once the module has
 * run to this point, so clubHome must not be called while the module is still loading. The picture
 * is asked for at each drawing.
 */
const invitation = () =>
  html`<section class="club-invitation"><img src="${mascotAsset()}" alt="Pimlo, votre compagnon de jeu" width="200" height="236"><div><h2>Pimlo est avec vous.</h2><p class="muted">Une carte spéciale ? Un doute ? Apprenez en jouant.</p>${textLink('tutorial', 'Faire un tour d’essai')}</div></section>`;

// Answers the button of the online strip.
registerActions({ 'follow-game': () => hub.navigate('game') });
