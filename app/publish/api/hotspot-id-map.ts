import { Injectable } from "@angular/core";
import { LabelsState } from "@app/story/labels/labels.state";
import type { Store } from "@ngxs/store";

/** Gives labels the small numbers under which they are known as hotspots. No number is ever used again. */
@Injectable({ providedIn: "root" })
export class HotspotIdMap {
  private hotspotSeedId = 0;
  private readonly hotspotIdMap = new Map<string, number>();

  /** Label id → what the embedding page keeps with the hotspot. */
  readonly data = new Map<string, unknown>();

  createHotspotId(labelId: string): number {
    this.hotspotIdMap.set(labelId, ++this.hotspotSeedId);
    return this.hotspotSeedId;
  }

  /** Numbers the story's labels that have no number yet, in their order. */
  getHotspotMap(store: Store): ReadonlyMap<string, number> {
    for (const { id } of store.selectSnapshot(LabelsState.getLabels)) {
      if (!this.hotspotIdMap.has(id)) this.createHotspotId(id);
    }
    return this.hotspotIdMap;
  }

  getHotspotIdByLabel(store: Store, labelId: string, create: true): number;
  getHotspotIdByLabel(store: Store, labelId: string, create?: boolean): number | undefined;
  getHotspotIdByLabel(store: Store, labelId: string, create = false): number | undefined {
    return this.getHotspotMap(store).get(labelId) ?? (create ? this.createHotspotId(labelId) : undefined);
  }

  getLabelIdByHotspotId(store: Store, hotspotId: unknown): string | null {
    return [...this.getHotspotMap(store)].find(([, id]) => id === hotspotId)?.[0] ?? null;
  }
}
