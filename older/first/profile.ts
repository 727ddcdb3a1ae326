/*
 * Draws the player's page from the saved profile and statistics, and handles its two changes, the
 * name and the avatar. A typed name lives in the input alone until `saveName` reads it from the
 * document, has it turned into the wanted name and stores it. Both handlers end by drawing the
 * page again, which rebuilds the field from the state.
 */
import { wantedName } from '../../app/account/profile/details';
import { registerActions, registerControls } from '../../app/core/actions';
import { hub } from '../../app/core/hub';
import { change } from '../../app/core/persist';
import { type GameResult, state } from '../../app/core/state';
import { toast } from '../../app/core/toast';
import { button, field, header, html, icon, type Markup, pill } from '../../app/kit';
import { type ResultRow, resultRows } from '../../app/kit/results';
import { profileAvatar } from '../../app/people/avatar';
import '../../app/account/profile/page.css';
import './first.css';

/**
 * Counted from the start of the history: of nine games the first six are shown. The heading
 * therefore holds as long as the newest come first.
 */
const MOST_GAMES = 6;

/** The application's first page of the player. */
export const profile = (): Markup =>
  html`${header('Mon profil')}<div class="first-profile"><section class="panel stitched stack">${identity()}${figures()}<small>Les résultats proviennent des parties jouées sur cet appareil.</small></section>${lastGames()}${recovery()}</div>`;

const identity = () =>
  html`<div class="first-identity">${profileAvatar()}<div><h2>${state.profile.name}</h2><p class="muted">Profil local · Korvane</p></div></div>${field(
    'Votre pseudo',
    html`<input id="profile-name" value="${state.profile.name}" maxlength="24" autocomplete="nickname">`,
  )}<div class="cluster">${button('Enregistrer', 'save-profile', { class: 'primary', icon: 'check' })}<button type="button" class="btn" data-profile-choose>${icon('smile')}Choisir mon avatar</button></div>`;

function figures(): Markup {
  const { played, won, rounds } = state.stats;
  // `as const` keeps each pair a tuple, so that label and count keep their own types when taken
  // apart below.
  const entries = [
    ['parties terminées', played],
    ['victoires', won],
    ['manches jouées', rounds],
  ] as const;
  return html`<dl class="figures">${entries.map(
    ([label, count]) => html`<div><dt>${label}</dt><dd>${count}</dd></div>`,
  )}</dl>`;
}

const lastGames = () =>
  html`<section class="panel stack"><h2>Vos dernières parties</h2>${
    state.stats.history.length
      ? resultRows('Vos dernières parties', state.stats.history.slice(0, MOST_GAMES).map(lastGame))
      : html`<p class="muted">Votre première partie apparaîtra ici une fois terminée.</p>`
  }</section>`;

/**
 * The check on `date` matters because `new Date(null)` is a valid day in 1970 and would be shown
 * as such. A lost offline game of three without a date reads 'Partie terminée', 'Face aux robots'
 * and '3 joueurs'. Any mode but 'online' counts as a game against robots.
 */
const lastGame = ({ won, date, players, mode }: GameResult): ResultRow => ({
  won,
  icon: won ? 'award' : 'play',
  title: won ? 'Victoire' : 'Partie terminée',
  // A date that was no date is saved as null.
  text: `${date ? `${new Date(date).toLocaleDateString('fr-FR')} · ` : ''}${mode === 'online' ? 'Entre joueurs' : 'Face aux robots'}`,
  end: pill(`${players} joueurs`, won ? 'good' : ''),
});

const recovery = () =>
  html`<section class="panel stack"><h2>Retrouver votre profil en ligne</h2><p class="muted">Conservez votre code de récupération pour retrouver vos achats et vos paquets sur ce serveur.</p><div class="cluster">${button(
    'Mon code',
    'show-recovery',
    { icon: 'shield' },
  )}${button('Restaurer un profil', 'restore-profile', { icon: 'refresh' })}</div></section>`;

/** A guest's name reaches the server with the next save, by itself. */
async function saveName(): Promise<void> {
  // Read before the first `await`, while the field is sure to belong to the page on which the
  // button was pressed. The `!` relies on that field being there.
  const { value } = document.querySelector<HTMLInputElement>('#profile-name')!;
  const name = await wantedName(value);
  // The result of `change` decides on the notice alone; the page is drawn again either way and
  // shows the name that the state then holds.
  const isKept = change(({ profile }) => (profile.name = name));
  hub.render();
  if (isKept) toast('Votre pseudo est enregistré.');
}

registerActions({ 'save-profile': { run: saveName, waiting: 'Enregistrement du profil…' } });
registerControls({
  profileChoose() {
    hub.navigate('profile');
    // Set after `navigate`, so that it has the last word on which view opens. The page may already
    // have been drawn by then, hence the further `render`.
    state.account.profileView = 'avatar';
    hub.render();
  },
});
