import { normalizeRules } from '../../../shared/game';
import {
  type SectionName,
  type SectionValue,
  type SectionValues,
  SYNC_SECTIONS,
} from '../../../shared/protocol/account';
import type { Profile } from '../../../shared/protocol/session';
import { asList, asRecord, isRecord } from '../../../shared/values';
import { initialState, restoredSalon } from '../../core/initial-state';
import { merge, withAdditions } from '../../core/merge';
import { usableSalon } from '../../core/rights';
import { DEFAULT_SETTINGS, settingNamed } from '../../core/settings';
import { type SharedState, state } from '../../core/state';

/** The settings that follow the player. Another version of the game may have written what this one can't use. */
const preferencesIn = (settings: object) =>
  Object.fromEntries(
    Object.entries(settings).filter(([name, value]) => {
      const setting = settingNamed(name);
      return setting && !setting.ofDevice && setting.isValid(value);
    }),
  );

const lessonsIn = ({ done, quickGuideDone, step }: SectionValue) => ({
  done: !!done,
  quickGuideDone: !!quickGuideDone,
  step: Number(step) || 0,
});

/** What this device holds of everything that an account keeps; a copy. */
export function syncValues(held: SharedState = state): SectionValues {
  const { profile, salon, settings, rules, salonPresets, rulePresets } = held;
  const { tutorialDone, quickGuideDone, tutorial } = held;
  return structuredClone({
    profile,
    salon: salon as unknown as SectionValue,
    preferences: preferencesIn(settings),
    presets: { rules, salons: salonPresets ?? [], rulesets: rulePresets ?? [] },
    tutorial: lessonsIn({ done: tutorialDone, quickGuideDone, step: tutorial }),
  });
}

/** The same of somebody who has chosen nothing yet. */
export const untouchedValues = (): SectionValues => syncValues(initialState({ data: {}, recovered: false }));

/**
 * The form in which two values of a section are compared, whatever version of the game has written them: what one of
 * them doesn't know yet, nobody has chosen there.
 */
function canonical(name: SectionName, value: SectionValue): unknown {
  if (name === 'salon') return restoredSalon(value);
  if (name === 'preferences') return { ...preferencesIn(DEFAULT_SETTINGS), ...preferencesIn(value) };
  if (name === 'tutorial') return lessonsIn(value);
  if (name !== 'presets') return value;
  const { rules, salons, rulesets } = value;
  return { rules: normalizeRules(rules), salons: asList(salons), rulesets: asList(rulesets) };
}

/** The order of a record's keys says nothing; that of a list does. */
const sortKeys = (_: string, value: unknown) =>
  isRecord(value) ? Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1))) : value;
const textOf = (value: unknown) => JSON.stringify(value, sortKeys);

export const same = (a: unknown, b: unknown): boolean => textOf(a) === textOf(b);

export const sameSection = (name: SectionName, a: SectionValue, b: SectionValue): boolean =>
  same(canonical(name, a), canonical(name, b));

/** Whether a player would see a difference; the library tells what the objects of a salon can be. */
export const looksAlike = (name: SectionName, a: SectionValue, b: SectionValue): boolean =>
  name === 'salon'
    ? same(usableSalon(restoredSalon(a)), usableSalon(restoredSalon(b)))
    : sameSection(name, a, b);

/**
 * What two devices have made of a section since they last agreed. `clash` is called where both have changed the same
 * thing; `mine` stands there.
 */
export function mergeSection(
  name: SectionName,
  [base, mine, theirs]: (SectionValue | undefined)[],
  clash?: () => void,
): SectionValue {
  const [before, own, others] = [base, mine, theirs].map((value) => value && canonical(name, value));
  if (name !== 'salon') return merge(before, own, others, clash) as SectionValue;
  // A salon is composed as a whole, and no two are mixed.
  const [a, b, c] = [before, own, others].map(textOf);
  return JSON.parse(merge(a, b, c, clash)!);
}

/** The value with everything that this device has kept, and beside it what others have added since `base`. */
export function keepThings(
  name: SectionName,
  value: SectionValue,
  [base = {}, mine, theirs]: [base: SectionValue | undefined, mine: SectionValue, theirs: SectionValue],
): SectionValue {
  if (name !== 'presets') return value;
  const lists = (['salons', 'rulesets'] as const).map((list) => {
    const [before, own, others] = [base, mine, theirs].map((value) => asList(value[list]));
    return [list, withAdditions(before!, own!, others!)];
  });
  return { ...value, ...Object.fromEntries(lists) };
}

/** A later version's settings outlast the changes that are made with this one. */
export const valueToSend = (name: SectionName, value: SectionValue, saved?: SectionValue): SectionValue =>
  name === 'preferences' ? { ...saved, ...value } : value;

const APPLY: Record<SectionName, (shared: SharedState, value: SectionValue) => unknown> = {
  profile: (shared, value) => (shared.profile = value as Profile),
  salon: (shared, value) => (shared.salon = restoredSalon(value)),
  preferences: ({ settings }, value) => Object.assign(settings, preferencesIn(value)),
  presets(shared, { rules, salons, rulesets }) {
    shared.rules = normalizeRules(rules);
    shared.salonPresets = [...asList(salons)];
    shared.rulePresets = [...asList(rulesets)];
  },
  tutorial(shared, value) {
    const { done, quickGuideDone, step } = lessonsIn(value);
    Object.assign(shared, { tutorialDone: done, quickGuideDone, tutorial: step });
  },
};

/** Makes the values those of this device; what it holds already stays untouched. */
export function applyValues(shared: SharedState, values: Partial<Record<SectionName, unknown>>): void {
  const held = syncValues(shared);
  for (const name of SYNC_SECTIONS) {
    if (!isRecord(values[name])) continue;
    const value = structuredClone(asRecord(values[name]));
    if (!same(held[name], value)) APPLY[name](shared, value);
  }
}
