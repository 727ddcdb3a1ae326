import { nothing } from '../../../../shared/markup';

export const tutorialTab = nothing;
