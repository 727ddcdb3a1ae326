import { handleAnnouncements } from './announcements';

handleAnnouncements();
