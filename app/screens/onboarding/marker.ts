import { asRecord, isRecord, isText, type UnknownRecord } from '../../../shared/values';

export const ONBOARDING_KEY = 'korvane.onboarding.v1';

const PHASES = ['entry', 'welcome', 'complete'] as const;
export type OnboardingPhase = (typeof PHASES)[number];
export type OnboardingChoice = '' | 'guest' | 'account' | 'tutorial' | 'later';
export type OnboardingOrigin = 'new' | 'existing';

/** How far the first run of this installation has come. It outlives the local save. */
export interface OnboardingMarker {
  schema: 1;
  phase: OnboardingPhase;
  choice: OnboardingChoice;
  origin: OnboardingOrigin;
  at: number;
}

/** What a reader finds, as JSON text or as the value itself; nothing when it can't be read. */
function parsed(read: () => unknown): UnknownRecord {
  try {
    const found = read();
    return asRecord(isText(found) ? JSON.parse(found) : found);
  } catch {
    return {};
  }
}

export function readOnboarding(storage: Pick<Storage, 'getItem'>): OnboardingMarker | undefined {
  const marker = parsed(() => storage.getItem(ONBOARDING_KEY)) as Partial<OnboardingMarker>;
  const valid = marker.schema === 1 && PHASES.includes(marker.phase!);
  return valid ? (marker as OnboardingMarker) : undefined;
}

/** False when the device refuses; the next start then decides anew. */
export function writeOnboarding(
  storage: Pick<Storage, 'setItem'>,
  phase: OnboardingPhase,
  choice: OnboardingChoice = '',
  origin: OnboardingOrigin = 'new',
): boolean {
  const marker: OnboardingMarker = { schema: 1, phase, choice, origin, at: Date.now() };
  try {
    storage.setItem(ONBOARDING_KEY, JSON.stringify(marker));
    return true;
  } catch {
    return false;
  }
}

/** Somebody has played on this device: no first run for them, whatever version wrote the save. */
export function hasExistingPlayerSave(raw: unknown): boolean {
  const save = parsed(() => raw);
  const { auths, tutorial, stats, profile, salon, settings } = save;
  const { played, rounds } = asRecord(stats);
  const { avatarPhoto, name = 'Joueur' } = asRecord(profile);
  return [
    save.offline,
    save.activeSession,
    save.lastRoom,
    Object.keys(asRecord(auths)).length,
    save.tutorialDone,
    save.quickGuideDone,
    Number(tutorial) > 0,
    Number(played) > 0,
    Number(rounds) > 0,
    avatarPhoto,
    name !== 'Joueur',
    isRecord(salon),
    isRecord(settings),
  ].some(Boolean);
}

interface Start {
  marker?: OnboardingMarker;
  existing?: boolean;
  authenticated?: boolean;
}

export function onboardingDecision({ marker, existing, authenticated }: Start): OnboardingPhase {
  if (!marker) return authenticated || existing ? 'complete' : 'entry';
  return marker.phase === 'entry' && authenticated ? 'welcome' : marker.phase;
}
