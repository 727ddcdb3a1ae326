import type { PlayerInput } from '../game';
import { cleanPlayerName } from '../player-name';
import { botPersona } from './personas';

/** What the player changed about one robot of the set-up. */
export interface BotProfile {
  name?: string;
  avatar?: string;
}

/** A saved set-up may have holes where a robot was never changed. */
export function createBotRoster(
  count: number,
  profiles: readonly (BotProfile | null | undefined)[] = [],
): Required<PlayerInput>[] {
  return Array.from({ length: count }, (_, index) => {
    const profile = profiles[index];
    const persona = botPersona(profile?.avatar, index);
    const name = cleanPlayerName(String(profile?.name ?? '')) || persona.name;
    return { id: `robot-${index}`, name, avatar: persona.id, bot: true };
  });
}
