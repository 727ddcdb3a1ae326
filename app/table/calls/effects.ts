/*
 * Turns game events into a sound and a short floating label. presentCardEffect has gameEffect
 * translate the event, asks the ledger whether it is new, plays the sound and then picks a place:
 * penalties paid by others show at their seat, the rest above the top card. Both ways end in
 * comeAndGo, which removes the box after LABEL_LIFE; leaving the table removes it sooner.
 */
import type { GameEvent } from '../../../shared/game/types';
import { html } from '../../../shared/markup';
import { currentIdentity } from '../../core/server';
import { gameSound, type SoundKind } from '../../core/sound';
import { state } from '../../core/state';
import { element } from '../../kit/fill';
import { whenTableLeft } from '../when-left';
import { hitSeat, liftEffects, placeAbove, placeAtSeat, spareSeats, wantsMotion } from './place';
import './announce.css';

const LABEL_LIFE = 1100;

interface GameEffect {
  kind: string;
  sound: SoundKind;
  label: string;
  amount?: number;
  [field: string]: unknown;
}

type Present = (amount: number, attackRank?: string) => [sound: SoundKind, label: string];

/**
 * Only exactly 1 takes the singular, so zero reads "0 cartes reçues".
 */
const plural = (amount: number, one: string, many: string) => `${amount} ${amount === 1 ? one : many}`;

const EFFECTS: Record<string, Present> = {
  attack: (amount, rank) => [rank === 'JOKER' ? 'attack-joker' : 'attack-seven', `Attaque +${amount}`],
  counterattack: (amount) => ['counterattack', `Riposte +${amount}`],
  cancel: () => ['defense', 'Pénalité annulée'],
  transfer: (amount) => ['transfer', `Pénalité transmise +${amount}`],
  redirect: (amount) => ['redirect', `Pénalité redirigée +${amount}`],
  paid: (amount) => ['penalty', plural(amount, 'carte reçue', 'cartes reçues')],
  ace: (amount) => ['ace', `As · ${plural(amount, 'tour', 'tours')}`],
};

/** Games saved before effects had a record of their own say only which card it was. */
const CUES: Record<string, GameEffect> = {
  'attack-seven': { kind: 'attack', sound: 'attack-seven', label: 'Attaque' },
  'attack-joker': { kind: 'attack', sound: 'attack-joker', label: 'Attaque' },
  defense: { kind: 'cancel', sound: 'defense', label: 'Pénalité annulée' },
  transfer: { kind: 'transfer', sound: 'transfer', label: 'Pénalité transmise' },
  redirect: { kind: 'redirect', sound: 'redirect', label: 'Pénalité redirigée' },
  ace: { kind: 'ace', sound: 'ace', label: 'As' },
};

export function gameEffect({
  kind,
  cue,
  effect,
}: Pick<GameEvent, 'kind' | 'cue' | 'effect'>): GameEffect | undefined {
  // Without a record only a play with a known cue has an effect; other cues find nothing in CUES
  // and give undefined.
  if (!effect) return kind === 'play' && cue ? CUES[cue] : undefined;
  // Text such as '4' becomes 4; a missing or unreadable amount becomes 0, and so does a negative
  // one.
  const amount = Math.max(0, Number(effect.amount) || 0);
  const present = EFFECTS[effect.kind];
  // A kind without an entry in EFFECTS lends its own name to the sound and gets the fixed label.
  const [sound, label] = present
    ? present(amount, effect.attackRank)
    : [effect.kind as SoundKind, 'Double Zobra'];
  // The spread comes first, so that the cleaned amount replaces the one in the record.
  return { ...effect, amount, sound, label };
}

/** Remembers what has been presented, because every render brings the same log again. */
export function createGameEffectLedger(limit = 300) {
  const taken = new Set<string>();
  const has = (key: string, id: number) => taken.has(`${key}:${id}`);
  return {
    has,
    take(key: string, { id }: Pick<GameEvent, 'id'>): boolean {
      if (has(key, id)) return false;
      taken.add(`${key}:${id}`);
      // A Set keeps the order of insertion, so its first value is the oldest. One key goes in and
      // at most one comes out, which holds the size at the limit: with 300, the 301st event drops
      // the first.
      if (taken.size > limit) taken.delete(taken.values().next().value!);
      return true;
    },
  };
}

const ledger = createGameEffectLedger();

/** Sounds and labels what a card did, at the moment it lands. `key` names the round. */
export function presentCardEffect(key: string, event: GameEvent): void {
  const effect = gameEffect(event);
  // The event is taken before the page's visibility is looked at: what happened in a hidden tab
  // counts as presented and is not caught up on later.
  if (!effect || !ledger.take(key, event) || document.hidden) return;
  gameSound(effect.sound, { eventKey: `${key}:role:${event.id}` });
  // The sound has been played by now; away from the table only the label is left out.
  if (effect.kind === 'double-zobra' || state.page.route !== 'game') return;
  if (effect.kind === 'paid') {
    // The player's own penalty is announced.
    if (event.playerId !== currentIdentity()) showAtSeat(effect, event.playerId);
    return;
  }
  const target = document.getElementById('top-card') ?? document.querySelector('.table-arena');
  if (target) showLabel(effect, target);
}

const effectBox = ({ kind, label }: GameEffect) =>
  // Where actions are told in words, screen readers have heard it already.
  element(
    html`<div class="card-role-effect effect-${kind}" role="status" aria-hidden="${String(state.settings.actionCaptions !== false)}">${label}</div>`,
  );

function showAtSeat(effect: GameEffect, playerId: string | undefined) {
  // Only one paid penalty is shown at a time, so a newer one clears the label and the ring before
  // it.
  for (const earlier of document.querySelectorAll('.effect-paid, .hit-seat')) earlier.remove();
  const box = effectBox(effect);
  // It must be in the page before it is placed, because placeAtSeat measures its width and height.
  document.body.append(box);
  placeAtSeat(box, playerId);
  comeAndGo(box);
  const ring = hitSeat(playerId);
  if (!ring) return;
  document.body.append(ring);
  comeAndGo(ring);
}

function showLabel(effect: GameEffect, target: Element) {
  const box = effectBox(effect);
  document.body.append(box);
  placeAbove(box, target, { rise: 30, side: 96, top: 70, bottom: 130 });
  // Runs after placeAbove, since it measures where the label stands before it moves it away from
  // the seats.
  spareSeats(box);
  liftEffects(box);
  comeAndGo(box);
}

function comeAndGo(box: HTMLElement) {
  if (wantsMotion())
    box.animate(
      [
        { opacity: 0.3, transform: 'translateY(5px)' },
        { opacity: 1, transform: 'none' },
      ],
      {
        duration: 180,
        easing: 'ease-out',
        fill: 'forwards',
      },
    );
  setTimeout(() => box.remove(), LABEL_LIFE);
}

// Timers of boxes removed here still run out; removing a box a second time does nothing.
whenTableLeft(() => {
  for (const box of document.querySelectorAll('.card-role-effect, .hit-seat')) box.remove();
});
