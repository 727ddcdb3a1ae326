import type { AnnouncementAction } from '../../../shared/announcement-action';
import {
  type NotificationAppearance,
  normalizeNotificationAppearance,
} from '../../../shared/notification-appearance';
import { html, icon, type Markup } from '../../kit';
import './dialog.css';

/** Gives a notice its size. Letters grow with those that the player has chosen for the whole page. */
export function applyNotificationAppearance(element: HTMLElement, value: unknown): NotificationAppearance {
  const appearance = normalizeNotificationAppearance(value);
  const { preset, ...sizes } = appearance;
  element.classList.add('notification-sized');
  element.dataset.notificationSize = preset;
  for (const [name, size] of Object.entries(sizes)) {
    element.style.setProperty(`--notice-${name}`, name.endsWith('Font') ? `${size / 16}rem` : `${size}px`);
  }
  return appearance;
}

/** The focus goes to the notice as a whole: a key pressed just then must not press one of its buttons. */
export function openNotificationDialog(dialog: HTMLDialogElement): void {
  dialog.tabIndex = -1;
  dialog.showModal();
  dialog.focus({ preventScroll: true });
  dialog.scrollTop = 0;
}

/** `origin` had the focus before, and gets it back. */
export function closeNotificationDialog(dialog: HTMLDialogElement, origin: Element | null): void {
  dialog.close();
  dialog.remove();
  if (origin?.isConnected) (origin as HTMLElement).focus({ preventScroll: true });
}

interface Notice {
  symbol: string;
  brand: string;
  /** Begins the ids of the heading and the text, by which the dialog is named. */
  id: string;
  title: string;
  text: string;
  actions: Markup;
}

const noticeMarkup = ({ symbol, brand, id, title, text, actions }: Notice): Markup =>
  html`<div class="notice-emblem" aria-hidden="true">${icon(symbol)}</div><p class="notice-brand">Korvane · ${brand}</p><h2 id="${id}-title">${title}</h2><p id="${id}-description" class="notice-text">${text}</p><div class="notice-actions">${actions}</div>`;

export function announcementMarkup(
  { title, body, action }: { title?: string; body?: string; action?: AnnouncementAction },
  { preview = false } = {},
): Markup {
  return noticeMarkup({
    symbol: 'bell',
    brand: preview ? 'Aperçu' : 'Annonce',
    id: 'announcement',
    title: title || 'Votre annonce',
    text: body || 'Le message apparaîtra ici.',
    actions: html`${
      action &&
      html`<button type="button" class="btn primary" data-announcement-action>${action.label}</button>`
    }<button type="button" class="btn" data-announcement-open>Mes notifications</button><button type="button" class="btn link" data-announcement-later>Plus tard</button>`,
  });
}

export const sanctionMarkup = (title: string, sentence: string): Markup =>
  noticeMarkup({
    symbol: 'shield',
    brand: 'Votre compte',
    id: 'sanction',
    title,
    text: sentence,
    actions: html`<button type="button" class="btn primary" data-sanction-understood>J’ai compris</button><button type="button" class="btn link" data-sanction-help>Contacter l’assistance</button>`,
  });

/** `primary` is the notice's main control, a button or a link. */
export const releaseMarkup = (release: { version: string; description: string; primary: Markup }): Markup =>
  noticeMarkup({
    symbol: 'download',
    brand: release.version,
    id: 'release',
    title: 'Une nouvelle mise à jour est disponible',
    text: release.description,
    actions: html`${release.primary}<button type="button" class="btn" data-release-later>Plus tard</button>`,
  });
