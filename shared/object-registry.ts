// The records of the object library: what the generated registry holds, what the game server publishes
// about it, and what the application makes of both. Types only, so that every room may import them.

export type ToolType = 'number' | 'boolean' | 'color' | 'choice' | 'command';
export type ToolScope = 'object' | 'renderer' | 'camera' | 'presentation' | 'host';
export type ToolValue = number | string | boolean;

export interface ToolChoice {
  value: number | string;
  label: string;
}

/** One adjustable setting of an object, or one of its commands. */
export interface ObjectTool {
  type: ToolType;
  label: string;
  scope: ToolScope;
  min?: number;
  max?: number;
  /** A hint for sliders, never enforced. */
  step?: number;
  choices?: ToolChoice[];
  default: ToolValue;
  /** Only in effective tools: may the player change it? */
  allowed?: boolean;
  key?: string;
  sourceId?: string;
  action?: string;
  configKeys?: string[];
}

export type ToolSchema = Record<string, ObjectTool>;
/** The values of a model's tools, by tool key. */
export type ModelSettings = Record<string, ToolValue>;

/** What a publication changes of a model's tools; it may only narrow them. */
export interface ToolOverride {
  allowed?: boolean;
  default?: ToolValue;
  min?: number;
  max?: number;
  choices?: (ToolChoice | ToolChoice['value'])[];
}
export type ToolOverrides = Record<string, ToolOverride>;

export interface PresentationCommand {
  key: string;
  /** The button of the source studio page that the command reproduces. */
  sourceId?: string;
  label: string;
  action: string;
  scope: ToolScope;
  configKeys?: string[];
}

/** The controls of a source studio page, as that page showed them. Empty for authored collections. */
export interface SourceTools {
  filters?: SourceChoice[];
  buttons?: { id: string; label: string }[];
  selects?: { id: string; choices: SourceChoice[] }[];
  ranges?: { id: string; min: number; max: number; value: number }[];
  cameraPresets?: SourceChoice[];
}
export interface SourceChoice {
  value: string;
  label: string;
}

export interface FontFaceFile {
  family: string;
  weight: string;
  style: 'normal';
  path: string;
  mime: string;
  sha256: string;
  bytes: number;
  source: string;
  license: string;
}

export interface ObjectCollection {
  id: string;
  name: string;
  kind: string;
  count: number;
  sourceFile: string;
  sourceHash: string;
  sourceBytes?: number;
  runtime: string;
  origin?: string;
  sourceTools: SourceTools;
  presentationCommands: PresentationCommand[];
  configSchema: ToolSchema;
  defaults: ModelSettings;
  fontFaces?: FontFaceFile[];
}

/** Angles in radians about `target`: `phi` from the upward axis, `theta` about it. */
export interface CameraPreset {
  theta: number;
  phi: number;
  radius: number;
  target: [number, number, number];
}

/** Colours as 24-bit integers, or as `#RRGGBB` texts in card models. */
export type ObjectPalette = Record<string, number | string>;

export interface ObjectClassification {
  category: string;
  complexity?: string;
  /** Card models only: orders them from the plainest to the most fanciful. */
  fantasy?: number;
}

/** A prepared model as the registry lists it; the optional tool fields default to its collection's. */
export interface ObjectModelRow {
  id: string;
  value: string;
  kind: string;
  category: string;
  collection: string;
  sourceModel: number;
  name: string;
  description: string;
  style: string;
  classification: ObjectClassification;
  materials: string[];
  palettes: ObjectPalette[];
  sourceHash: string;
  renderer: string;
  thumbnail: string;
  presentation: {
    native: boolean;
    offlineAfterDownload: boolean;
    classicFacesInGame: boolean;
    cameraPresets: Record<string, CameraPreset>;
  };
  resourceRefs: string[];
  provenance: {
    sourceFile: string;
    sha256: string;
    sourceModel: number;
    sourcePriceReference: null;
    pricesAreNotLive: boolean;
  };
  configSchema?: ToolSchema;
  defaults?: ModelSettings;
  sourceTools?: SourceTools;
  presentationCommands?: PresentationCommand[];
}

