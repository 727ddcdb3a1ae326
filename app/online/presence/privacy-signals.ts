/** Browsers can say that their owner wants to be counted nowhere. */
export const wantsNoCounting = (): boolean =>
  (navigator as { globalPrivacyControl?: boolean }).globalPrivacyControl === true ||
  navigator.doNotTrack === '1';
