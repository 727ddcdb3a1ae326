/*
 * Turns a filtered diagnostic into a description list. The row builders return plain strings, and
 * `measuredList()` alone puts them into markup. A missing measure becomes words and not a blank or
 * a zero, and without a joined conversation the voice part shrinks to two rows.
 */
import { html, type Markup } from '../../kit';
import type { Diagnostic, Microphone } from './measures';

type Voice = Diagnostic['voice'];
/**
 * The first string becomes the term, and each further one a paragraph of its own beneath it.
 */
type Row = [term: string, ...lines: string[]];

const MICROPHONE: Record<Microphone, string> = {
  granted: 'Accordée',
  denied: 'Refusée',
  prompt: 'À demander',
  unsupported: 'Non mesurable',
};

/** What the check has found, in the player's words. */
export const measuredList = ({ voice, ...measured }: Diagnostic): Markup =>
  html`<dl class="measures">${[...device(measured), ...conversation(voice)].map(
    ([term, ...lines]) =>
      html`<div><dt>${term}</dt><dd>${lines.map((line) => html`<p>${line}</p>`)}</dd></div>`,
  )}</dl><p class="muted">Les mesures décrivent les flux observés, sans garantir la fidélité du microphone ou du réseau. Aucun son n’a été enregistré.</p>`;

const device = ({
  connected,
  latencyMs,
  version,
  platform,
  microphone,
}: Omit<Diagnostic, 'voice'>): Row[] => [
  ['Connexion au service', connected ? `Disponible · ${latencyMs} ms` : 'Indisponible'],
  ['Application', `${version} · ${platform === 'android' ? 'Android' : 'Web'}`],
  ['Autorisation du micro', MICROPHONE[microphone]],
];

const GOAL: Row = ['Objectif audio', 'Opus · plafond de 256 kbit/s · 48 kHz'];

function conversation(voice: Voice): Row[] {
  if (!voice.joined) return [['Conversation vocale', 'Aucune réception en cours'], GOAL];
  return [
    ['Conversation vocale', 'Connectée'],
    ['Réception observée', voice.quality || 'Mesure en attente'],
    ['Votre micro', ownMicrophone(voice)],
    ...(voice.capture ? [captured(voice.capture)] : []),
    ...voice.peers.map(connection),
    GOAL,
  ];
}

function ownMicrophone({ muted, capture }: Voice): string {
  // The order matters: the player's own muting hides what the device reports. Without a capture
  // the answer is still "Actif".
  if (muted) return 'Coupé';
  if (capture?.muted) return 'Suspendu par l’appareil';
  return capture?.readyState === 'ended' ? 'Interrompu' : 'Actif';
}

function captured({ settings }: NonNullable<Voice['capture']>): Row {
  const { sampleRate, channelCount } = settings;
  // Rounded to a tenth of a kilohertz: 44100 / 100 = 441, then 441 / 10 = 44.1 kHz.
  const rate = sampleRate ? `${Math.round(Number(sampleRate) / 100) / 10} kHz` : 'Fréquence non fournie';
  const channels = channelCount === 1 ? 'Mono' : `${channelCount} canaux`;
  return ['Capture obtenue', `${rate} · ${channelCount ? channels : 'Canaux non fournis'}`];
}

/**
 * Only null means not measured yet; a rate of 0 is shown as 0 kbit/s.
 */
const flow = (rate: number | null) =>
  rate === null ? 'En attente de mesure' : `${rate.toLocaleString('fr-FR')} kbit/s`;

/**
 * The index counts from 0, so the first peer is number 1; the peers are told apart by that number
 * alone.
 */
function connection(peer: Voice['peers'][number], index: number): Row {
  const { outboundKbps, inboundKbps, codec, clockRate, bitrateControl } = peer;
  // `bitrateControl` has three cases: true and false choose between these texts, while null passes
  // them by in the last line of the row.
  const limit = bitrateControl
    ? 'Limite appliquée ; débit variable'
    : 'Limite de débit non confirmée par cet appareil';
  return [
    `Connexion audio ${index + 1}`,
    `Envoi : ${flow(outboundKbps)}`,
    `Réception : ${flow(inboundKbps)}`,
    `${codec || 'Codec non mesuré'}${clockRate ? ` · horloge ${clockRate / 1000} kHz` : ''}`,
    bitrateControl === null ? 'Commande du débit en attente' : limit,
  ];
}
