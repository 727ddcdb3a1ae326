import { downloaded } from './downloaded';

export interface OnDemand<Part> {
  /** The part, where it has been needed before. */
  now(): Part | undefined;
  load(): Promise<Part>;
}

/** A part of the game that is downloaded when it is first needed; after a failure, the next need tries again. */
export function onDemand<Part>(start: () => Promise<Part>): OnDemand<Part> {
  let part: Part | undefined;
  let coming: Promise<Part> | undefined;
  const load = async () => {
    try {
      part = await downloaded(start());
      return part;
    } finally {
      coming = undefined;
    }
  };
  return {
    now: () => part,
    load: () => (part ? Promise.resolve(part) : (coming ??= load())),
  };
}
