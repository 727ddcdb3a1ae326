import type { DecorKind } from '../../shared/decor-kinds';
import type { ModelTexts, Palette } from '../kit/model';
import type { RoomLook } from '../rooms/look';
import type { SeatDesign } from '../seats/draw';
import type { TableLook } from '../tables/look';

/** A piece that stands beside the table; `shape` picks one of the variants of its category. */
export interface DecorLook {
  shape: number;
  /** Height of the piece, or length of a carpet, in metres. */
  size: number;
}

export type DecorCategory = DecorKind | 'carpet' | 'curtains';

interface HorizonTexts extends ModelTexts {
  palette: Palette;
}

/** A room with its texts, in a file of its own. */
export type HorizonRoom = HorizonTexts & { kind: 'interior'; look: RoomLook };

export type HorizonModel = HorizonTexts &
  (
    | { kind: 'table'; look: TableLook }
    | { kind: 'furniture'; look: SeatDesign }
    | { kind: 'interior'; look: RoomLook }
    | { kind: DecorCategory; look: DecorLook }
  );
