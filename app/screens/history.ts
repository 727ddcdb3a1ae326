import { registerControls } from '../core/actions';
import { hub } from '../core/hub';
import { type GameResult, type ScreensState, state } from '../core/state';
import { filters, header, html, icon, type Markup } from '../kit/index';
import { moment } from '../kit/moment';
import './history.css';
import { type ResultRow, resultRows } from '../kit/results';

type Filter = NonNullable<ScreensState['historyMode']>;

const FILTERS: readonly [filter: Filter, label: string][] = [
  ['all', 'Toutes'],
  ['offline', 'Contre les robots'],
  ['online', 'Entre joueurs'],
];

export function historyScreen(): Markup {
  const { stats } = state;
  const { historyMode: chosen = 'all' } = state.screens;
  const results = stats.history.filter(({ mode }) => chosen === 'all' || mode === chosen);
  return html`<div class="history">${header('Mes parties', 'Les résultats conservés sur cet appareil.')}
${filters('Type de partie', 'data-history-mode', FILTERS, chosen)}${
  results.length ? resultRows('Résultats des parties', results.map(result)) : nothingPlayed()
}</div>`;
}

const result = ({ won, players, mode, date }: GameResult): ResultRow => ({
  won,
  icon: won ? 'check' : 'flag',
  title: won ? 'Victoire' : 'Tournoi terminé',
  text: `${mode === 'online' ? 'Entre joueurs' : 'Contre les robots'} · ${players} joueurs`,
  end: moment(date) ?? html`<time>Date non disponible</time>`,
});

const nothingPlayed = () =>
  html`<div class="empty-state">${icon('clock')}<h2>Aucune partie terminée</h2><p class="muted">Aucune partie terminée dans cette catégorie.</p><button type="button" class="btn" data-route="setup">${icon('play')}Préparer une partie</button></div>`;

registerControls({
  historyMode(filter) {
    state.screens.historyMode = filter as Filter;
    hub.render();
  },
});
