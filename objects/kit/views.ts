/*
 * Holds named camera positions for each kind of object, given as two angles and a distance around
 * a target point. The table, seat and room sets share the same six names, so a view can be picked
 * by name in any of the three; the card and decor sets have names of their own choice.
 */
import type { Views } from './model';

export const TABLE_VIEWS: Views = {
  overview: { theta: 0.62, phi: 1.12, radius: 3.45, target: [0, 0.42, 0] },
  sofa: { theta: 0, phi: 1.48, radius: 2.65, target: [0, 0.35, 0] },
  focal: { theta: 0.35, phi: 1.66, radius: 2.35, target: [0, 0.32, 0] },
  top: { theta: 0, phi: 0.15, radius: 3.6, target: [0, 0.35, 0] },
  cornerLeft: { theta: -0.85, phi: 1.22, radius: 3.1, target: [0, 0.38, 0] },
  cornerRight: { theta: 0.85, phi: 1.22, radius: 3.1, target: [0, 0.38, 0] },
};

/**
 * Unlike the mirrored corners of the tables, these two lie 3.25 radians apart, close to half a
 * turn, so they look from nearly opposite sides.
 */
export const SEAT_VIEWS: Views = {
  overview: { theta: 0.6, phi: 1.2, radius: 2.7, target: [0, 0.52, 0] },
  sofa: { theta: 0, phi: 1.4, radius: 2.3, target: [0, 0.5, 0] },
  focal: { theta: 0.3, phi: 1.1, radius: 1.6, target: [0, 0.6, 0] },
  top: { theta: 0, phi: 0.2, radius: 2.8, target: [0, 0.4, 0] },
  cornerLeft: { theta: -0.85, phi: 1.2, radius: 2.6, target: [0, 0.5, 0] },
  cornerRight: { theta: 2.4, phi: 1.2, radius: 2.6, target: [0, 0.5, 0] },
};

/**
 * `sofa` and `focal` aim at points with a negative z, away from the middle that the wider views
 * turn around.
 */
export const ROOM_VIEWS: Views = {
  overview: { theta: 0.5, phi: 1.02, radius: 17.5, target: [0, 1.1, 0] },
  sofa: { theta: 0.12, phi: 1.5, radius: 4.6, target: [0, 1.35, -1.2] },
  focal: { theta: -0.2, phi: 1.42, radius: 3.6, target: [0, 1.2, -2.6] },
  top: { theta: 0, phi: 0.12, radius: 16, target: [0, 0, 0] },
  cornerLeft: { theta: -0.75, phi: 1.1, radius: 16.5, target: [0, 1.1, 0] },
  cornerRight: { theta: 0.85, phi: 1.1, radius: 16.5, target: [0, 1.1, 0] },
};

export const CARD_VIEWS: Views = {
  duo: { theta: 0.06, phi: 1.32, radius: 11.5, target: [0.2, 1.9, 0] },
  box: { theta: -0.42, phi: 1.22, radius: 8.4, target: [-3, 1.9, 0] },
  card: { theta: 0.1, phi: 1.34, radius: 7.6, target: [2.95, 1.85, 0.2] },
};

export const DECOR_VIEWS: Views = {
  overview: { theta: 0.55, phi: 1.2, radius: 3.4, target: [0, 0.7, 0] },
};
