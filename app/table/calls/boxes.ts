/*
 * Turns a waiting announcement into the box that is shown and the sound that goes with it. BOXES
 * holds one function for each kind, which picks the French wording and the form from the item;
 * announcement() calls the right one and puts the result into common markup. Nothing is displayed
 * or played here: the caller receives both and decides when to use them.
 */
import { SUIT_NAME, SUIT_SYMBOL, suitColor } from '../../../shared/game/cards';
import { html, type Markup } from '../../../shared/markup';
import type { SoundKind } from '../../core/sound';
import { icon } from '../../kit/icon';
import type { AnnouncementItem, AnnouncementKind } from './items';

interface Box {
  /** Large calls and commands stand in the middle, compact ones near the top, outcomes carry an icon. */
  form: 'call' | 'compact' | 'command' | 'outcome';
  heading: string;
  line: string;
  above?: Markup;
  /**
   * Left out when the box is to appear in silence.
   */
  sound?: SoundKind;
}

/** Keeps phones from drawing the suit as an emoji. */
const AS_TEXT = '\ufe0e';

/**
 * The Record type demands an entry for each kind, so a new kind without a box fails the type
 * check.
 */
const BOXES: Record<AnnouncementKind, (item: AnnouncementItem) => Box> = {
  tinka: ({ name }) => ({
    form: 'call',
    heading: 'Tinka',
    line: `${name} · une dernière carte`,
    sound: 'tinka',
  }),
  zobra: ({ name }) => ({
    form: 'call',
    heading: 'Zobra',
    line: `${name} a terminé sa main`,
    sound: 'zobra',
  }),
  'jack-defense': ({ text }) => ({
    form: 'compact',
    heading: 'Valet : pénalité contrée',
    line: text ?? '',
  }),
  'duel-restart': () => ({
    form: 'command',
    heading: 'Double Zobra',
    line: 'Deux cartes à chacun. Le duel continue.',
    sound: 'double-zobra',
  }),
  // Without a family the jack leaves play free: the heading says so and no suit symbol stands
  // above it.
  command: ({ family, name }) => ({
    form: 'command',
    heading: family ? SUIT_NAME[family] : 'Jeu libre',
    line: `Le valet de ${name}`,
    above:
      family &&
      html`<i class="suit ${suitColor(family)}" aria-hidden="true">${SUIT_SYMBOL[family]}${AS_TEXT}</i>`,
    sound: 'jack-command',
  }),
  penalty: ({ amount, name, effect }) => ({
    form: 'compact',
    heading: `Pénalité +${amount}`,
    line: name ?? '',
    // An effect label has been heard for it already.
    sound: effect ? undefined : 'penalty',
  }),
  stopped: ({ name }) => ({ form: 'compact', heading: 'Tour bloqué', line: name ?? '', sound: 'stopped' }),
  victory: () => ({
    form: 'outcome',
    heading: 'Victoire !',
    line: 'Vous remportez Korvane.',
    above: icon('award'),
    sound: 'success',
  }),
  // Only the wording depends on spectator; icon, form and sound stay the same.
  defeat: ({ spectator }) => ({
    form: 'outcome',
    heading: spectator ? 'Vous restez spectateur' : 'Partie terminée',
    line: spectator
      ? 'Vous restez dans le salon pour observer les prochaines manches.'
      : 'Vous pouvez rejouer ensemble ou retourner au salon.',
    above: icon('refresh'),
    sound: 'defeat',
  }),
};

export function announcement(item: AnnouncementItem): { markup: Markup; sound?: SoundKind } {
  const { form, heading, line, above, sound } = BOXES[item.kind](item);
  // Form and kind both become classes. The presentation code looks for "compact" to move a box to
  // the player's seat, so that name is more than styling.
  const markup = html`<div class="announcement ${form} ${item.kind}">${above}<strong>${heading}</strong><p>${line}</p></div>`;
  return { markup, sound };
}
