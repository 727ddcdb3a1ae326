import { accountSession } from '../core/account-session';
import { hasWithdrawn, tournamentRunning } from '../core/game-session';
import { currentSession } from '../core/server';
import { state } from '../core/state';
import { mascotAsset } from '../core/theme';
import { type ButtonOptions, button, html, icon, listRow, type Markup } from '../kit/index';
import { profileAvatar } from '../people/avatar';
import './scene.css';
import './home.css';

/** The first page: the way back to what was left, the way into a game. */
export function navigationHome(): Markup {
  const left = [waitingRoom(), notedRoom(), savedGame(), watchedRoom()].filter(
    (strip) => strip !== undefined,
  );
  return html`<div class="home">${greeting()}${left.map(resumeStrip)}${playPanel(left.length > 0)}
<div class="rows shortcuts" role="group" aria-label="Autres façons de jouer">${listRow(
    'Un duel',
    html`data-ludo-duel`,
    { icon: 'diamond', text: 'Face à un robot, à votre rythme' },
  )}${listRow('Mes amis', html`data-route="friends"`, {
    icon: 'users',
    text: 'Retrouvez vos joueurs et leurs salons',
  })}${listRow('Apprendre avec Pimlo', html`data-route="tutorial"`, {
    icon: 'book',
    text: state.tutorialDone ? 'Revoir les cartes et les règles' : 'Votre première partie, pas à pas',
  })}</div></div>`;
}

const greeting = () =>
  html`<header class="greeting">${profileAvatar()}<h1>Bonjour, ${state.profile.name} !</h1><p>Une place vous attend à la table.</p>${accountLink()}</header>`;

function accountLink(): Markup {
  const account = accountSession();
  if (account && !account.expired) return link(html`data-route="account"`, 'Mon compte');
  return account
    ? link(html`data-account-mode="login"`, 'Me reconnecter')
    : link(html`data-account-mode="register"`, 'Créer mon compte');
}

const link = (attrs: Markup, text: string) =>
  html`<button type="button" class="btn link" ${attrs}>${text}${icon('arrow')}</button>`;

interface Strip {
  icon: string;
  title: string;
  text: string;
  action: string;
  label: string;
  symbol?: Pick<ButtonOptions, 'icon' | 'iconAfter'>;
}

function waitingRoom(): Strip | undefined {
  const { room } = state.online;
  return (
    room && {
      icon: 'users',
      title: room.discovery?.name || room.name || 'Votre salon',
      text:
        room.game && !room.inLobby ? 'Votre groupe est à la table.' : 'Votre groupe vous attend au salon.',
      action: 'online',
      label: 'Revenir au salon',
      symbol: { iconAfter: 'arrow' },
    }
  );
}

/** Where the player has cards in hand on some device, or was online before something else came first. */
function notedRoom(): Strip | undefined {
  const { activeSession, server } = state;
  const { room, table } = state.online;
  const noted = activeSession?.server === server && activeSession.code;
  if (room || !(table || noted)) return undefined;
  return {
    icon: 'users',
    title: table || !activeSession?.lobby ? 'Votre table vous attend' : 'Votre salon vous attend',
    text: table ? 'Vous avez une partie en cours.' : 'Vous y étiez il y a peu.',
    action: 'return-session',
    label: 'Y revenir',
    symbol: { iconAfter: 'arrow' },
  };
}

/** The same way back where one plays online; the gold there belongs to the page's own button. */
export function runningGame(): Markup | undefined {
  const strip = state.online.table ? notedRoom() : undefined;
  return strip && resumeStrip(strip, 1);
}

function savedGame(): Strip | undefined {
  const { offline } = state;
  if (!offline || !tournamentRunning(offline) || hasWithdrawn(offline)) return undefined;
  return {
    icon: 'play',
    title: 'Votre partie vous attend',
    text: `Manche ${offline.round} · votre main est sauvegardée`,
    action: 'resume',
    label: 'Reprendre',
    symbol: { icon: 'play' },
  };
}

function watchedRoom(): Strip | undefined {
  const { spectatorRoom, server } = state;
  if (spectatorRoom?.server !== server || spectatorRoom.userId !== currentSession()?.id) return undefined;
  return {
    icon: 'eye',
    title: 'Votre salon continue',
    text: 'Spectateur · chat et vocal',
    action: 'return-spectator',
    label: 'Revenir au salon',
  };
}

/** Only the first strip has the gold button and the stitches. */
const resumeStrip = ({ icon: symbol, title, text, action, label, symbol: face }: Strip, index: number) =>
  html`<section class="panel resume${index === 0 && ' stitched'}">${icon(symbol)}<div><h2>${title}</h2><p class="muted">${text}</p></div>${button(
    label,
    action,
    { ...face, class: index === 0 ? 'primary' : '' },
  )}</section>`;

const playPanel = (resuming: boolean) =>
  html`<section class="scene play-panel"><i class="scene-cards" aria-hidden="true"></i><img src="${mascotAsset()}" alt="Pimlo" width="200" height="236"><h2>La prochaine partie<br>commence ici.</h2><p>Retrouvez vos amis ou rencontrez de nouveaux adversaires.</p><button type="button" class="btn${
    !resuming && ' primary'
  }" data-route="online">${icon('users')}Jouer en ligne${icon('arrow')}</button></section>`;
