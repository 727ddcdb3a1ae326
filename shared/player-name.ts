import { cleanLine } from './clean-text';
import { LONGEST_NAME } from './limits';

/** A public name as everybody may see it; what is left of one may be too short to be a name. */
export const cleanPlayerName = (name: string): string => cleanLine(name.replace(/[<>]/g, ''), LONGEST_NAME);
