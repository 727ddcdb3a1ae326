/*
 * Adds the listeners synchronously at startup, so an event that wakes the worker finds them.
 */
import { handleAnnouncements } from './announcements';
import { handleFiles } from './files';

handleAnnouncements();
handleFiles();
