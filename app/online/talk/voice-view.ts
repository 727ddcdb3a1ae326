/*
 * Draws the live voice area of the conversation panel from the shared voice state, the room and
 * the host's policy. showVoice is the way in: it finds the parts of the panel, which must already
 * be in the page, and hands refill the markup for people, status, quality and buttons. The helpers
 * above it only turn the present state into text or markup.
 */
import type { VoiceParticipant } from '../../../shared/protocol/talk';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { html, icon, type Markup } from '../../kit';
import { participantAvatar } from '../../people/participants';
import { isActivating, isListening, participants, voice } from '../voice/state';
import { refill } from './refill';
import { isTextOnly, maySpeakNow, memberName, panelPart, roomPolicy } from './state';
import { listeningButton, microphoneButton, resumeButton } from './voice-buttons';

/** How live voice stands for the player, in one line. */
function statusText(): string {
  // The first reason that applies wins. Whoever is suspended also counts as text-only, so this
  // must come before the next check, or a suspension would read as watching.
  if (state.online.room?.voice?.allowed === false) return 'Discussion suspendue';
  if (isTextOnly()) return 'Spectateur · chat écrit';
  if (!roomPolicy().live) return 'Vocal désactivé par l’hôte';
  if (!maySpeakNow()) return 'Micro bloqué par l’hôte · écoute disponible';
  if (!('RTCPeerConnection' in window)) return 'Vocal direct indisponible sur cet appareil';
  if (voice.error) return voice.error;
  if (isActivating() || voice.isJoining) return 'Connexion au vocal…';
  if (!voice.isJoined) {
    // The room lists this player although this page has not joined, so another tab or device holds
    // the place.
    const isElsewhere = participants().some(({ id }) => id === currentIdentity());
    return isElsewhere ? 'Vocal ouvert dans un autre onglet ou appareil' : 'Reconnexion au vocal…';
  }
  const { connected } = voice;
  // 0 gives "En attente", 1 gives "1 relié" and 3 gives "3 reliés".
  const company = connected ? `${connected} relié${connected > 1 ? 's' : ''}` : 'En attente';
  return `${company} · ${voice.isMuted ? 'micro coupé' : 'micro actif'}`;
}

function participant({ id, muted }: VoiceParticipant): Markup {
  const isOwn = id === currentIdentity();
  const name = memberName(id);
  // Somebody may be listed for voice without being among the room's members; the avatar is then
  // made from the id and the fallback name.
  const member = state.online.room?.members.find((person) => person.id === id);
  const speaks = voice.speaking.includes(id);
  return html`<li class="${muted ? 'muted-voice' : 'open-voice'}${speaks && ' speaking'}" aria-label="${name} · micro ${muted ? 'coupé' : 'actif'}"><span>${participantAvatar(member ?? { id, name }, currentIdentity())}${
    speaks ? html`<i></i>` : icon(muted ? 'mic-off' : 'mic')
  }</span><b>${name}${isOwn && ' · vous'}</b></li>`;
}

function qualityBadge(): Markup | false {
  const { reception, isJoined, connected } = voice;
  // A rating needs a joined page, at least one connection, listening switched on and a reception
  // that has been measured.
  if (isTextOnly() || !roomPolicy().live || !isJoined || !connected || !isListening() || !reception)
    return false;
  const { level, label, detail } = reception;
  return html`<small class="${level}" role="img" title="${detail}" aria-label="${label}. ${detail}">${label}</small>`;
}

export function showVoice(): void {
  const area = panelPart('.live-voice')!;
  area.classList.toggle('live', !voice.isMuted);
  area.classList.toggle('warning', voice.error !== '');
  refill(panelPart('.voice-people')!, html`${participants().map(participant)}`);
  const silence = isListening() ? '' : 'Écoute coupée ici · ';
  refill(
    panelPart('.voice-state [role="status"]')!,
    html`${icon(voice.isMuted ? 'mic-off' : 'mic')}<span>${silence}${statusText()}</span>`,
  );
  refill(panelPart('.voice-quality')!, html`${qualityBadge()}`);
  refill(
    panelPart('.voice-buttons')!,
    html`${microphoneButton('btn', true)}${!isTextOnly() && resumeButton('btn', 'Écouter la conversation')}${listeningButton('btn', isTextOnly())}`,
  );
}
