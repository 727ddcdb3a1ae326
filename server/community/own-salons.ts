import { accountSections } from '../accounts/sections';
import type { Store } from '../core/database';

export interface OwnSalons {
  /** The salon that the player has arranged, as the page sent it; nothing when none has come. */
  find(playerId: string): unknown;
  /** How much of a guest's salon is kept. */
  sizeOf(playerId: string): number;
  /** For a guest, who keeps nothing else on the server: the salon as JSON. */
  save(playerId: string, salon: string): void;
}

/** An account keeps its salon with its other choices; a guest's page sends it by itself. */
export function ownSalons(store: Store): OwnSalons {
  const sections = accountSections(store);
  const save = store.prepare('REPLACE INTO salons (player_id, salon) VALUES (?, ?)');
  const load = store.prepare('SELECT salon FROM salons WHERE player_id = ?').pluck();
  const size = store.prepare('SELECT length(salon) FROM salons WHERE player_id = ?').pluck();
  return {
    sizeOf: (playerId) => (size.get(playerId) as number | undefined) ?? 0,
    find: (playerId) => {
      const kept = sections.find(playerId, 'salon')?.value;
      if (kept) return kept;
      const sent = load.get(playerId) as string | undefined;
      return sent && JSON.parse(sent);
    },
    save: (playerId, salon) => void save.run(playerId, salon),
  };
}
