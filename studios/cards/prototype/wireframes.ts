/*
 * Builds small still pictures of the application's screens out of a few shared pieces such as
 * keys, sheets, rows and seats. Each exported picture is put together once, when the module is
 * loaded, so the card tiers, the cards and the stored pictures must be available by then and later
 * changes to them do not show. Names, counts and codes are sample text written by hand. They
 * follow no application state, so figures that appear in several places have to be kept in step by
 * hand.
 */
import { CARD_TIERS } from '../../../shared/catalog-tiers';
import { type Content, html } from '../../../shared/markup';
import { renderCardHTML } from './card-face';
import { cardsNamed } from './rules';
import { storedPicture } from './stored-picture';

// Miniatures of the screens of the application. Nothing in them can be pressed.

type Tone = 'amber' | 'emerald' | 'sky' | 'alarm' | '';

/**
 * The tone is used directly as a class name, and an empty one leaves the plain look. The result is
 * a span rather than a button, so it takes neither focus nor a press.
 */
const key = (tone: Tone, text: string) => html`<span class="wire-key ${tone}">${text}</span>`;

const sheet = (content: Content, tone: Tone = '') => html`<div class="wire-sheet ${tone}">${content}</div>`;

/**
 * Takes any number of pieces despite its name: the lobby and the friends' screen each put four
 * tiles into one.
 */
const pair = (...content: Content[]) => html`<div class="wire-pair">${content}</div>`;

/**
 * The mark is hidden from screen readers, which read just the name and the value.
 */
const tile = (mark: string, name: string, value: string, tone: Tone = '') =>
  sheet(html`<span aria-hidden="true">${mark}</span> <b>${name}</b> <small>${value}</small>`, tone);

const row = (content: Content, end: Content) => html`<div class="wire-row">${content} ${end}</div>`;

const tag = (tone: Tone, text: string) => html`<span class="wire-tag ${tone}">${text}</span>`;

/**
 * Takes cards separated by spaces, as in '9♥ 9♠'. The arrow function matters: handing
 * renderCardHTML straight to map would pass the position as its second argument, which
 * tableWireframe uses as a flag.
 */
const hand = (names: string) =>
  html`<div class="wire-hand">${cardsNamed(names).map((card) => renderCardHTML(card))}</div>`;

const seat = (portrait: string, name: string, state: string, tone: Tone = '') =>
  html`<span class="wire-seat ${tone}">${storedPicture(portrait)}<b>${name}</b><small>${state}</small></span>`;

export const homeWireframe = html`<div class="wire-hero">
    ${storedPicture('texImg_pimlo', 'figure')}
    <p><b>Bienvenue sur Korvane !</b> <small>« Garde un 7 en main : c'est ta meilleure réponse à un 7. »</small></p>
  </div>
  ${pair(key('amber', '🤖 Jouer hors ligne'), key('sky', '🌐 Table privée'))}
  ${sheet(html`<small>Identifiant</small> <b>Joueur_Tinka</b>`)}
  ${sheet(html`<small>Mot de passe</small> <b>••••••••</b>`)}
  ${key('emerald', '🔄 Synchroniser mon profil')}`;

/**
 * The sum is plain text: 54 − 4 × 4 − 1 = 37. It has to agree with the four players and the 54
 * cards in the tiles below, and with the 37 on the pile in tableWireframe.
 */
export const lobbyWireframe = html`${sheet(
  row(
    html`<p><small>Code de la table</small> <b class="wire-code">RW7G9X</b></p>`,
    tag('sky', '🔗 Lien • QR'),
  ),
)}
  ${sheet(html`<b>🏦 Banque : 37 cartes</b> <small>1 × 54 − 4 × 4 − 1 = 37</small>`, 'emerald')}
  ${pair(
    tile('👥', 'Joueurs', '4 sur 20'),
    tile('🃏', 'Paquets', '1 × 54 cartes'),
    tile('⚔️', 'Pénalités', '7 : +2 • Joker : +4'),
    tile('🛡️', 'Défenses', 'Valet, Roi, Dame'),
  )}
  ${key('amber', '🚀 Lancer la partie')}`;

/**
 * The look is a second class beside salon-sample and chooses the swatch. The owner comes as a
 * whole phrase, not just a name.
 */
const salon = (look: string, name: string, owner: string, end: Content) =>
  html`<div class="wire-row"><span class="salon-sample ${look}"></span><p><b>${name}</b> <small>${owner}</small></p>${end}</div>`;

export const salonWireframe = html`${sheet(
  salon('salon-royal', 'Bleu Nuit Impérial', 'Proposé par Amina', tag('amber', '✓ Copie figée')),
  'amber',
)}
  ${sheet(salon('salon-velvet', 'Velours Rubis', 'Proposé par Lucas', tag('sky', '👁️ Aperçu')))}
  <p class="wire-note">Si Amina part ou retire son salon, la table retrouve celui de l'hôte.</p>
  ${sheet(row(html`<b>✋ Joueurs prêts</b>`, tag('emerald', '4 / 4')), 'emerald')}`;

/**
 * In the held hand only position 1, the 7♠, gets the flag. It is the card that answers the 7♥ on
 * the pile, so changing either hand means checking the other.
 */
