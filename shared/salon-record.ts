import type { DecorLayout } from './decor-placement';
import type { ModelSettings } from './object-registry';

/** Where an object stands on the flat table, in percent. */
export interface Placement {
  x: number;
  y: number;
  scale: number;
}

export interface Position3d {
  x: number;
  y: number;
  z: number;
  rotation: number;
  scale: number;
}

export type Point = [number, number, number];

/** The furnished room around a card table. */
export interface Salon {
  table: string;
  background: string;
  back: string;
  mascot: string;
  chair: string;
  /** `#RRGGBB`, or empty for the table's own felt. */
  feltColor: string;
  lighting: number;
  seatCount: number;
  objects: string[];
  placements: Record<string, Placement>;
  positions3d: Record<string, Position3d>;
  /** Seats that differ from the salon's furniture, by `seat-` and their number. */
  seatStyles: Record<string, string>;
  /** A catalogue back, a tier or a prepared card model. */
  cardBack: string;
  camera3d?: { position: Point; target: Point };
  timeOfDay: 'day' | 'night';
  interior: string;
  exterior: string;
  decorModels: Record<string, string>;
  furniture: string;
  curtains: string;
  carpet: string;
  tableTuning: Record<string, Record<string, number>>;
  decorations: string[];
  tableEffects: Record<string, Record<string, boolean>>;
  /** Kept only where the library is known. */
  modelSettings?: Record<string, ModelSettings>;
  decorLayout: DecorLayout;
}

/** What a new player starts with; `normalizeSalon` completes it. */
export const DEFAULT_SALON: Omit<Salon, 'cardBack' | 'positions3d' | 'decorLayout'> = {
  background: 'background-lounge',
  feltColor: '',
  lighting: 65,
  table: 'table-signature-casino',
  back: 'back-classic',
  mascot: 'mascot-classic',
  chair: 'chair-club',
  seatCount: 4,
  interior: 'studio',
  exterior: 'none',
  decorModels: {},
  furniture: 'none',
  curtains: 'none',
  carpet: 'none',
  timeOfDay: 'day',
  decorations: [],
  tableEffects: {},
  tableTuning: {},
  placements: {},
  seatStyles: {},
  objects: ['object-plant'],
};
