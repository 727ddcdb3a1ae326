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