export const tableWireframe = html`<div class="wire-felt">
    ${row(tag('', 'Manche 2'), tag('alarm', '⚠️ +4 cartes'))}
    <div class="wire-seats">
      ${seat('texImg_sofia', 'Sofia', '🂠🂠🂠')}
      ${seat('texImg_amina', 'Amina', '🔥 Tinka', 'amber')}
      ${seat('texImg_karim', 'Karim', '🂠🂠🂠')}
    </div>
    <div class="wire-piles"><span class="wire-back">37</span>${hand('7♥')}</div>
  </div>
  <div class="wire-hand held">${cardsNamed('9♣ 7♠ K♦').map((card, place) => renderCardHTML(card, place === 1))}</div>`;

/**
 * The two cards must share a rank, since the picture shows the last card answered by its equal.
 */
export const duelWireframe = html`${sheet(html`<b>⚔️ DUEL</b> <small>Joueur_Tinka contre Amina</small>`, 'alarm')}
  <div class="wire-felt">
    <b>Double Zobra ?</b>
    ${hand('9♥ 9♠')}
    <small>Amina a posé sa dernière carte, et la tienne lui répond. Pose-la : Pimlo redonne deux cartes à chacun.</small>
  </div>
  ${key('amber', '⚡ Répondre : Double Zobra')}
  ${key('', 'Laisser la victoire')}`;

/**
 * The amber seat and the title over the hand both name Amina; whoever moves the mark to another
 * seat has to change the title too.
 */
export const observerWireframe = html`${row(tag('sky', '👁️ Lecture seule'), tag('emerald', '🏆 Zobra : qualifié'))}
  <p class="wire-note">Quelle main regarder jusqu'à la fin de la manche ?</p>
  ${pair(seat('texImg_amina', 'Amina', 'Observée', 'amber'), seat('texImg_lucas', 'Lucas', 'En jeu'))}
  <div class="wire-felt">
    <b>La main d'Amina</b>
    ${hand('Q♠ 5♥ 10♣')}
  </div>
  ${sheet('💬 Tu peux écrire et réagir, sans rien révéler.')}`;

/**
 * The 45 seconds repeat LONGEST_NOTE from talk.ts by hand, so a new limit there has to be copied
 * here.
 */
export const talkWireframe = html`${pair(
  tile('🎙️', 'Micro', 'Coupé'),
  tile('🔊', 'Écoute', 'Active', 'emerald'),
)}
  ${sheet(
    html`${row(html`<b>🔴 0:12</b>`, html`<small>45 s au plus</small>`)}
      <span class="wire-wave"></span>
      ${key('emerald', '📤 Envoyer directement')}`,
  )}
  ${sheet(html`<b>🛡️ Modération de l'hôte</b> <small>Écrit ✓ • Vocaux ✓ • Direct ✓ • Réactions ✓</small>`)}
  <p class="wire-reactions">👍 😂 😮 👏 🔥 ❤️</p>`;

/**
 * The order is the order on the stage, which puts pimlo third of five, in the middle. Each name
 * must have a stored picture under texImg_ and that name.
 */
const FIGURES = ['sofia', 'amina', 'pimlo', 'lucas', 'karim'];

export const charactersWireframe = html`<div class="wire-stage">
    ${FIGURES.map((name) => storedPicture(`texImg_${name}`, name === 'pimlo' ? 'figure chosen' : 'figure'))}
  </div>
  ${row(html`<b>Pimlo</b>`, tag('amber', '🔄 Angle : 45°'))}
  <div class="wire-pair three">
    ${sheet('🔄 Tourner', 'amber')} ${sheet('🖐️ Déplacer')} ${sheet('🦾 Articuler')}
  </div>
  ${key('emerald', '✅ Équiper cet avatar')}`;

/**
 * The pattern cuts the first word and the space after it, so a badge such as '⭐ Or' becomes 'Or'.
 * A badge of a single word stays whole. Each tier also needs a preview image named after its id.
 */
export const decksWireframe = html`<div class="wire-tiers">
    ${CARD_TIERS.map(
      ({ id, badge }) =>
        html`<span><img src="/studios/cards/previews/${id}.png" alt="" /><small>${badge.replace(/^\S+ /, '')}</small></span>`,
    )}
  </div>
  ${sheet(html`${row(html`<b>📦 Ouvrir la boîte</b>`, html`<small>80 %</small>`)} <span class="wire-track"></span>`)}
  ${sheet(html`<b>54 cartes</b> <small>Recto, verso et tranche à 360°</small>`)}
  ${key('amber', '✅ Équiper ce paquet')}`;

export const friendsWireframe = html`${sheet(
  row(html`<p><small>Mon code ami</small> <b class="wire-code">WZ79Y41N</b></p>`, tag('sky', '📋 Copier')),
)}
  ${pair(
    tile('⚔️', 'Exercice 1', 'Répondre au 7', 'emerald'),
    tile('👑', 'Exercice 2', 'Transmettre au Roi', 'emerald'),
    tile('🎯', 'Exercice 3', 'Rediriger à la Dame', 'amber'),
    tile('🅰️', 'Exercice 4', 'Fermer les As en duel'),
  )}
  ${pair(sheet('📥 Exporter mes données'), sheet('🗑️ Supprimer mon compte', 'alarm'))}`;
