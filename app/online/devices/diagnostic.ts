/*
 * Runs a connection check when asked, shows its result and attaches it to a request for help if
 * the player wants that. `diagnose()` times one request, adds the microphone permission and the
 * voice state, and stores what `safeDiagnostic()` lets through in the cache, from which the screen
 * draws. `diagnosticAttachment()` takes the stored result while it is recent and otherwise
 * measures again. The wish to attach lives in the cache as well, so the diagnostic page can set it
 * for the help form.
 */
import { registerFields } from '../../core/actions';
import { api } from '../../core/api';
import { emit } from '../../core/events';
import { pageVersion } from '../../core/installation';
import { native } from '../../core/native';
import { header, html, icon, type Markup, switchLabel } from '../../kit';
import { shortMoment } from '../../kit/moment';
import { addPlayerActions } from '../players/change';
import { errorLine, playerAction } from '../players/markup';
import { access, current, owner, refreshNetwork } from '../players/network';
import { voiceDiagnostic } from '../talk/door';
import { measuredList } from './measured';
import { type Diagnostic, safeDiagnostic } from './measures';
import './devices.css';

/**
 * In milliseconds: a result of 299999 ms is still attached as it is, one of 300000 ms is measured
 * anew.
 */
const STAYS_TRUE_FOR = 5 * 60_000;

/** A check that the player starts, of what online play stands on. */
export function connectionDiagnosticScreen(): Markup {
  const { loading, errors, diagnostic } = current();
  return html`<div class="stack">${header('Diagnostic de connexion', 'Un contrôle volontaire du service et de l’état du vocal.')}
<section class="panel stitched stack"><p>Ce contrôle n’active pas votre micro et n’enregistre aucune conversation.</p><button type="button" class="btn ${!diagnostic && 'primary'}" ${playerAction('diagnose')}${loading.diagnostic && html` disabled`}>${
    loading.diagnostic ? 'Vérification…' : 'Lancer le diagnostic'
  }</button>${errorLine(errors.diagnostic)}${diagnostic && results(diagnostic)}</section><button type="button" class="btn link" data-route="help">Aide et assistance${icon('arrow')}</button></div>`;
}

const results = (diagnostic: Diagnostic): Markup =>
  html`${measuredList(diagnostic)}<p class="muted">Mesuré le ${shortMoment(diagnostic.at)}. Sans adresse IP, jeton ou identifiant d’adversaire.</p><button type="button" class="btn primary" ${playerAction('diagnostic-help')}>Joindre à une demande d’aide</button>`;

async function microphonePermission(): Promise<string> {
  try {
    return (await navigator.permissions.query({ name: 'microphone' as PermissionName })).state;
  } catch {
    // A browser that does not know this permission name rejects the query, and one without
    // `navigator.permissions` throws at once; both end here.
    return 'unsupported';
  }
}

async function voiceStatus(): Promise<unknown> {
  try {
    // The reception is split off, and only its label goes on, as the quality.
    const { reception, ...status } = await voiceDiagnostic();
    return { ...status, quality: reception.label };
  } catch {
    // A failing voice part must not stop the whole check; without a value the voice counts as not
    // joined.
    return undefined;
  }
}

/** Measures anew; nothing when somebody else uses the device by then. */
async function diagnose(): Promise<Diagnostic | undefined> {
  const { cache, isHere } = await access();
  cache.loading.diagnostic = true;
  cache.errors.diagnostic = '';
  refreshNetwork();
  const start = performance.now();
  // A failed request is a finding here and no error: it becomes undefined, which makes `connected`
  // false below.
  const reply = await api('/v1/me/diagnostic').catch(() => undefined);
  // Taken before the microphone and the voice are asked, so that waiting for them does not count
  // as response time.
  const latencyMs = performance.now() - start;
  const [microphone, voice] = await Promise.all([microphonePermission(), voiceStatus()]);
  // After a change of player none of the measures reach the cache, and undefined tells
  // `diagnosticAttachment()` to give up.
  if (!isHere()) return undefined;
  if (!reply) {
    cache.errors.diagnostic =
      'Le service ne répond pas. Votre connexion ou le serveur peuvent être indisponibles.';
  }
  // Stored without a reply too, so that an outage can be shown and attached. The service's version
  // serves only where the page has none of its own.
  cache.diagnostic = safeDiagnostic({
    version: pageVersion() || reply?.version,
    platform: native ? 'android' : 'web',
    connected: reply !== undefined,
    latencyMs,
    microphone,
    voice,
  });
  cache.loading.diagnostic = false;
  refreshNetwork();
  return cache.diagnostic;
}

/** The box in a request for help that attaches a diagnostic. */
export const diagnosticSupportField = (): Markup =>
  html`<div>${switchLabel(
    html`name="attachDiagnostic" data-attach-diagnostic`,
    'Joindre un diagnostic de connexion et d’audio',
    html`<small>Facultatif : version, temps de réponse et état du micro. Sans voix enregistrée, IP ni jeton.</small>`,
    current().attachDiagnostic,
  )}<button type="button" class="btn link" data-route="diagnostic">Voir ce qui sera vérifié</button></div>`;

/** What the form's message ends with: nothing unless the player wants a diagnostic attached. */
export async function diagnosticAttachment(form: HTMLFormElement): Promise<string> {
  // A function, because the box is read twice: the player may untick it while the check runs, and
  // then nothing is attached.
  const isWanted = () => form.querySelector<HTMLInputElement>('[name=attachDiagnostic]')?.checked;
  if (!isWanted()) return '';
  const { cache, isHere } = owner();
  const isFresh = cache.diagnostic && Date.now() - cache.diagnostic.at < STAYS_TRUE_FOR;
  const diagnostic = isFresh ? cache.diagnostic : await diagnose();
  // Thrown, because an empty string would mean that no diagnostic was wanted.
  if (!diagnostic || !isHere()) throw new Error('Le compte a changé. Relancez votre envoi.');
  // The filter keeps a finite `at`, so the text bears the time of the measurement and not that of
  // sending.
  return isWanted()
    ? `\n\n[Diagnostic joint volontairement]\n${JSON.stringify(safeDiagnostic({ ...diagnostic }))}`
    : '';
}

export function clearDiagnosticAttachment(): void {
  current().attachDiagnostic = false;
}

addPlayerActions({
  diagnose,
  'diagnostic-help'() {
    // Set before the event, so that the help page can draw the box already ticked.
    current().attachDiagnostic = true;
    emit('korvane-extra-route', 'help');
  },
});
registerFields({
  attachDiagnostic: (_, field) => {
    current().attachDiagnostic = (field as HTMLInputElement).checked;
  },
});
