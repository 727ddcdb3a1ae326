/*
 * Stands in for a portrait, with two capital letters cut from a name or with an SVG emblem whose
 * colour and symbol come from a robot's persona.
 */
import { botPersona } from '../../shared/bots';
import { html, type Markup, raw } from '../../shared/markup';
import { iconPath } from './icon';

export const initials = (name: string): string => (name || 'J').trim().slice(0, 2).toUpperCase();

/** The emblem of a robot; its persona follows its seat when it has none of its own. */
export function botAvatar(robot: { id: string; name?: string; avatar?: string | null }): Markup {
  // `robot-20` gives 20, and an id that doesn't end in digits gives 0.
  const persona = botPersona(robot.avatar, Number(/\d+$/.exec(robot.id)?.[0] ?? 0));
  const { color } = persona;
  // The 22 and 88 after the colour are its opacity, about 13% and 53%, which takes a colour
  // written as six hex digits. An empty name counts as none.
  return html`<svg class="robot-emblem" viewBox="0 0 48 48" role="img" aria-label="Emblème de ${
    robot.name || persona.name
  }"><rect x="2" y="2" width="44" height="44" rx="15" fill="${color}22" stroke="${color}88"/><g transform="translate(10 10) scale(1.15)" fill="none" stroke="${color}" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round">${raw(iconPath(persona.symbol, 'compass'))}</g></svg>`;
}
