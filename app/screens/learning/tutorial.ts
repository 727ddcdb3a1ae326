/*
 * Shows the tutorial one lesson at a time and moves through it. The lesson's index is kept in
 * state.tutorial and read through shown(), while the verdict on the last answer sits in
 * state.screens.tutorialAnswer as an empty text, 'correct' or 'wrong'. Choosing a card sets the
 * verdict and renders again, and opening a lesson empties it. Going on from the last lesson marks
 * the tutorial as done and leads to the setup page.
 */
import { type Card, cardLabel } from '../../../shared/game';
import { clamp } from '../../../shared/values';
import { registerActions, registerControls } from '../../core/actions';
import { feedback } from '../../core/feedback';
import { holdPageWhile } from '../../core/hold-page';
import { hub } from '../../core/hub';
import { change } from '../../core/persist';
import { state } from '../../core/state';
import { button, cardImage, header, html, icon, type Markup, rowContent } from '../../kit';
import { LESSONS, type Lesson } from './lessons';
import { lessonStage, showStageStart } from './lessons-stage';

const last = LESSONS.length - 1;

/** The saved place may come from a version that had more lessons. */
const shown = () => clamp(Math.floor(state.tutorial), 0, last);

export function tutorial(): Markup {
  const index = shown();
  const lesson = LESSONS[index]!;
  // Compared with undefined because 0 is a valid answer, the first card. A lesson that asks turns
  // its cards into buttons and holds back the continue button until the verdict is 'correct'.
  const asks = lesson.answer !== undefined;
  return html`<div class="lessons">${header(
    'Apprenez avec Pimlo',
    'Un petit tour de table, des cartes à essayer. Votre complice vous accompagne à chaque étape.',
  )}
${lessonStage(
  {
    title: lesson.title,
    place: `Étape ${index + 1} sur ${LESSONS.length}`,
    text: lesson.text,
    question: asks ? lesson.question : undefined,
    narrator: 'Pimlo vous explique les règles',
    cards: html`${lesson.top && html`${cardImage(lesson.top)}${icon('arrow')}`}${lesson.cards.map(
      (card, place) => (asks ? choice(card, place) : cardImage(card)),
    )}`,
  },
  html`<div class="lesson-question">${asks ? result() : html`<p>${lesson.question}</p>`}</div>
<div class="tutorial-actions">${button('Précédent', 'lesson-prev', { icon: 'back', disabled: index === 0 })}${
    index === last
      ? button('Jouer ma première partie', 'lesson-next', { class: 'primary', icon: 'play' })
      : button('Continuer', 'lesson-next', {
          class: 'primary',
          iconAfter: 'arrow',
          disabled: asks && state.screens.tutorialAnswer !== 'correct',
        })
  }</div>${button('Essayer les situations de jeu', 'practice', { class: 'wide', icon: 'play' })}`,
)}
<details class="disclosure"><summary class="list-row">${rowContent('Choisir une étape', { end: 'chevron' })}</summary><ol class="lesson-steps" aria-label="Étapes du didacticiel">${LESSONS.map(
    step,
  )}</ol></details></div>`;
}

function step({ short }: Lesson, index: number): Markup {
  const current = shown();
  // With the third lesson open, index 2, the first two show a tick and the third its number. Once
  // the tutorial is done, every step has a tick, whichever one is open.
  const isPassed = state.tutorialDone || index < current;
  return html`<li><button type="button" class="lesson-step${isPassed && ' done'}${index === current && ' active'}" data-lesson="${index}"${
    index === current && html` aria-current="step"`
  }><span>${isPassed ? '✓' : index + 1}</span>${short}</button></li>`;
}

/** The card that the last answer chose. */
let chosen: number | undefined;
// A given answer, right or wrong, counts as something to keep on the page.
holdPageWhile(() => state.page.route === 'tutorial' && state.screens.tutorialAnswer !== '');

function choice(card: Card, place: number): Markup {
  // False for the other cards, and empty for the chosen one after open() has cleared the verdict.
  // That is why chosen can keep its old value from one lesson to the next.
  const verdict = place === chosen && state.screens.tutorialAnswer;
  return html`<button type="button" class="lesson-choice${verdict && ` ${verdict}`}" data-answer="${place}" aria-label="Choisir ${cardLabel(card)}" aria-describedby="lesson-result">${cardImage(
    card,
  )}${verdict && icon(verdict === 'correct' ? 'check' : 'close')}</button>`;
}

const RESULTS: Record<string, [tone: string, text: string]> = {
  correct: ['good', 'Exactement ! Bien joué.'],
  wrong: ['error', 'Presque ! Regardez la règle et essayez une autre carte.'],
};

function result(): Markup {
  // Before an answer there is no entry, so tone and text are empty. The paragraph is drawn all the
  // same, because the card buttons refer to its id in aria-describedby.
  const [tone, text] = RESULTS[state.screens.tutorialAnswer] ?? ['', ''];
  return html`<p id="lesson-result" class="notice ${tone}" role="status" aria-live="polite">${text}</p>`;
}

/**
 * Expects an index within the lessons. The verdict is emptied before the render; otherwise the new
 * lesson would start with the previous lesson's result.
 */
function open(index: number): void {
  state.screens.tutorialAnswer = '';
  change((shared) => (shared.tutorial = index));
  hub.render();
  showStageStart();
}

function answer(place: number): void {
  // A strict comparison, so place must be a number; the registration below converts the text of
  // the data attribute.
  const isRight = place === LESSONS[shown()]!.answer;
  chosen = place;
  state.screens.tutorialAnswer = isRight ? 'correct' : 'wrong';
  if (isRight) feedback('success');
  hub.render();
}

function next(): void {
  // The index stops at the last lesson. Finishing leaves state.tutorial there and sets
  // tutorialDone instead.
  if (shown() < last) {
    open(shown() + 1);
    return;
  }
  change((shared) => (shared.tutorialDone = true));
  hub.navigate('setup');
  feedback('success');
}

registerActions({ 'lesson-prev': () => open(Math.max(0, shown() - 1)), 'lesson-next': next });
registerControls({
  lesson: (index) => open(Number(index)),
  answer: (place) => answer(Number(place)),
});
