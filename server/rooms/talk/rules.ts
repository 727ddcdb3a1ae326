import type { IceServer } from '../../../shared/protocol/talk';
import type { Relations } from '../../community/relations';
import type { Sanctions } from '../../notices/sanctions';

/** What keeps players from talking, whatever the host of their room allows, and what helps their voices through. */
export interface TalkRules extends Pick<Relations, 'isBlocked'>, Pick<Sanctions, 'isMuted' | 'requireVoice'> {
  /** For the player's device, at this time. */
  iceServers(playerId: string, now: number): IceServer[];
}

export const NO_RULES: TalkRules = {
  isBlocked: () => false,
  isMuted: () => false,
  requireVoice: () => {},
  iceServers: () => [],
};
