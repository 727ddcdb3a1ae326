import './studio-messages';

export { closeAdvancedStudio } from './all-settings';
export { prepareTable } from './prepare-table';
export { syncExactStudio, waitForStudioFrame } from './studio-frame';
