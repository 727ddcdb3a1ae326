import { parseAddress } from '../../shared/address';
import type { Room } from '../../shared/protocol/room';
import { isDevelopmentHost, migratedGameOrigin, type ServerTrust, validateServerAddress } from './origins';

export interface Invitation {
  code: string;
  server: string;
}

export interface InvitationLinks {
  web: string;
  /** Opens the Android application. */
  app: string;
  /** Only this machine can follow the web link. */
  local: boolean;
}

/** The code that newcomers enter the room with. */
export const codeForNewcomers = ({ code, inviteCode }: Room): string => inviteCode || code;

const isRoomCode = (code: string) => /^[0-9A-F]{6}$/.test(code);

/** The room code in what somebody copied: with a gap in it, or with a sentence or a link around it. */
export function roomCodeIn(text: string): string | undefined {
  const joined = text.replace(/\s/g, '').toUpperCase();
  return isRoomCode(joined) ? joined : text.match(/\b[0-9a-f]{6}\b/i)?.[0].toUpperCase();
}

/** Reads a link of either kind; refusals are shown to the player as they are. */
export function parseInvitation(value: string, trust?: ServerTrust): Invitation {
  const url = parseAddress(value);
  if (!url) throw new Error('Ce lien d’invitation est incomplet. Demandez-en un nouveau.');
  const app = url.protocol === 'korvane:' && url.host === 'join';
  if (!app && url.protocol !== 'https:' && url.protocol !== 'http:')
    throw new Error('Invitation non reconnue.');
  const code = (url.searchParams.get(app ? 'room' : 'join') ?? '').toUpperCase();
  if (!isRoomCode(code)) throw new Error('Le code de cette invitation est invalide.');
  // A web link invites to the server that it points to, whatever else it may claim.
  const server = app ? (url.searchParams.get('server') ?? '') : url.origin;
  return { code, server: migratedGameOrigin(validateServerAddress(server, trust)) };
}

export function invitationLinks(server: string, code: string, trust?: ServerTrust): InvitationLinks {
  const origin = migratedGameOrigin(validateServerAddress(server, trust));
  if (!isRoomCode(code)) throw new Error('Code de salon invalide.');
  return {
    web: `${origin}/?join=${code}`,
    app: `korvane://join?${new URLSearchParams({ server: origin, room: code })}`,
    local: isDevelopmentHost(new URL(origin).hostname),
  };
}
