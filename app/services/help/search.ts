/*
 * Draws the search over the help questions and narrows it while the player types. `helpSearch`
 * renders every question and hides those that do not match; afterwards the field and the tabs
 * write to `view`, and `updateHelpSearch` adjusts the elements already on the page. Because query
 * and category live in `view`, a complete redraw arrives at the same selection.
 */
import { registerControls, registerFields, registerForms } from '../../core/actions';
import { mascotAsset } from '../../core/theme';
import { html, icon, type Markup, tabs } from '../../kit';
import { keptOpen } from '../../kit/disclosure';
import { HELP_CATEGORIES, HELP_FAQ, type HelpCategory, matchingHelp } from './questions';
import { view } from './view';

/**
 * Zero takes the singular in French: `0 réponse`, `1 réponse`, `2 réponses`.
 */
const count = (found: number) => `${found} réponse${found > 1 ? 's' : ''}`;

/** The search over the questions. It changes in place, so that typing is never interrupted. */
export function helpSearch(): Markup {
  const { query, category } = view;
  const found = matchingHelp(query, category);
  return html`<div class="help-search"><h2>Trouver une réponse</h2><img src="${mascotAsset()}" alt="" width="200" height="236">
<form id="help-search" role="search">${icon('search')}<input type="search" data-help-query aria-label="Rechercher dans l’aide" placeholder="Code, micro, salon…" autocomplete="off" value="${query}"></form></div>
${tabs('Sujets de l’aide', 'data-help-category', Object.entries(HELP_CATEGORIES), category)}
<p class="help-count" role="status">${count(found.length)}</p>
<div class="help-questions">${HELP_FAQ.map((question) => {
    const { id, answer } = question;
    const isFound = found.includes(question);
    const isOpen = keptOpen(`faq-${id}`, Boolean(query) && isFound);
    return html`<details class="disclosure" data-navigation-disclosure="faq-${id}" data-faq="${id}"${!isFound && html` hidden`}${
      isOpen && html` open`
    }><summary class="list-row"><span><b>${question.question}</b></span>${icon('chevron', 'row-end')}</summary><p class="bubble below">${answer}</p></details>`;
  })}</div>
<div class="help-missing stack" ${found.length > 0 && html`hidden`}><h3>Pas encore la bonne réponse ?</h3><p class="muted">Décrivez votre problème à l’équipe. Votre demande et ses réponses resteront réunies ici.</p><div><button type="button" class="btn link" data-support-compose>Écrire à l’assistance${icon('arrow')}</button></div></div>`;
}

/**
 * Repeats on the existing elements what `helpSearch` decides when it draws: rows, tabs, count and
 * the way to the team. A change to one has to be made in the other, and the elements must be on
 * the page already.
 */
function updateHelpSearch(): void {
  const found = new Set(matchingHelp(view.query, view.category).map(({ id }) => id));
  for (const row of document.querySelectorAll<HTMLDetailsElement>('[data-faq]')) {
    row.hidden = !found.has(row.dataset.faq!);
    // A match is opened because the term may stand only in its answer. Clearing the query closes
    // nothing again.
    if (view.query && !row.hidden) row.open = true;
  }
  for (const tab of document.querySelectorAll<HTMLElement>('[data-help-category]'))
    tab.ariaPressed = String(tab.dataset.helpCategory === view.category);
  // The set holds one id per question found, so its size is the number of answers.
  document.querySelector('.help-count')!.textContent = count(found.size);
  document.querySelector<HTMLElement>('.help-missing')!.hidden = found.size > 0;
}

registerFields({
  helpQuery: {
    input: (_, { value }) => {
      view.query = value;
      updateHelpSearch();
    },
  },
});
registerControls({
  helpCategory: (category) => {
    // The cast holds because the tabs are made from the entries of `HELP_CATEGORIES`.
    view.category = category as HelpCategory;
    updateHelpSearch();
  },
});
// The answers stand there already; Enter must not reload the page.
registerForms({ '#help-search': () => {} });
