import { registerControls } from '../../core/actions';
import { html, icon, type Markup } from '../../kit';
import { showProfileView } from './links';

/** The frame of a part of the profile page, with the way back to the page. */
export const profilePart = (title: string, body: Markup): Markup =>
  html`<div class="profile-part stack"><div><button type="button" class="btn link" data-profile-view="overview">${icon('back')}Mon profil</button><h1>${title}</h1></div>${body}</div>`;

export const backToProfile = (text: string, face = ''): Markup =>
  html`<button type="button" class="btn ${face}" data-profile-view="overview">${text}</button>`;

/** What stands in a form on show, so that a render in mid-typing costs nobody a word. */
export function shownValues(formId: string): Record<string, string> | undefined {
  const form = document.querySelector<HTMLFormElement>(`#${formId}`);
  return form ? (Object.fromEntries(new FormData(form)) as Record<string, string>) : undefined;
}

registerControls({ profileView: showProfileView });
