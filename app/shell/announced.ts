import { mascotAsset } from '../core/theme';
import { header, html, icon, type Markup } from '../kit/index';
import { pageName } from './frame-routes';
import './announced.css';

interface Way {
  label: string;
  icon: string;
  /** The attribute that leads there. */
  target: Markup;
}

const to = (route: string) => html`data-route="${route}"`;
const HOME: Way = { label: 'Revenir à l’accueil', icon: 'home', target: to('home') };

interface Announcement {
  title?: string;
  /** What the player can do meanwhile. */
  text: string;
  way: Way;
}

const ANNOUNCEMENTS: Record<string, Announcement> = {
  updates: {
    text: 'Le numéro de votre version est affiché dans « À propos ».',
    way: { label: 'Voir ma version', icon: 'info', target: to('about') },
  },
};

/** The page of a screen that is still being built: it says so, and leads on to what works today. */
export function announcement(route: string): Markup {
  const { title = pageName(route), text, way } = ANNOUNCEMENTS[route]!;
  return html`<div class="announced">${header(title, 'Cette page est en préparation.')}
<div class="empty-state"><img src="${mascotAsset()}" alt="" width="200" height="236"><p>${text}</p>${link(way, 'primary')}${
    way !== HOME && link(HOME, 'link')
  }</div></div>`;
}

const link = ({ label, icon: symbol, target }: Way, face: string) =>
  html`<button type="button" class="btn ${face}" ${target}>${icon(symbol)}${label}</button>`;
