/*
 * Draws the host's part of the conversation options: the channels, one button for all microphones,
 * and a row for each other member. showHostSettings hides the whole part from everybody else. The
 * buttons carry data attributes that name the command and its target, and their state comes from
 * roomPolicy, so a press shows only once the policy has changed.
 */
import { canUseVoice } from '../../../shared/game';
import type { Member } from '../../../shared/protocol/room';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { html, icon, type Markup } from '../../kit';
import { refill } from './refill';
import { isHost, panelPart, roomPolicy, talk } from './state';

/** The channels that the host opens and closes. */
const CHANNELS = [
  ['text', 'chat', 'Écrit'],
  ['recorded', 'mic', 'Messages vocaux'],
  ['live', 'volume', 'Vocal direct'],
  ['reactions', 'smile', 'Réactions'],
] as const;
/**
 * Follows from the first entry of each row above, so a new row extends the type as well.
 */
export type Channel = (typeof CHANNELS)[number][0];

/**
 * While a change is under way the buttons are disabled, which matches changePolicy turning away a
 * second one.
 */
const waiting = () => talk.isChanging && html` disabled`;

const channelButton = ([channel, symbol, name]: (typeof CHANNELS)[number]): Markup => {
  const isOn = roomPolicy()[channel];
  return html`<button type="button" class="choice" data-social="channel" data-channel="${channel}" aria-pressed="${String(isOn)}"${waiting()}>${icon(symbol)}<b>${name}</b><small>${isOn ? 'Autorisé' : 'Désactivé'}</small></button>`;
};

function muteAllButton(): Markup {
  const { muteAll } = roomPolicy();
  return html`<button type="button" class="btn small wide" data-social="mute-all" aria-pressed="${String(muteAll)}"${waiting()}>${icon('mic-off')}${muteAll ? 'Débloquer les micros' : 'Bloquer tous les micros'}</button>`;
}

/**
 * The button is also disabled for a member who can't use voice in the current game. The
 * crossed-out icon then appears even if the host has blocked nothing; aria-pressed tells the
 * host's block alone.
 */
function microphoneRow({ id, name }: Member): Markup {
  const isBlocked = roomPolicy().mutedIds.includes(id);
  const hasVoice = canUseVoice(state.online.room?.game, id);
  const label = `${isBlocked ? 'Débloquer' : 'Bloquer'} le micro de ${name}`;
  return html`<li><span>${name}</span><button type="button" class="icon-button" data-social="host-mute" data-peer="${id}" aria-label="${label}" title="${label}" aria-pressed="${String(isBlocked)}"${
    (talk.isChanging || !hasVoice) && html` disabled`
  }>${icon(isBlocked || !hasVoice ? 'mic-off' : 'mic')}</button></li>`;
}

export function showHostSettings(): void {
  panelPart('.conversation-settings')!.hidden = !isHost();
  if (!isHost()) return;
  // The host gets no row, and neither do bots, except temporary ones.
  const others = state.online.room!.members.filter(
    ({ id, bot, temporaryBot }) => id !== currentIdentity() && (!bot || temporaryBot),
  );
  // refill leaves a part alone when its markup is the same, so one changed microphone doesn't
  // redraw the channels.
  refill(panelPart('.channels')!, html`${CHANNELS.map(channelButton)}`);
  refill(panelPart('.all-microphones')!, muteAllButton());
  refill(panelPart('.microphones')!, html`${others.map(microphoneRow)}`);
}
