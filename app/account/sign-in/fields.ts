import { html, icon, type Markup } from '../../kit';

export interface PasswordOptions {
  required?: boolean;
  /** A password that exists already has the length that it has. */
  current?: boolean;
}

export const passwordField = (
  name: string,
  label: string,
  { required = true, current = false }: PasswordOptions = {},
): Markup =>
  html`<div class="field"><label for="account-${name}">${label}</label><div class="password-field"><input id="account-${name}" name="${name}" type="password" autocomplete="${
    current ? 'current-password' : 'new-password'
  }" ${current ? html`minlength="1"` : html`minlength="12" placeholder="Au moins 12 caractères"`} maxlength="128"${
    required && html` required`
  }><button type="button" class="icon-button" data-reveal-password aria-pressed="false" aria-label="Afficher le mot de passe">${icon('eye')}</button></div></div>`;

/** A field whose value must be free on the server; what the server says stands below it. */
export const checkedField = (name: 'name' | 'email', label: string, attributes: Markup): Markup =>
  html`<div class="field"><label for="account-${name}">${label}</label><input id="account-${name}" name="${name}" required ${attributes} data-check-availability="${name}" aria-describedby="account-${name}-availability"><small id="account-${name}-availability" data-availability="${name}" aria-live="polite"></small></div>`;

/** One field over six places; each digit lies on a card of its own. */
export const codeField = (): Markup =>
  html`<div class="field"><label for="account-code">Code à 6 chiffres</label><div class="code-field"><input id="account-code" name="code" required inputmode="numeric" autocomplete="one-time-code" pattern="[0-9]{6}" placeholder="000000" spellcheck="false" autocapitalize="off" data-account-code aria-describedby="account-code-hint"><span aria-hidden="true">${Array(
    6,
  ).fill(
    html`<i></i>`,
  )}</span></div><small id="account-code-hint">Saisissez le code reçu par e-mail. Il est valable 10 minutes.</small></div>`;
