import type { Profiles } from '../accounts/profiles';
import type { Sessions } from '../accounts/sessions';
import type { Sync } from '../accounts/sync';
import type { Store } from '../core/database';
import type { Api } from '../core/http';
import type { Timers } from '../core/timers';
import type { Rooms } from '../rooms/rooms';
import type { Rights } from '../shop/rights';
import { registerDevices } from './devices';
import { registerFriends } from './friends';
import { registerInvitations } from './invitations';
import { createNotices, registerNotices } from './notices';
import { registerPlayerSearch } from './players';
import { registerPresence } from './presence';
import { privacyChoices } from './privacy';
import type { Relations } from './relations';
import { registerReports } from './reports';
import { registerVisits } from './visits';

/** How players find each other, and what they ask of each other outside a room. */
export function registerCommunity(
  api: Api,
  store: Store,
  sessions: Sessions,
  profiles: Profiles,
  sync: Sync,
  relations: Relations,
  rooms: Rooms,
  timers: Timers,
  rightsOf: Rights['listOf'],
): void {
  const allows = privacyChoices(store, relations);
  const notices = createNotices(store, timers, relations);
  registerFriends(api, sessions, rooms, relations, notices);
  registerVisits(api, store, sessions, profiles, sync, relations, allows, rightsOf);
  const invitationFor = registerInvitations(api, store, sessions, rooms, timers, relations, notices, allows);
  registerNotices(api, store, sessions, timers, relations, invitationFor);
  const onlinePlayers = registerPresence(api, store, sessions, timers);
  registerPlayerSearch(api, store, sessions, profiles, relations, allows, onlinePlayers);
  registerDevices(api, sessions);
  registerReports(api, store, sessions, timers);
}
