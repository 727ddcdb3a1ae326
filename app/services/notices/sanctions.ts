import type { Inbox, Sanction } from '../../../shared/protocol/notices';
import { api } from '../../core/api';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { takeBackToast } from '../../core/toast';
import { fill } from '../../kit/fill';
import { isOccupied } from '../attention';
import { closeNotificationDialog, openNotificationDialog, sanctionMarkup } from './dialog';

const TITLES: Record<string, string> = {
  warning: 'Avertissement',
  mute: 'Discussion suspendue',
  ban: 'Compte suspendu',
};
export const sanctionTitle = ({ kind }: Sanction): string => TITLES[kind] ?? 'Information de votre compte';

let untold: Sanction[] = [];
/** An answer that was on its way at that moment still calls them new. */
const understood = new Set<string>();

/** Whatever the player has switched off, a sanction is told; only a hand is played to its end before. */
export function tellSanctions(inbox?: Inbox): void {
  if (inbox) untold = inbox.sanctions.filter(({ isNew }) => isNew);
  untold = untold.filter(({ id }) => !understood.has(id));
  const [sanction] = untold;
  if (!sanction || document.hidden || state.page.route === 'game' || isOccupied()) return;
  untold = untold.slice(1);
  takeBackToast(sanction.sentence);
  show(sanction);
}

function show(sanction: Sanction): void {
  const origin = document.activeElement;
  const dialog = document.createElement('dialog');
  dialog.className = 'release-splash';
  dialog.setAttribute('aria-labelledby', 'sanction-title');
  dialog.setAttribute('aria-describedby', 'sanction-description');
  fill(dialog, sanctionMarkup(sanctionTitle(sanction), sanction.sentence));
  const close = () => {
    closeNotificationDialog(dialog, origin);
    const { id } = sanction;
    understood.add(id);
    // It is told again when the server hasn't heard of it.
    api('/v1/inbox/read', 'POST', { id }).catch(() => understood.delete(id));
  };
  dialog.addEventListener('cancel', (event) => {
    event.preventDefault();
    close();
  });
  dialog.querySelector('[data-sanction-understood]')!.addEventListener('click', close);
  dialog.querySelector('[data-sanction-help]')!.addEventListener('click', () => {
    close();
    hub.navigate('help');
  });
  document.getElementById('announcement-root')!.append(dialog);
  openNotificationDialog(dialog);
}
