import { Injectable } from "@angular/core";
import type { Label, LabelKey } from "@app/story/labels/label";
import { LabelsState } from "@app/story/labels/labels.state";
import type { Store } from "@ngxs/store";

const toText = ({ chapterId, id }: LabelKey): string => JSON.stringify([chapterId, id]);

/** Gives labels the small numbers under which they are known as hotspots. No number is ever used again. */
@Injectable({ providedIn: "root" })
export class HotspotIdMap {
  private hotspotSeedId = 0;
  private readonly hotspotIdMap = new Map<string, number>();

  /** Hotspot number → what the embedding page keeps with the hotspot. */
  readonly data = new Map<number, unknown>();

  createHotspotId(label: LabelKey): number {
    this.hotspotIdMap.set(toText(label), ++this.hotspotSeedId);
    return this.hotspotSeedId;
  }

  /** Numbers the story's labels that have no number yet, in their order. */
  getHotspotMap(store: Store): ReadonlyMap<string, number> {
    for (const label of store.selectSnapshot(LabelsState.getLabels)) {
      if (!this.hotspotIdMap.has(toText(label))) this.createHotspotId(label);
    }
    return this.hotspotIdMap;
  }

  getHotspotIdByLabel(store: Store, label: LabelKey, create: true): number;
  getHotspotIdByLabel(store: Store, label: LabelKey, create?: boolean): number | undefined;
  getHotspotIdByLabel(store: Store, label: LabelKey, create = false): number | undefined {
    const key = toText(label);
    const known = this.hotspotIdMap.get(key) ?? this.getHotspotMap(store).get(key);
    return known ?? (create ? this.createHotspotId(label) : undefined);
  }

  getLabelByHotspotId(store: Store, hotspotId: unknown): Label | undefined {
    const numbers = this.getHotspotMap(store);
    return store.selectSnapshot(LabelsState.getLabels).find((label) => numbers.get(toText(label)) === hotspotId);
  }
}
