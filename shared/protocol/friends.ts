import type { Salon } from '../salon';

export interface Friend {
  id: string;
  name: string;
}

/** Whom a player knows on a server, as that server tells it. */
export interface FriendList {
  me: { friendCode: string };
  friends: Friend[];
  incoming: Friend[];
  outgoing: Friend[];
}

/** Reply of `GET /v1/friends/:id/salon`. */
export interface FriendSalon {
  owner: Friend;
  salon: Salon;
}

export type Relation = 'friends' | 'outgoing' | 'incoming' | 'none';

/** `decline` refuses a request received and also withdraws one sent. */
export type FriendAction = 'request' | 'accept' | 'decline' | 'remove';
