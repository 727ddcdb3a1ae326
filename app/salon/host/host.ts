import './studio-messages';

export { closeAdvancedStudio } from './all-settings';
export { syncExactStudio, waitForStudioFrame } from './studio-frame';
