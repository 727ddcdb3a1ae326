/*
 * Sends the host's changes of the conversation policy to the room. A command reads the current
 * value from roomPolicy, asks for its opposite, and leaves the request and the drawing to
 * changePolicy.
 */
import type { RoomMessage } from '../../../shared/protocol/room';
import { roomMessage } from '../../core/room-message';
import type { Channel } from './host-settings';
import { isHost, roomPolicy, talk } from './state';
import { showConversation } from './view';

/** Changes what the host allows; one change at a time. */
async function changePolicy(change: Omit<RoomMessage & { type: 'conversation' }, 'type'>): Promise<void> {
  if (talk.isChanging || !isHost()) return;
  // Taken before the first drawing, which disables the buttons and so may cost the pressed one its
  // focus.
  const focused = document.activeElement as HTMLElement | null;
  talk.isChanging = true;
  showConversation();
  try {
    await roomMessage({ type: 'conversation', ...change });
  } finally {
    // The flag falls before the drawing, so that the buttons are enabled again when the focus
    // returns, also after a failed request.
    talk.isChanging = false;
    showConversation();
    if (talk.isOpen) focused?.focus({ preventScroll: true });
  }
}

export const HOST_COMMANDS = {
  channel({ dataset }: HTMLElement) {
    const channel = dataset.channel as Channel;
    return changePolicy({ settings: { [channel]: !roomPolicy()[channel] } });
  },
  'mute-all': () => changePolicy({ settings: { muteAll: !roomPolicy().muteAll } }),
  'host-mute': ({ dataset }: HTMLElement) =>
    changePolicy({ targetId: dataset.peer, muted: !roomPolicy().mutedIds.includes(dataset.peer!) }),
};
