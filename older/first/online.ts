/*
 * Draws the entry to online play: a form to create a room, a field for a friend's code, and a side
 * panel on the connection. The panels are filled from the shared state, namely the rules, the
 * server and the last room. Their buttons merely name actions; of these, `recover-room` is
 * registered here, when the module is imported.
 */
import { registerActions } from '../../app/core/actions';
import { state } from '../../app/core/state';
import { mascotAsset } from '../../app/core/theme';
import { button, field, header, html, icon, type Markup, pill } from '../../app/kit';
import { connectOnline } from '../../app/online/room/entry';
import { privateRoomCreationFields } from '../../app/online/room/private-room';
import './first.css';

/** The application's first way to friends: a room of one's own, or the code of theirs. */
export const roomEntry = (): Markup =>
  html`<div class="stack">${header(
    'Retrouvez vos amis',
    'Créez un salon privé ou rejoignez une table avec son code. Les parties sont synchronisées par votre serveur Korvane.',
  )}<div class="screen-grid"><section class="panel stitched stack">${create()}<hr>${join()}</section><aside class="stack">${connection()}</aside></div></div>`;

function create(): Markup {
  const { cardsPerPlayer, sevenPenalty, jokerPenalty } = state.rules;
  // Rules of 7 cards, a seven's penalty of 2 and a joker's of 4 give '7 cartes au départ', '7 :
  // +2' and 'joker : +4'.
  const rules = [`${cardsPerPlayer} cartes au départ`, `7 : +${sevenPenalty}`, `joker : +${jokerPenalty}`];
  return html`<h2>Créer une table</h2>${privateRoomCreationFields()}<p class="muted">Vos règles actuelles seront partagées avec tous les participants.</p><div class="cluster">${rules.map(
    (rule) => pill(rule),
  )}</div>${button('Créer mon salon', 'create-room', { class: 'wide primary', icon: 'plus' })}`;
}

/**
 * The attributes help with typing but guarantee little: `autocapitalize` is a hint for on-screen
 * keyboards, and `maxlength` lets shorter codes through. Whoever reads `invite-code` may get lower
 * case or an empty string.
 */
const join = () =>
  html`<h2>Rejoindre des amis</h2>${field(
    'Code d’invitation',
    html`<input type="text" id="invite-code" maxlength="6" autocomplete="off" autocapitalize="characters" spellcheck="false" placeholder="A1B2C3">`,
  )}${button('Rejoindre la table', 'join-room', { class: 'wide', icon: 'users' })}`;

/**
 * An empty server setting reads 'Non configuré', just like a missing one. The button to the last
 * room is left out when none is remembered.
 */
const connection = () =>
  html`<img class="first-companion" src="${mascotAsset()}" alt="" width="200" height="236"><section class="panel stack"><h2>Une connexion, une vraie table</h2><p class="muted">Le salon apparaît uniquement quand la connexion au serveur est établie. Chaque joueur voit sa propre main.</p><p class="first-server"><small>Serveur actuel</small>${
    state.server || 'Non configuré'
  }</p><button type="button" class="btn link" data-route="settings">${icon('settings')}Configurer la connexion</button>${
    state.lastRoom &&
    button('Retrouver le dernier salon', 'recover-room', { class: 'small wide', icon: 'refresh' })
  }</section>`;

registerActions({
  'recover-room': {
    // Checks the last room again at the press, since it may have gone after the button was drawn;
    // without one nothing happens.
    run: () => state.lastRoom && connectOnline(state.lastRoom),
    waiting: 'Reconnexion à votre salon…',
  },
});
