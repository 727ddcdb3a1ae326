/*
 * Draws the controls for the robots and for sound and pace, both on the new-game screen and in the
 * dialog over a running game. The functions read `state` and return markup without changing
 * anything. Edits come back through data attributes, whose handlers for the robots are registered
 * by importing `./fields`. The pace choice is shared by the roster, the sound settings and online
 * rooms.
 */
import { BOT_PERSONAS, createBotRoster } from '../../../shared/bots';
import { LONGEST_NAME, MOST_PLACES } from '../../../shared/limits';
import { native } from '../../core/native';
import { state } from '../../core/state';
import { botAvatar, choices, field, html, type Markup, raw, switchRow } from '../../kit';
import { disclosure } from '../../kit/disclosure';
import { isOn, voiceVolume, volumeSlider } from '../settings/fields';
import './fields';
import './panels.css';

/**
 * Each pair is the stored value, then the label the player reads. The value must match
 * `settings.botPace` for its option to be marked.
 */
const PACES = [
  ['relaxed', 'Détendu · environ 4 à 7 secondes'],
  ['normal', 'Naturel · environ 2 à 4 secondes'],
  ['quick', 'Rapide · environ 1 à 2 secondes'],
] as const;

const SPEEDS = [
  ['normal', 'Naturelle'],
  ['fast', 'Rapide'],
  ['slow', 'Douce'],
] as const;

/**
 * Pairs in the same form as the lists above, built from the personas, so a new persona appears
 * here by itself.
 */
const EMBLEMS = BOT_PERSONAS.map(({ id, name }) => [id, name] as const);

/** `attribute` says what the choice changes: the player's own robots, or those of an online room. */
export const paceSelect = (value: string, attribute = 'data-pace'): Markup =>
  field(
    'Rythme des robots',
    html`<select ${raw(attribute)}>${choices(PACES, value)}</select>`,
    'Le temps de réflexion reste visible, même sans animations.',
  );

/** The robots of the next game, one row for each seat beside the player. */
export function rosterEditor(): Markup {
  const { setup, settings } = state;
  // The saved number may be anything that was typed.
  const robots = createBotRoster(Math.min(setup.players, MOST_PLACES) - 1, setup.botProfiles);
  // The count comes from the roster and not from the saved number, so the sentence agrees with the
  // rows even when that number was cut. Two places give one robot and the singular.
  const whom = robots.length === 1 ? 'votre adversaire' : `vos ${robots.length} adversaires`;
  return html`<hr>${paceSelect(settings.botPace)}${disclosure(
    'setup-roster',
    `Personnaliser ${whom}`,
    undefined,
    html`<p class="muted">Chaque robot joue pour gagner. Son nom et son emblème lui appartiennent.</p>${robots.map(robotRow)}`,
  )}`;
}

/**
 * `index` counts from 0 and is the slot in `setup.botProfiles` that the handlers write to; only
 * the label adds 1. The row with `data-bot-name="1"` therefore reads "Nom du robot 2". The emblem
 * must stay inside the row, since a changed choice looks for it among its own ancestors.
 */
const robotRow = (robot: ReturnType<typeof createBotRoster>[number], index: number) =>
  html`<div class="robot-row">${botAvatar(robot)}${field(
    `Nom du robot ${index + 1}`,
    html`<input type="text" data-bot-name="${index}" maxlength="${LONGEST_NAME}" autocomplete="off" value="${robot.name}">`,
  )}${field(
    'Emblème',
    html`<select data-bot-avatar="${index}">${choices(EMBLEMS, robot.avatar)}</select>`,
  )}</div>`;

/** What can be heard and how fast the table moves, for the dialog over a running game. */
export function soundSettings(): Markup {
  const { settings } = state;
  // The row about keeping the screen on is added only when `native` is truthy. Everything else is
  // the same on each platform.
  return html`<h3>Le son du salon</h3>${switchRow(
    'sound',
    'Effets et musique',
    'Activer les sons des cartes et l’ambiance de la partie.',
    settings.sound,
  )}<small>Cartes, feutre, notes de victoire et ambiance musicale.</small>${volumeSlider(
    'Volume des effets',
    'volume',
  )}${switchRow(
    'ambience',
    'Ambiance musicale',
    'Une musique de salon douce pendant la navigation et la partie.',
    settings.ambience,
  )}${volumeSlider('Volume de l’ambiance', 'ambienceVolume')}${voiceVolume()}${field(
    'Vitesse des animations',
    html`<select data-animation-speed>${choices(SPEEDS, settings.animationSpeed)}</select>`,
  )}<hr>${paceSelect(settings.botPace)}${
    native &&
    switchRow(
      'keepAwake',
      'Garder l’écran allumé à la table',
      'Évite la veille pendant les longs tours. S’applique seulement quand la partie est affichée.',
      isOn('keepAwake'),
    )
  }`;
}
