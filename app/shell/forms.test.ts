// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { registerActions, registerForms } from '../core/actions';
import { html } from '../kit';
import { begunFields } from '../kit/begun-fields';
import { fill } from '../kit/fill';
import { listenToControls } from './controls';

/**
 * The form and the button share this mock, so one prepared answer serves either way of sending.
 */
const server = vi.fn();
registerForms({ '#message': server, '#search': () => {} });
registerActions({ join: server });
listenToControls();

/** The page is drawn again and again, with what has been typed into the first field. */
const draw = (text = '') =>
  fill(
    document.body,
    html`<form id="message"><input name="text" value="${text}"><button data-action="join" type="button"></button></form><form id="search"><input name="text"></form>`,
  );
function type(form: string, text: string): void {
  const field = document.querySelector<HTMLInputElement>(`#${form} input`)!;
  field.value = text;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}
const begun = () => begunFields().map(({ value }) => value);
/**
 * The listeners are asynchronous and dispatching doesn't wait for them. A timer runs after the
 * promise callbacks already queued, so the outcome is settled by then.
 */
const settled = () => new Promise((done) => setTimeout(done));
/**
 * Dispatched by hand, the event skips the browser's own validation; it must bubble to reach the
 * listener on the document.
 */
const submit = (form: string) => {
  document.getElementById(form)!.dispatchEvent(new SubmitEvent('submit', { bubbles: true }));
  return settled();
};
const press = () => {
  document.querySelector('button')!.click();
  return settled();
};

// Each test starts with words typed into the first field and then drawn again as its value, so
// "begun" has to survive a new drawing.
beforeEach(() => {
  server.mockReset();
  draw();
  type('message', 'Le micro');
  draw('Le micro');
});

test.each<[what: string, send: () => Promise<unknown>, answer?: () => unknown]>([
  ['another form', () => submit('search')],
  ['a refusal', () => submit('message'), () => Promise.reject(new Error('Serveur inaccessible.'))],
  ['a refusal that the form itself tells', () => submit('message'), () => false],
  ['a refusal of what a button has sent', press, () => Promise.reject(new Error('Serveur inaccessible.'))],
])('what was typed is still begun after %s', async (_, send, answer = () => {}) => {
  // The search field holds the same words, so sending it must not forget the message merely
  // because the texts are equal.
  type('search', 'Le micro');
  server.mockImplementation(answer);
  await send();
  draw('Le micro');
  expect(begun()).toEqual(['Le micro']);
});

// The first submission succeeds, which makes "Le micro" the text already sent. Typing "Le son" and
// going back to it leaves nothing new to send.
test('a field that says again what it said before is not begun, nor is one that says nothing', async () => {
  await submit('message');
  type('message', 'Le son');
  type('message', 'Le micro');
  expect(begun()).toEqual([]);
  type('message', '');
  expect(begun()).toEqual([]);
});

test.each([
  ['the form', () => submit('message')],
  ['a button', press],
])('what %s has sent is begun no more, and what was added meanwhile is', async (_, send) => {
  // The field changes while the first sending still runs, so only the text it held at the start
  // may be forgotten. The second sending gets the mock's plain answer and takes the rest.
  server.mockImplementationOnce(() => type('message', 'Le micro se coupe'));
  await send();
  expect(begun()).toEqual(['Le micro se coupe']);
  await send();
  expect(begun()).toEqual([]);
  draw('Le micro se coupe');
  expect(begun()).toEqual([]);
});
