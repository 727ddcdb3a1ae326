import { html, type Markup } from '../kit';
import { type Person, profileAvatar } from './avatar';
import { nameCard } from './name-card';
import './portrait-card.css';

/** Somebody as a court card: the portrait in the middle, the own initial and suit in the corner. */
export const portraitCard = (person: Person & { id: string; name: string }): Markup =>
  html`<span class="portrait-card">${profileAvatar(person, '', 'remote')}${nameCard(person)}</span>`;
