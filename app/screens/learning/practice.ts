/*
 * Draws and drives the practice page from four module variables: the exercise id, the ordered card
 * selection, the chosen opponent and the last verdict. Handlers registered at the end change these
 * variables, and practiceScreen rebuilds the markup from them. The cards shown and the cards
 * judged come from separate deals by practiceGame, which agree because a deal depends on the
 * exercise id alone. A successful verdict locks the hand and enables the button to the next
 * exercise; opening an exercise clears the attempt.
 */
import { type Card, cardLabel } from '../../../shared/game';
import { registerActions, registerControls, registerFields } from '../../core/actions';
import { sayAloud } from '../../core/aloud';
import { feedback } from '../../core/feedback';
import { holdPageWhile } from '../../core/hold-page';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { button, cardImage, choices, field, header, html, type Markup, rowContent } from '../../kit';
import { lessonStage, showStageStart } from './lessons-stage';
import {
  type Evaluation,
  evaluatePractice,
  OPPONENTS,
  PRACTICES,
  type PracticeSituation,
  practiceGame,
  situationOf,
} from './situations';
import './practice.css';

/** The exercise on show. It belongs to the page alone: no exercise touches a game or a result. */
let current = PRACTICES[0]!.id;
/**
 * Card ids in the order they were picked, which is the order in which they are played.
 */
let selected: string[] = [];
let target = '';
let result: Evaluation | undefined;
// True once there is something to lose: a picked card, or an exercise other than the first.
holdPageWhile(() => state.page.route === 'practice' && (selected.length > 0 || current !== PRACTICES[0]!.id));

export function practiceScreen(): Markup {
  const situation = situationOf(current);
  const { discard, players } = practiceGame(current);
  // Undefined before an attempt, false after a failed one. The notice below therefore tests result
  // first, so that it has no error tone before the player has tried.
  const isDone = result?.success;
  return html`<div class="lessons">${header(
    html`<span class="unbroken">Entraînez-vous</span> avec Pimlo`,
    `${PRACTICES.length} situations à essayer, sans modifier votre partie ni vos résultats.`,
  )}
${lessonStage(
  {
    title: situation.title,
    text: situation.goal,
    narrator: '',
    cards: html`<figure>${cardImage(discard[0]!)}<figcaption>Carte sur la table</figcaption></figure>`,
  },
  html`<div class="practice-hand" role="group" aria-label="Votre main d’entraînement">${players[0]!.hand.map(handCard)}</div>
<div class="lesson-question">${situation.target && targetSelect()}
<p id="practice-result" class="notice ${result && (isDone ? 'good' : 'error')}" role="status">${
    result?.explanation ?? 'Sélectionnez vos cartes dans l’ordre, puis essayez le coup.'
  }</p></div>
<div class="practice-actions">${button('Essayer ce coup', 'practice-play', {
    class: isDone ? '' : 'primary',
    icon: 'play',
    disabled: !selected.length || isDone,
    attrs: html`aria-describedby="practice-result"`,
  })}${button('Recommencer', 'practice-reset', { icon: 'refresh' })}${button(
    'Situation suivante',
    'practice-next',
    { class: isDone ? 'primary' : 'link', iconAfter: 'arrow', disabled: !isDone },
  )}</div>
<button type="button" class="btn link" data-route="tutorial">Revoir les explications du didacticiel</button>`,
)}
<details class="disclosure"><summary class="list-row">${rowContent('Choisir une situation', {
    end: 'chevron',
  })}</summary><nav class="lesson-steps" aria-label="Situations d’entraînement">${PRACTICES.map(way)}</nav></details></div>`;
}

const way = ({ id, title }: PracticeSituation, index: number) =>
  html`<button type="button" class="lesson-step${id === current && ' active'}" data-practice="${id}"${
    id === current && html` aria-current="step"`
  }><span aria-hidden="true">${index + 1}</span>${title}</button>`;

function handCard(card: Card): Markup {
  // indexOf gives -1 for a card that isn't picked, so 0 means unpicked and picked cards count from
  // 1: the second id in selected gets 2.
  const place = selected.indexOf(card.id) + 1;
  return html`<button type="button" class="practice-card" data-practice-card="${card.id}" aria-label="${cardLabel(card)}" aria-pressed="${String(place > 0)}"${
    result?.success && html` disabled`
  }>${cardImage(card)}${place > 0 && html`<span class="select-number">${place}</span>`}</button>`;
}

const targetSelect = () =>
  field(
    'Qui reçoit la pénalité ?',
    html`<select data-practice-target>${choices(
      [['', 'Choisir un adversaire'], ...OPPONENTS.map(({ id, name }) => [id, name] as const)],
      target,
    )}</select>`,
  );

function clear(): void {
  selected = [];
  target = '';
  result = undefined;
}

/**
 * Also restarts the current exercise when given its own id. showStageStart comes after the render,
 * once the new exercise has been drawn.
 */
function open(id: string): void {
  current = id;
  clear();
  hub.render();
  showStageStart();
}

/**
 * Toggles a card. Removing one closes the gap: with A, B, C picked, dropping A makes B number 1,
 * and picking A again puts it last as 3. The old verdict goes because it judged another selection.
 */
function select(card: string): void {
  if (!result?.success) {
    selected = selected.includes(card) ? selected.filter((id) => id !== card) : [...selected, card];
    result = undefined;
  }
  hub.render();
}

function play(): void {
  try {
    // The empty option of the select becomes undefined, which stands for no target. Refused moves
    // arrive as exceptions, and the catch turns their message into an ordinary failed verdict.
    result = evaluatePractice(current, selected, target || undefined);
  } catch (error) {
    result = { success: false, explanation: (error as Error).message };
  }
  // Must come before the focus call below: the next button is disabled until a render has seen the
  // success.
  hub.render();
  if (!result.success) return;
  feedback('success');
  // What changes while the focus moves away is not read out by itself.
  sayAloud(result.explanation);
  // The button that was pressed can't be used again.
  document.querySelector<HTMLElement>('[data-action="practice-next"]')?.focus({ preventScroll: true });
}

function next(): void {
  const place = PRACTICES.findIndex(({ id }) => id === current);
  // Wraps round: from the last of the nine exercises, (8 + 1) % 9 is 0, the first.
  open(PRACTICES[(place + 1) % PRACTICES.length]!.id);
}

// The reset is wrapped in a function so that it reads current when pressed, not when registered.
registerActions({ 'practice-play': play, 'practice-reset': () => open(current), 'practice-next': next });
registerControls({ practice: open, practiceCard: select });
registerFields({
  practiceTarget(_, { value }) {
    target = value;
    result = undefined;
  },
});
