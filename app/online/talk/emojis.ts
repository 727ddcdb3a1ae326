/*
 * Puts emojis into the chat field and opens and closes the picker that offers them. Whether the
 * picker is open is kept nowhere but in the element's own hidden property. A chosen emoji passes
 * through writeEmoji, which checks the policy, inserts it, remembers it when it fitted, and then
 * closes the picker whether it fitted or not.
 */
import { LONGEST_MESSAGE } from '../../../shared/limits';
import { toast } from '../../core/toast';
import { fill } from '../../kit/fill';
import { CHAT_EMOJIS, rememberEmoji } from '../../table/reactions/emojis';
import { emojiPicker } from '../../table/reactions/picker';
import { panelPart, policy } from './state';
import { fitConversation } from './view';

/** Puts the emoji in place of what is selected; false when it is none of ours or would not fit. */
export function insertChatEmoji(field: HTMLInputElement | HTMLTextAreaElement, emoji: string): boolean {
  if (!CHAT_EMOJIS.includes(emoji)) return false;
  const { value, maxLength } = field;
  const start = field.selectionStart ?? value.length;
  const end = field.selectionEnd ?? start;
  const limit = maxLength > 0 ? maxLength : LONGEST_MESSAGE;
  // The selected part is replaced, so it doesn't count: with a limit of 10, a full field with 3
  // selected still takes an emoji of length 2, because 10 - 3 + 2 = 9.
  if (value.length - (end - start) + emoji.length > limit) return false;
  field.setRangeText(emoji, start, end, 'end');
  // setRangeText fires no input event, so whatever follows the typing learns of the change only
  // through this one.
  field.dispatchEvent(new Event('input', { bubbles: true }));
  return true;
}

const picker = () => panelPart('#chat-emoji-picker');
const opener = () => panelPart('[data-social="emojis"]');

export const isChoosingEmoji = (): boolean => picker()?.hidden === false;

export function openEmojis(): void {
  const place = picker()!;
  fill(place, emojiPicker());
  place.hidden = false;
  // Without a tabindex the section could not take the focus below; -1 keeps it out of the tab
  // order.
  place.tabIndex = -1;
  opener()!.ariaExpanded = 'true';
  fitConversation();
  place.focus({ preventScroll: true });
}

export function closeEmojis(returnFocus = false): void {
  if (!isChoosingEmoji()) return;
  picker()!.hidden = true;
  opener()!.ariaExpanded = 'false';
  if (returnFocus) opener()!.focus();
}

export function writeEmoji(emoji: string): void {
  const field = panelPart<HTMLTextAreaElement>('textarea')!;
  if (!policy().text || field.hidden) return;
  if (insertChatEmoji(field, emoji)) rememberEmoji(emoji);
  else toast(`Le message est limité à ${LONGEST_MESSAGE} caractères.`);
  closeEmojis(true);
}
