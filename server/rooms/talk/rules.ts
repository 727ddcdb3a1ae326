import type { Relations } from '../../community/relations';
import type { Sanctions } from '../../notices/sanctions';

/** What keeps players from talking, whatever the host of their room allows. */
export type TalkRules = Pick<Relations, 'isBlocked'> & Pick<Sanctions, 'isMuted' | 'requireVoice'>;

export const NO_RULES: TalkRules = { isBlocked: () => false, isMuted: () => false, requireVoice: () => {} };
