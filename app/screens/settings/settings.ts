/*
 * Draws the settings screen from the current state, in four sections over two columns. Its
 * controls hold no handlers: each carries a data attribute that names a setting or a destination,
 * and the change or click is matched by that attribute. The small helpers at the end give rows,
 * switches and selects one shape. Some controls are drawn disabled because of another setting, so
 * what can be used depends on the state at the time of drawing.
 */
import type { Settings } from '../../../shared/protocol/settings';
import { native } from '../../core/native';
import { state } from '../../core/state';
import { button, choices, field, header, html, icon, listRow, type Markup, switchLabel } from '../../kit';
import { disclosure, keptOpen } from '../../kit/disclosure';
import { appearanceSettings } from './appearance';
import { isOn, SOUND_MOODS, voiceVolume, volumeSlider } from './fields';
import './settings.css';

/**
 * The stored value comes first, then the text shown. Values are plain strings here, so the
 * compiler won't notice one that the settings don't know.
 */
type Choices = readonly (readonly [value: string, text: string])[];

/**
 * The seconds are just words for the player; choosing an entry stores its first element, such as
 * `quick`.
 */
const PACES: Choices = [
  ['relaxed', 'Détendu · 4 à 7 s'],
  ['normal', 'Naturel · 2 à 4 s'],
  ['quick', 'Rapide · 1 à 2 s'],
];
const GRAPHICS: Choices = [
  ['auto', 'Automatique · recommandé'],
  ['economy', 'Économie'],
  ['quality', 'Qualité'],
];
const SPEEDS: Choices = [
  ['slow', 'Douce'],
  ['normal', 'Naturelle'],
  ['fast', 'Rapide'],
];

export const settingsScreen = (): Markup =>
  html`${header(
    'Paramètres',
    'Le son, le jeu et le confort de votre écran.',
    html`<span class="settings-saved">${icon('check')}Enregistrement automatique</span>`,
  )}
<div class="screen-grid settings"><div>${section('Audio et jeu', sound())}${section('Affichage', display())}</div>
<aside aria-label="Compte et application">${section('Compte et confidentialité', account())}${section('Application', application())}</aside></div>`;

const section = (title: string, body: Markup) =>
  html`<section class="settings-section"><h2>${title}</h2>${body}</section>`;

/**
 * Turning the sound off disables the effects volume, the music switch, the music volume and the
 * sound mood. The voice volume and the pace of the robots stay usable, since neither depends on
 * the effects. The music volume is also disabled when the music alone is off.
 */
function sound(): Markup {
  const { settings } = state;
  const mute = !settings.sound;
  return html`<div class="rows">${toggle(
    'sound',
    'Effets et musique',
    'Les sons des cartes et la musique. Le vocal reste indépendant.',
  )}<div class="stack">${volumeSlider('Volume des effets', 'volume', mute)}${voiceVolume(
    'Réception du vocal et des messages audio. Le micro se règle dans le salon.',
  )}</div>${group(
    'music',
    'Musique et rythme',
    html`${toggle('ambience', 'Musique du salon', 'Pendant la navigation et les parties.', mute)}${volumeSlider(
      'Volume de la musique',
      'ambienceVolume',
      mute || !settings.ambience,
    )}${select(
      'Ambiance des sons',
      html`data-comfort="soundMood"`,
      SOUND_MOODS,
      settings.soundMood,
      'Le rythme et l’intensité des effets.',
      mute,
    )}${select(
      'Rythme des robots',
      html`data-pace`,
      PACES,
      settings.botPace,
      'La réflexion du robot reste visible.',
    )}`,
  )}${destination('settings', 'Règles des parties', 'Distribution, attaques et défenses', html`data-route="rules"`)}</div>`;
}

/**
 * The device group appears only in the native app. Captions and the screen lock take their state
 * from `isOn`, which counts a missing value as on, whereas the other switches read the setting
 * directly.
 */
