export interface PickOptions {
  /** adds the exact point; true unless said otherwise */
  full?: boolean;
  /** the user clicked there */
  click?: boolean;
  /** what shows behind something faint comes before that */
  seesThrough?: boolean;
  /** ids of objects that are picked even so, unless one of them shows behind */
  wanted?: readonly string[];
}

/** What a pick found; positions are in model units. A screen pick without a hit has `canvasPos` alone. */
export interface PickHit {
  /** the picked canvas position; absent for picks along a ray */
  canvasPos?: { x: number; y: number };
  /** the user clicked there; other picks follow the pointer or come from code */
  click?: boolean;
  objectId?: string;
  /** index of the hit mesh among the object's renderables */
  renderableIndex?: number;
  /** position of the hit triangle's first index: a multiple of 3 */
  triIndex?: number;
  barycentric?: [number, number, number];
  worldPos?: [number, number, number];
  /** the hit triangle's normal in world space */
  normal?: [number, number, number];
}
