import { html, type Markup } from '../../kit';

export interface ResendOptions {
  action?: 'resend' | 'resend-pending' | 'reset-code';
  /** From when on a new code may be asked for, in milliseconds since the epoch. */
  at?: number;
  /** The server can't send mails. */
  unavailable?: boolean;
  label?: string;
}

const secondsUntil = (at: number) => Math.max(0, Math.ceil((at - Date.now()) / 1000));

const textOf = (label: string, wait: number) => (wait > 0 ? `${label} (${wait} s)` : label);

/** Asks for a new code, and counts down while it is too early for one. */
export function resendButton({
  action = 'resend',
  at = 0,
  unavailable = false,
  label = 'Renvoyer le code',
}: ResendOptions = {}): Markup {
  const wait = secondsUntil(at);
  return html`<button type="button" class="btn" data-account-action="${action}" data-account-resend-at="${at || 0}" data-resend-label="${label}"${
    unavailable && html` data-mail-unavailable="true"`
  }${(unavailable || wait > 0) && html` disabled`}>${textOf(label, wait)}</button>`;
}

/** Brings every such button on the page in line with the clock. */
export function paintResendButtons(): void {
  for (const button of document.querySelectorAll<HTMLButtonElement>('[data-account-resend-at]')) {
    const { accountResendAt, resendLabel = '', mailUnavailable, accountSending } = button.dataset;
    const wait = secondsUntil(Number(accountResendAt));
    button.textContent = textOf(resendLabel, wait);
    const isDone = button.closest('form')?.dataset.completed !== undefined;
    button.disabled = wait > 0 || isDone || mailUnavailable !== undefined || accountSending !== undefined;
  }
}
