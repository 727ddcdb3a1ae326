/*
 * Decides whether a device's state may give way to an account's copy without asking. A game under
 * way, any progress or a saved preset is enough; profile, salon and rules are first brought to a
 * common form and then compared with their defaults, so that mere differences in notation don't
 * count.
 */
import { normalizeRules } from '../../../shared/game';
import { DEFAULT_SALON, type Salon } from '../../../shared/salon';
import { newProfile } from '../../core/initial-state';
import { usableSalon } from '../../core/rights';
import { DEFAULT_SETTINGS, settingNamed } from '../../core/settings';
import type { State } from '../../core/state';
import { same } from './values';

/**
 * Zero and false are not empty: they can be choices.
 */
const isEmpty = (value: unknown): boolean =>
  value === undefined ||
  value === null ||
  value === '' ||
  (typeof value === 'object' && !Object.keys(value).length);

const withoutEmpty = (record: object) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => !isEmpty(value)));

function hasChangedSetting(settings: object): boolean {
  const defaults = Object.entries({ ...DEFAULT_SETTINGS });
  return Object.entries(settings).some(([key, value]) => {
    if (settingNamed(key)?.ofDevice) return false;
    const usual = defaults.find(([name]) => name === key);
    // With a default of 0.75, a volume of 0.5 is a change. A setting without a default counts once
    // it holds something.
    return usual ? value !== usual[1] : !isEmpty(value);
  });
}

/** Whether the device holds anything that its player has made or chosen, and that nobody may replace unasked. */
export function hasProtectedLocalAccountData(state: State): boolean {
  const { stats } = state;
  return (
    !!(state.offline || state.activeSession || state.page.recoveredSave) ||
    stats.played + stats.won + stats.rounds + stats.history.length + stats.seen.length > 0 ||
    !!(state.tutorialDone || state.quickGuideDone || state.tutorial) ||
    state.salonPresets.length + state.rulePresets.length > 0 ||
    !same(withoutEmpty(state.profile), newProfile()) ||
    !same(usableSalon(state.salon), usableSalon(DEFAULT_SALON as Salon)) ||
    !same(normalizeRules(state.rules), normalizeRules()) ||
    hasChangedSetting(state.settings)
  );
}
