import { deckCapacity } from '../../shared/catalog';
import type { Room } from '../../shared/protocol/room';
import { hub } from '../core/hub';
import { onDemand } from '../core/on-demand';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { element, fill } from '../kit/fill';
import { button, choices, field, html, icon, type Markup, options } from '../kit/index';
import { onboardingAccountActions } from '../screens/onboarding/onboarding';
import { addDeckButton } from '../screens/setup/bank-capacity';
import { paceSelect, rosterEditor } from '../screens/setup/panels';

const main = () => document.getElementById('main-content')!;
const add = (place: Element | null | undefined, content: Markup) =>
  place?.append(element(html`<div class="stack">${content}</div>`));

/** Whoever plays at once needs none. */
const presets = onDemand(() => import('../screens/rules/presets'));

/** Controls of one room on another room's screen, put there after each render. */
export function addControls(): void {
  const { route } = state.page;
  const { room } = state.online;
  const { onboardingPending } = state.screens;
  const waiting = room && !room.game && room.hostId === currentIdentity() ? room : undefined;
  if (route === 'online' && waiting) addHostControls(waiting);
  if (route === 'rules' && waiting) {
    add(main(), button('Appliquer ces règles à mon salon', 'apply-room-rules', { icon: 'check' }));
  }
  if (route === 'setup') {
    const slot = main().querySelector('[data-setup-roster-slot]');
    add(slot ?? main().querySelector('.screen-grid > section.panel'), rosterEditor());
  }
  if (route === 'setup' || route === 'rules') {
    const panel = presets.now();
    if (panel)
      add(main().querySelector(`[data-${route}-presets-slot]`) ?? main(), panel.configurationControls());
    else presets.load().then(hub.render, () => {});
  }
  if (route === 'account' && onboardingPending) leadBackToFirstRun();
}

function leadBackToFirstRun(): void {
  main().prepend(element(html`<div>${onboardingAccountActions()}</div>`));
  const guest = main().querySelector<HTMLElement>('.account-welcome [data-route="setup"]');
  if (!guest) return;
  delete guest.dataset.route;
  guest.dataset.onboarding = 'guest';
  fill(guest, html`${icon('play')}Continuer en invité`);
}

function addHostControls(room: Room): void {
  const { members, rules, deckCount } = room;
  const capacity = deckCapacity(members.length, rules.cardsPerPlayer, deckCount);
  const panel = main().querySelector('[data-room-controls-slot], .screen-grid > aside.panel');
  if (panel) add(panel, hostControls(room, capacity));
}

function hostControls(room: Room, { bank, comfortable }: ReturnType<typeof deckCapacity>): Markup {
  const { members, rules, deckCount, discovery, difficulty, pace } = room;
  const cards = range(2, 10);
  const decks = range(1, Math.min(8, state.ownedDecks));
  return html`<hr><div class="field-pair">${field(
    'Cartes par joueur',
    html`<select data-room-cards>${options(cards, rules.cardsPerPlayer)}</select>`,
  )}${field('Paquets', html`<select data-room-decks>${options(decks, deckCount)}</select>`)}</div>
<p class="${bank <= 0 ? 'notice error' : 'notice'}"><span>${members.length} joueur${members.length > 1 && 's'} × ${rules.cardsPerPlayer} cartes · ${
    deckCount * 54
  } disponibles · <b>${bank} dans la banque</b>.${advice(bank, comfortable)}</span></p>
<div class="cluster">${addDeckButton()}${button('Toutes les règles', 'rules', {
    class: 'link small',
  })}</div>${
    discovery?.kind !== 'match' &&
    html`${field(
      'Niveau des robots',
      html`<select data-room-difficulty>${choices(
        [
          ['easy', 'Facile'],
          ['normal', 'Équilibré'],
          ['hard', 'Stratège'],
        ],
        difficulty,
      )}</select>`,
    )}${paceSelect(pace ?? 'relaxed', 'data-room-pace')}`
  }`;
}

const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index);

function advice(bank: number, comfortable: boolean): string {
  if (bank <= 0) return ' Ajoutez un paquet ou réduisez la distribution.';
  return comfortable ? '' : ' Une banque plus fournie est recommandée.';
}
