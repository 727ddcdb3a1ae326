/*
 * Draws the home page from the current state: notices about running or departed games first, then
 * the hero, the two ways to play and the banners. Each notice function checks its own conditions
 * and yields a falsy value when it does not apply, so the page can put all four results into one
 * array. Importing the module also registers `recover-departed`, the action behind the button for
 * a finished tournament that the player had left.
 */
import { registerActions } from '../../app/core/actions';
import { hasWithdrawn, tournamentRunning } from '../../app/core/game-session';
import { state } from '../../app/core/state';
import { heroAsset, mascotAsset } from '../../app/core/theme';
import { toast } from '../../app/core/toast';
import { button, cardImage, html, icon, listRow, type Markup, smallCard } from '../../app/kit';
import { connectOnline } from '../../app/online/room/entry';
import { joinInvitation } from '../../app/online/room/join-invitation';
import { strip } from '../strip';
import '../club/home';
import './first.css';

const link = (route: string, text: string) =>
  html`<button type="button" class="btn link" data-route="${route}">${text}${icon('arrow')}</button>`;

/** The application's first home page: the salon, and the two ways to the table. */
export const legacyHome = (): Markup =>
  html`<div class="first-home">${[leftTournament(), withdrawn(), roomGame(), savedGame()]}${hero()}
<section class="stack"><header class="cluster"><h2>Comment voulez-vous jouer ?</h2>${link('rules', 'Vos règles')}</header><div class="rows first-ways">${listRow(
    'Face aux robots',
    html`data-route="setup"`,
    { icon: 'cpu', text: html`Votre rythme, vos règles.<br>Disponible hors ligne.` },
  )}${listRow('Entre amis', html`data-route="online"`, {
    icon: 'users',
    text: html`Créez votre table privée.<br>Partagez le code du salon.`,
  })}</div></section><div class="first-banners">${banners()}</div></div>`;

/**
 * Has three outcomes: nothing without a departed room, a plain notice while its rounds go on, and
 * a notice with a button once they are finished.
 */
function leftTournament(): Markup | undefined {
  const { departedRoom } = state;
  if (!departedRoom) return undefined;
  // This notice has no button because `returnToLeftRoom` turns the player away until the room is
  // finished.
  if (!departedRoom.finished)
    return strip({
      icon: 'clock',
      title: 'Le tournoi continue sans interruption',
      text: 'Votre remplaçant joue jusqu’à la fin des manches.',
    });
  return strip({
    icon: 'flag',
    title: 'Le tournoi quitté est terminé',
    text: 'Vous pouvez maintenant revenir au salon.',
    buttons: [button('Revenir au salon', 'recover-departed', { iconAfter: 'arrow' })],
  });
}

/**
 * Shares its first condition with `savedGame` and splits on `hasWithdrawn`, so at most one of the
 * two notices appears for the same offline game.
 */
const withdrawn = () =>
  tournamentRunning(state.offline) &&
  hasWithdrawn(state.offline) &&
  strip({
    icon: 'cpu',
    title: 'Votre remplaçant poursuit le tournoi.',
    text: 'Vous pourrez rejouer après toutes les manches.',
  });

/**
 * Being in a room is not enough: the page must be in online mode, too. Without a room the optional
 * chain hands `undefined` to `tournamentRunning`.
 */
const roomGame = () =>
  state.page.mode === 'online' &&
  tournamentRunning(state.online.room?.game) &&
  strip({
    icon: 'users',
    title: 'La partie entre amis continue',
    buttons: [
      button('Suivre la table', 'follow-game', { icon: 'eye' }),
      button('Chat et vocal', 'chat', { icon: 'chat' }),
    ],
  });

function savedGame(): Markup | undefined {
  const { offline } = state;
  // The check for a missing game comes first, as `offline.round` is read below. A player who has
  // withdrawn gets no button to resume, since the substitute plays on and `withdrawn` says so.
  if (!offline || !tournamentRunning(offline) || hasWithdrawn(offline)) return undefined;
  return strip({
    icon: 'clock',
    title: 'Votre table vous attend',
    text: `Manche ${offline.round} · partie sauvegardée sur cet appareil`,
    buttons: [button('Reprendre', 'resume', { icon: 'play' })],
  });
}

const hero = () =>
  html`<section class="panel stitched first-hero"><div><h1>Votre table.<br>Vos règles.<br>À vous de jouer.</h1><p>Un jeu de cartes, des retournements de situation. Retrouvez vos amis ou défiez les robots.</p><div class="cluster">${button(
    'Jouer maintenant',
    'setup',
    { class: 'primary big', icon: 'play' },
  )}${button('Inviter mes amis', 'online', { class: 'big', icon: 'users' })}</div><p class="notice">${icon('offline')}Jouez aussi sans connexion</p></div>
<figure><img class="first-salon" src="${heroAsset()}" alt="Salon de cartes émeraude, laiton et noyer" width="1600" height="1000">${cardImage(smallCard('A', 'spades'))}${cardImage(smallCard('K', 'hearts'))}<img class="first-pimlo" src="${mascotAsset()}" alt="Pimlo, la mascotte carte animée" width="200" height="236"></figure></section>`;

/**
 * `tutorialDone` changes the wording alone; both links lead to 'tutorial'. The mascot's `alt` is
 * empty because the heading beside it already names Pimlo.
 */
const banners = () =>
  html`<section><img src="${mascotAsset()}" alt="" width="200" height="236"><div><h2>Pimlo vous accompagne</h2>${
    state.tutorialDone
      ? html`<p class="muted">Envie de revoir une carte spéciale ?</p>${link('tutorial', 'Revoir le didacticiel')}`
      : html`<p class="muted">Découvrez les cartes qui changent tout.</p>${link('tutorial', 'Apprendre à jouer')}`
  }</div></section><section><img src="assets/object-plant.webp" alt="Plante de salon" width="480" height="560"><div><h2>Un salon à votre image</h2><p class="muted">Tables, dos de cartes, accessoires… faites place à votre style.</p>${link('salon', 'Personnaliser')}</div></section>`;

/** Entering the room forgets that it was left. */
async function returnToLeftRoom(): Promise<void> {
  // Holds on to the departed room before anything is awaited, so code and server come from the
  // same record even if the state changes meanwhile.
  const { departedRoom } = state;
  // The optional chain lets a missing room and an unfinished one end in the same notice. After
  // that the server decides: a room on the current server is entered by its code, while one on
  // another server needs `joinInvitation`, which is given the code and the server together. With
  // `state.server` at A and the room on B, the last branch runs.
  if (!departedRoom?.finished) toast('Attendez la fin de toutes les manches.');
  else if (departedRoom.server === state.server) await connectOnline(departedRoom.code);
  else await joinInvitation({ code: departedRoom.code, server: departedRoom.server });
}

registerActions({ 'recover-departed': { run: returnToLeftRoom, waiting: 'Retour au salon…' } });
