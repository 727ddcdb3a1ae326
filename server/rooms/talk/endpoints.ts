import type { Context } from 'hono';
import type { Sessions } from '../../accounts/sessions';
import type { Store } from '../../core/database';
import type { Api, Env } from '../../core/http';
import type { Timers } from '../../core/timers';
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
