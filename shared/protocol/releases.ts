import type { NotificationAppearance } from '../notification-appearance';

/** A new version that players are told of. */
export interface Release {
  /** 32 lower-case hexadecimal characters. */
  id: string;
  /** `apk` is a new Android application, the others a new interface. */
  kind: 'apk' | 'web' | 'application';
  version: string;
  /** The number by which Android knows the version of an application. */
  versionCode?: number;
  description: string;
}

/** Reply of `GET /v1/releases/latest`. */
export interface ReleaseFeed {
  releases: Release[];
  notificationAppearance?: NotificationAppearance;
}

/** A version that only some accounts may try. */
export interface TestRelease {
  id: string;
  version: string;
  kind: 'apk' | 'web';
  description: string;
  expiresAt: number;
}

/** What a version of the page says of itself in `version.json`. */
export interface VersionFile {
  version: string;
}
