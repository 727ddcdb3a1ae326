import type { Content } from '../../../shared/markup';
import { mascotAsset, mascotClass } from '../../core/theme';
import { html, type Markup } from '../../kit';
import './lessons.css';

interface Stage {
  title: string;
  /** Beside the title. */
  place?: string;
  /** What Pimlo says, and how he is named for whoever can't see him. */
  text: string;
  /** What he asks. It stands above the cards that answer it. */
  question?: string;
  narrator: string;
  /** What lies on the table. */
  cards: Content;
}

/** Pimlo tells at the left, the player tries at the right; on a phone he stands on the table. */
export const lessonStage = ({ title, place, text, question, narrator, cards }: Stage, body: Markup): Markup =>
  html`<section class="lesson" aria-labelledby="lesson-title"><header><h2 id="lesson-title" tabindex="-1">${title}</h2>${
    place && html`<p class="muted">${place}</p>`
  }</header><div class="narrator"><p class="bubble">${text}${question && html`<strong>${question}</strong>`}</p><img class="${mascotClass()}" src="${mascotAsset()}" alt="${narrator}" width="100" height="118"></div><div class="lesson-felt">${cards}</div>${body}</section>`;

/** The next lesson is read from its title on, wherever the button of the last one was. */
export function showStageStart(): void {
  const title = document.querySelector<HTMLElement>('#lesson-title');
  title?.focus({ preventScroll: true });
  if (title && (title.getBoundingClientRect().top < 0 || isQuestionHidden()))
    title.scrollIntoView({ behavior: 'instant' });
}

/** On a phone the bar with the way on lies over the end of a long lesson. */
function isQuestionHidden(): boolean {
  const question = document.querySelector('.lesson-question');
  const actions = document.querySelector('.tutorial-actions');
  if (!question || !actions) return false;
  return question.getBoundingClientRect().bottom > actions.getBoundingClientRect().top;
}
