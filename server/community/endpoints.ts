/*
 * Wires the community features together in an order set by what they hand on: the notices exist
 * before friends and invitations use them, the invitations yield a lookup for the notice routes,
 * and presence yields the online check for the player search.
 */
import type { Services } from '../services';
import { registerDevices } from './devices';
import { registerFriends } from './friends';
import { registerInvitations } from './invitations';
import { createNotices, registerNotices } from './notices';
import { registerPlayerSearch } from './players';
import { registerPresence } from './presence';
import { privacyChoices } from './privacy';
import { registerReports } from './reports';
import { registerVisits } from './visits';

/** How players find each other, and what they ask of each other outside a room. */
export function registerCommunity(services: Services): void {
  const { store, timers, relations } = services;
  const allows = privacyChoices(store, relations);
  const notices = createNotices(store, timers, relations);
  registerFriends(services, notices);
  registerVisits(services, allows);
  // Must precede `registerNotices`, which needs the returned function.
  const invitationFor = registerInvitations(services, notices, allows);
  registerNotices(services, invitationFor);
  const isOnline = registerPresence(services);
  registerPlayerSearch(services, allows, isOnline);
  registerDevices(services);
  registerReports(services);
}
