import { z } from 'zod';
import { normalizeNotificationAppearance } from '../../shared/notification-appearance';

/** The size of a notice, in a published file. */
export const writtenAppearance = z.unknown().transform((value, context) => {
  try {
    return normalizeNotificationAppearance(value, { strict: true });
  } catch (error) {
    context.addIssue((error as Error).message);
    return z.NEVER;
  }
});
