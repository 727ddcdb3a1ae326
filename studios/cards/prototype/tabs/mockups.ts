import { simulatorPanel } from './simulator';

export const mockupsTab = simulatorPanel;
