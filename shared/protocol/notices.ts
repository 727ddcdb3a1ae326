import type { AnnouncementAction } from '../announcement-action';
import type { NotificationAppearance } from '../notification-appearance';

export interface Announcement {
  /** 32 lower-case hexadecimal characters. */
  id: string;
  title: string;
  body: string;
  action?: AnnouncementAction;
  /** Milliseconds since the epoch, like every moment here. */
  publishedAt: number;
  expiresAt?: number;
  appearance?: NotificationAppearance;
  /** Hours after which a device shows it again, as long as it is unread. */
  remindEvery?: number;
}

/** One announcement, handed to one device for one showing. Whoever answers quotes the lease. */
export interface Delivery {
  lease: string;
  announcement: Announcement;
}

/** One installation, as the server's announcement service knows it. */
export interface NotificationDevice {
  id: string;
  token: string;
}

/** What the people who run a server hold against a player. */
export interface Sanction {
  /** 32 lower-case hexadecimal characters. */
  id: string;
  kind: 'warning' | 'mute' | 'ban';
  reason: string;
  /** Absent when no end is set. */
  expiresAt?: number;
  /** Tells the player what holds, how long and why. */
  sentence: string;
}

/** Reply of `GET /v1/inbox`: the latest announcements that the player hasn't read, and one that was asked for. */
export interface Inbox {
  announcements: (Announcement & { isRead?: boolean })[];
  /** Those that no page has told the player of yet are new. */
  sanctions: (Sanction & { isNew: boolean })[];
  unreadCount: number;
}

export interface ServiceDocument {
  id: string;
  title: string;
  version: string;
  body: string;
  /** When the player accepted this version. */
  acceptedAt?: number;
}
