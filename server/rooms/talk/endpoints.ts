import type { Context } from 'hono';
import type { Store } from '../../database';
import type { Api, Env } from '../../http';
import type { Sessions } from '../../sessions';
import type { Timers } from '../../timers';
import type { RoomRecord } from '../record';
import type { Rooms } from '../rooms';
import { registerMessages } from './messages';
import type { TalkRules } from './rules';
import { registerVoice } from './voice';

export interface TalkTools {
  api: Api;
  store: Store;
  timers: Timers;
  rooms: Rooms;
  rules: TalkRules;
  requirePlayer: Sessions['requirePlayer'];
  /** The room that the request is about, for its members alone. */
  roomOfMember(c: Context<Env>): RoomRecord;
}

/** Everything that the members of a room say to each other. */
export function registerTalk(tools: TalkTools): void {
  registerMessages(tools);
  registerVoice(tools);
}