function display(): Markup {
  const { settings } = state;
  // Both must allow movement: the app's own setting and the device. If either says no, the card
  // speed is disabled and its hint gives the reason. The device is asked at each draw, so a change
  // there shows at the next one.
  const isMoving = settings.motion && !matchMedia('(prefers-reduced-motion: reduce)').matches;
  return html`${appearanceSettings()}<div class="rows"><div class="stack">${select(
    'Qualité du décor 3D',
    html`data-comfort="graphics"`,
    GRAPHICS,
    settings.graphics,
    'La 3D s’adapte aussi à la puissance et à la température de l’appareil.',
  )}<small>Appliqué à la prochaine vue 3D.</small></div>${toggle(
    'motion',
    'Animations',
    'La réduction des animations de votre appareil reste prioritaire.',
  )}<div class="stack">${select(
    'Vitesse des cartes',
    html`data-animation-speed`,
    SPEEDS,
    settings.animationSpeed,
    isMoving
      ? 'Pour la distribution, la pioche et les cartes posées.'
      : 'Les animations sont réduites ou désactivées.',
    !isMoving,
  )}</div>${group(
    'readability',
    'Lisibilité et aide',
    html`${comfortToggle('highContrast', 'Contraste renforcé', 'Renforce les cartes et les commandes.', settings.highContrast)}${comfortToggle(
      'actionCaptions',
      'Actions en texte',
      'Affiche les dernières actions pendant la partie.',
      isOn('actionCaptions'),
    )}${toggle('mascot', 'Aide de Pimlo', 'Son bouton d’aide et sa présence à la table.')}`,
  )}${
    native &&
    group(
      'device',
      'Sur cet appareil',
      html`${toggle('haptics', 'Vibrations', 'Un retour tactile lors des actions.')}${switchLabel(
        html`data-setting="keepAwake"`,
        'Garder l’écran allumé',
        html`<small>Seulement lorsque la partie est affichée.</small>`,
        isOn('keepAwake'),
      )}`,
    )
  }</div>`;
}

/**
 * The three rows lead on by different attributes: an account mode, a route and a legal page. A row
 * given the wrong kind would look the same but not reach its place.
 */
const account = () =>
  html`<div class="rows">${destination(
    'user',
    'Mon compte',
    'Connexion, e-mail et sécurité',
    html`data-account-mode="login"`,
  )}${destination('smile', 'Mon profil', 'Pseudo, avatar et confidentialité', html`data-route="profile"`)}${destination(
    'shield',
    'Mes données',
    'Exporter ou supprimer mes données',
    html`data-legal="deletion"`,
  )}</div>`;

function application(): Markup {
  // Read from the page's head at each draw. Where the tag is missing or empty, the row about the
  // app shows a general text instead of a version.
  const version = document.querySelector<HTMLMetaElement>('meta[name="korvane-version"]')?.content;
  return html`<div class="rows">${destination(
    'bell',
    'Notifications',
    'Annonces et préférences de réception',
    html`data-route="notifications"`,
  )}${destination('refresh', 'Mises à jour', 'Vérifier la dernière version', html`data-route="updates"`)}${destination(
    'help',
    'Aide et assistance',
    'Réponses, didacticiel et demandes',
    html`data-route="help"`,
  )}${destination(
    'info',
    'À propos de Korvane',
    version ? `Version ${version}` : 'Éditeur et informations',
    html`data-route="about"`,
  )}</div><div class="settings-connection"><small>Connexion automatique au serveur</small>${button(
    'Vérifier la connexion',
    'check-connection',
    {
      class: 'link',
    },
  )}</div>`;
}

/**
 * Each key maps to itself if its setting is a boolean and to `never` if not; indexing by all the
 * keys then leaves the union of the boolean ones. `-?` keeps `undefined` from optional settings
 * out of that union.
 */
type Flag = { [Name in keyof Settings]-?: Settings[Name] extends boolean ? Name : never }[keyof Settings];

/**
 * Marked with `data-setting`, whose handler also gives a tap as feedback. The state is read here,
 * so the caller can't pass one that disagrees with the settings.
 */
const toggle = (setting: Flag, title: string, text: string, disabled = false) =>
  switchLabel(
    html`data-setting="${setting}"`,
    title,
    html`<small>${text}</small>`,
    state.settings[setting],
    disabled,
  );

/**
 * Marked with `data-comfort`, whose handler stores the value without a tap. The caller passes the
 * state, because a setting that may be missing needs `isOn` to decide it.
 */
const comfortToggle = (setting: Flag, title: string, text: string, checked: boolean) =>
  switchLabel(html`data-comfort="${setting}"`, title, html`<small>${text}</small>`, checked);

/**
 * `attrs` must hold the attribute that ties the select to its setting; without it the select would
 * show a value but a change would go nowhere.
 */
const select = (
  label: string,
  attrs: Markup,
  entries: Choices,
  value: string,
  hint: string,
  disabled = false,
) =>
  field(
    label,
    html`<select ${attrs}${disabled && html` disabled`}>${choices(entries, value)}</select>`,
    hint,
  );

/**
 * For rows that lead elsewhere, hence the chevron at the end; `attrs` says where.
 */
const destination = (symbol: string, title: string, text: string, attrs: Markup) =>
  listRow(title, attrs, { icon: symbol, text, end: 'chevron' });

/**
 * The same prefixed id goes to the disclosure and to `keptOpen`, so a group the player has opened
 * is found again when the screen is redrawn.
 */
const group = (id: string, title: string, body: Markup) =>
  disclosure(`settings-${id}`, title, undefined, body, keptOpen(`settings-${id}`));
