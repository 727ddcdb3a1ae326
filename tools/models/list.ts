import type { Model } from '../natural/chairs';
import { companion, player, seatedRobot } from './guests';
import { classic, gala } from './pimlo';
import { hourglass, lamp, plant } from './props';
import { club, royal } from './seats';
import { table } from './table';

interface Entry {
  id: string;
  /** In metres. */
  height: number;
  /** Without it the model is a trial that was not kept. */
  draw?: () => Model;
  /** Drawn in one go, all of its colours in one small picture. */
  isFigure?: boolean;
  /** Why the rooms do without it. */
  note?: string;
}

const DRESSED = 'The rooms show the classic model and dress it when they place it.';

/** The models of the in-page room in the order in which they are reviewed. */
export const MODELS: Entry[] = [
  { id: 'mascot-classic', height: 1.35, draw: classic, isFigure: true },
  { id: 'table-home', height: 1.04, draw: table },
  { id: 'chair-club', height: 1.36, draw: club },
  { id: 'chair-royal', height: 1.44, draw: royal },
  { id: 'mascot-mint', height: 1.35, note: DRESSED },
  { id: 'mascot-royal', height: 1.35, note: DRESSED },
  { id: 'mascot-gala', height: 1.35, draw: gala, isFigure: true },
  { id: 'object-lamp', height: 1.81, draw: lamp },
  { id: 'object-plant', height: 1.72, draw: plant },
  { id: 'object-hourglass', height: 0.65, draw: hourglass },
  { id: 'object-robot', height: 1.1, draw: companion, isFigure: true },
  {
    id: 'mascot-classic-correction',
    height: 1.35,
    note: 'The classic model has taken over what was tried here.',
  },
  { id: 'player-seated', height: 1.45, draw: player, isFigure: true },
  { id: 'bot-seated', height: 1.4, draw: seatedRobot, isFigure: true },
];
