/** One model as its manifest describes it. */
export interface ReferenceModelItem {
  id: string;
  /** The picture that the model was made from. */
  reference: string;
  /** Its copy for the page that compares the two. */
  referenceFile: string;
  file: string;
  /** The model before it was made lighter; it is not published. */
  original: string;
  originalBytes: number;
  bytes: number;
  originalTriangles: number;
  triangles: number;
  /** The longest side of its pictures, in pixels. */
  maxTextureSize: number;
  simplificationError: number;
  /** Of the file; its address carries it, so that browsers may keep it. */
  sha256: string;
  /** Candidates are loaded only on demand. */
  status: 'verified' | 'awaiting-visual-review';
  rotation: number;
  /** In metres. */
  height: number;
  beforeCleanup: { bytes: number; triangles: number; sha256: string };
  /** The loose parts that were too small to keep. */
  cleanup: {
    totalComponents: number;
    removedComponents: number;
    removedTriangles: number;
    minAreaRatio: number;
  };
  /** `false` keeps a model out of the rooms. */
  runtime?: boolean;
  runtimeNote?: string;
}

export interface ReferenceModelManifest {
  models: ReferenceModelItem[];
}