export interface ObjectModel extends ObjectModelRow {
  configSchema: ToolSchema;
  defaults: ModelSettings;
  sourceTools: SourceTools;
  presentationCommands: PresentationCommand[];
}

export interface ResourceFile {
  path: string;
  mime: string;
  sha256: string;
  bytes: number;
}

export interface StudioTheme {
  collection: 'signature' | 'interactive';
  theme: string;
}

/** Any object that a salon can hold, prepared model or older catalogue piece, in one shape. */
export interface ObjectDefinition {
  id: string;
  /** What a salon field stores for this object. */
  value: string;
  kind: string;
  category: string;
  collection: string;
  legacy: boolean;
  renderer: string;
  name: string;
  description: string;
  configSchema: ToolSchema;
  defaults: ModelSettings;
  presentationCommands: PresentationCommand[];
  resourceRefs: string[];
  productId: string;
  thumbnail: string;
  categoryName?: string;
  selectable?: boolean;
  historical?: boolean;
  // Catalogue pieces bring these along …
  color?: string;
  accent?: string;
  icon?: string;
  image?: string;
  studio?: StudioTheme;
  // … and prepared models these.
  sourceModel?: number;
  style?: string;
  classification?: ObjectClassification;
  materials?: string[];
  palettes?: ObjectPalette[];
  sourceHash?: string;
  sourceTools?: SourceTools;
  presentation?: ObjectModelRow['presentation'];
  provenance?: ObjectModelRow['provenance'];
}

export type Availability = 'free' | 'premium' | 'blocked' | 'removed';

/** One object in the answer of `GET /v1/object-library`. */
export interface ItemPublication {
  id: string;
  name?: string;
  description?: string;
  thumbnail?: string;
  selectable?: boolean;
  historical?: boolean;
  objectVersion?: string;
  listed?: boolean;
  featured?: boolean;
  sortOrder?: number;
  availability?: Availability;
  tools?: ToolOverrides;
}

export interface ResourcePublication {
  path: string;
  sha256: string;
  bytes: number;
  /** Always `/v1/object-library/resources/` followed by the digest. */
  url: string;
}

/** The answer of `GET /v1/object-library`; `version` is its entity tag too. */
export interface LibraryPublication {
  schemaVersion: 1;
  version: string;
  registryVersion: number;
  generatedAt: number;
  items: ItemPublication[];
  resources: ResourcePublication[];
}

/** A definition with what the game server publishes about it. */
export interface LibraryItem extends ObjectDefinition {
  objectVersion?: string;
  published: boolean;
  publicationStatus: 'published' | 'draft';
  lifecycle?: string;
  /** Old saves hold 0 for false. */
  listed?: boolean | 0;
  featured?: boolean;
  sortOrder?: number;
  availability: Availability;
  tools: ToolSchema;
}

export interface LibraryResource extends ResourceFile {
  url: string;
}

/** A validated publication, as the application holds it. */
export interface LibrarySnapshot {
  schemaVersion: 1;
  version: string;
  registryVersion?: unknown;
  generatedAt: number;
  cachedAt: number;
  collections: ObjectCollection[];
  items: LibraryItem[];
  resources: LibraryResource[];
  /** Set when restrictions of another publication were laid over it. */
  restrictionVersion?: string;
  /** Only in the application state: the server it belongs to. */
  server?: string;
}

/** What the category choices and the salon's rules need to know of the library. */
export interface LibraryContext {
  items: LibraryItem[];
  version?: string;
  server?: string;
  /** Has this server confirmed the library for this account since the page was opened? */
  confirmed?: boolean;
}

/** One row of the server's catalogue publication: who may use what. */
export interface PublicationRow {
  id: string;
  availability: Availability;
  productId?: string;
  listed?: boolean;
  published?: boolean;
  featured?: boolean;
  sortOrder?: number;
}
