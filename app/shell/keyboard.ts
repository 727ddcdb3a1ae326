import { keepFocusInside } from '../kit/focus-cycle';
import { closeMascot } from './back';
import { closeModal, dialogKind } from './dialog';
import { closeLudoMenu } from './frame-menu';

/** Keys that belong to no single screen. */
export function onKey(event: KeyboardEvent): void {
  const card = (event.target as Element).closest?.('.hand-card');
  // With another key the arrows belong to the browser: Alt goes back.
  const plain = !event.altKey && !event.ctrlKey && !event.metaKey;
  if (card && plain) moveInHand(event, card);
  if (event.key === 'Escape' && !closeLudoMenu()) {
    if (dialogKind()) closeModal();
    else closeMascot();
  }
  if (event.key === 'Tab' && dialogKind()) keepFocusInside(document.getElementById('modal-root')!, event);
}

/** The arrows go round the hand, so that no end of it is far away. */
function moveInHand(event: KeyboardEvent, card: Element): void {
  const cards = [...document.querySelectorAll<HTMLElement>('.hand-card')];
  const position = cards.indexOf(card as HTMLElement);
  const targets: Record<string, number> = {
    ArrowLeft: position - 1,
    ArrowRight: (position + 1) % cards.length,
    Home: 0,
    End: -1,
  };
  const target = targets[event.key];
  if (target === undefined) return;
  event.preventDefault();
  const next = cards.at(target)!;
  next.focus({ preventScroll: true });
  next.scrollIntoView({ block: 'nearest', inline: 'nearest' });
}
