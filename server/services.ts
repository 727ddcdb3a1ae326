import type { Mailer } from './accounts/mail';
import type { Profiles } from './accounts/profiles';
import type { Keep } from './accounts/regulars';
import type { Sessions } from './accounts/sessions';
import type { Relations } from './community/relations';
import type { Store } from './core/database';
import type { Api } from './core/http';
import type { Published } from './core/published';
import type { Timers } from './core/timers';
import type { Turns } from './core/turns';
import type { SendPush } from './notices/push';
import type { Sanctions } from './notices/sanctions';
import type { Rooms } from './rooms/rooms';
import type { VoiceSettings } from './rooms/talk/ice-servers';
import type { Offers } from './shop/offers';
import type { PaymentProvider } from './shop/payments';
import type { PurchaseCheck } from './shop/purchases';
import type { Rights } from './shop/rights';

/** Those outside on whom the server relies. Without one of them it does less, and says so. */
export interface Partners {
  /** Without it the server confirms no addresses. */
  mail?: Mailer;
  sendPush?: SendPush;
  /** An address at which browsers' push services can complain about this server. */
  contact?: string;
  /** Without them voices go directly from device to device, or not at all. */
  voices?: VoiceSettings;
  payments?: PaymentProvider;
  isPaid?: PurchaseCheck;
}

/**
 * What the parts of the server ask of each other. Each part takes this record, or those of its fields that it needs;
 * `app.ts` fills it in. Only types stand here.
 */
export interface Services extends Partners {
  api: Api;
  store: Store;
  timers: Timers;
  turns: Turns;
  published: Published;
  /** The folder in which the server keeps everything. */
  data: string;
  /** The folder of the built pages that players get. */
  pages?: string;
  keep: Keep;
  sessions: Sessions;
  profiles: Profiles;
  sanctions: Sanctions;
  relations: Relations;
  offers: Offers;
  rights: Rights;
  rooms: Rooms;
}
