/** Animation data of a timeline, as its asset libraries hold it. */

export type TargetRecord = Record<string, unknown>;

export interface TweenDefinition {
  /** Kind and target, separated by a colon. */
  type: string;
  /** Ascending times in seconds, one for each target record. */
  keys: number[];
  targets: TargetRecord[];
  objectId?: string;
  objectIds?: string[];
  targetId?: string;
  materialId?: string;
  targetLayer?: number;
  textureMapType?: string;
  fresnelType?: string;
  particleSystemId?: string;
  componentId?: string;
}

export interface TweenLibrary {
  tweens?: Record<string, TweenDefinition>;
}
