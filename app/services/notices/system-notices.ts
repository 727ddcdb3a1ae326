import { native, nativeCall } from '../../core/native';

type Permission = NotificationPermission | 'unsupported';

const TAG = 'korvane-announcement';

/** What the system itself shows: through the browser's worker, or through the Android shell. */
export const systemNotices = {
  permission: 'default' as Permission,
  worker: undefined as ServiceWorkerRegistration | undefined,
  subscription: undefined as PushSubscriptionJSON | undefined,
  /** The notice that the Android shell shows. */
  lastShownId: '',

  /** The player may have changed the permission in the settings of the device. */
  async look(): Promise<void> {
    if (native) {
      const { permission, lastShownId = '' } = await nativeCall('announcementStatus');
      Object.assign(systemNotices, { permission, lastShownId });
      return;
    }
    systemNotices.permission = 'Notification' in window ? Notification.permission : 'unsupported';
    if (location.protocol !== 'https:' || !navigator.serviceWorker) return;
    const worker = await navigator.serviceWorker.getRegistration();
    systemNotices.worker = worker;
    systemNotices.subscription = (await worker?.pushManager?.getSubscription())?.toJSON();
  },

  /** The ids of the announcements that stand on the screen of the device. */
  async shown(): Promise<string[]> {
    if (systemNotices.lastShownId) return [systemNotices.lastShownId];
    const notices = (await systemNotices.worker?.getNotifications({ tag: TAG })) ?? [];
    return notices.map(({ data }) => data?.announcementId).filter(Boolean);
  },
};
