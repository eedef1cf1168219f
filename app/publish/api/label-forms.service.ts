import { Injectable, inject } from "@angular/core";
import { type Vector3, Vector3Utils } from "@app/core/util/vector3-utils";
import { MarkerService } from "@app/engine/scene/marker.service";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { type Label, PinType } from "@app/story/labels/label";
import { Store } from "@ngxs/store";
import type { ApiAnnotation, ApiHotspot, ApiLabel, CanvasPoint } from "./api.records";
import { HotspotIdMap } from "./hotspot-id-map";

/** Describes a label with its marker in the embed API's three ways: as a label, an annotation or a hotspot. */
@Injectable({ providedIn: "root" })
export class LabelFormsService {
  private readonly store = inject(Store);
  private readonly markerService = inject(MarkerService);
  private readonly hotspots = inject(HotspotIdMap);

  toApiLabel(label: Label): ApiLabel {
    const marker = this.markerService.getMarkerById(label.id);
    if (!marker) console.warn(`No marker found for label ${label.id}`);
    const { objectId, title, theme, pinType, hideWire, pinGlow, occludable, sequentialType, shown, hideTag } = label;
    return {
      ...{ objectId, title, theme, pinType, hideWire, pinGlow, occludable, sequentialType, shown, hideTag },
      labelId: label.id,
      description: getContentBlocksText(label.contentBlocks),
      labelOffset: label.offset,
      collapseDescription: label.collapseDescription,
      flyTo: label.flyTo === true,
      flyToCamera: label.cameraPosition,
      position: this.markerService.getMarkerWorldPosition(marker) ?? label.pos,
      canvasPosition: this.markerService.getCanvasPosition(marker) ?? [-1, -1],
      occluded: marker?.occluded ?? true,
    };
  }

  toApiLabels(labels: readonly Label[]): Record<string, ApiLabel> {
    return Object.fromEntries(labels.map((label) => [label.id, this.toApiLabel(label)]));
  }

  toApiAnnotation({ id, objectId, title, contentBlocks, shown, occludable }: Label): ApiAnnotation {
    const description = getContentBlocksText(contentBlocks);
    return { annotationId: id, objectId: objectId ?? null, title, description, shown, occludable, ...this.locate(id) };
  }

  toApiHotspot(label: Label): ApiHotspot {
    const { id, title, objectId, chapterId, pinType, shown } = label;
    const hotspotId = this.hotspots.getHotspotIdByLabel(this.store, label, true);
    const direction = this.markerService.getMarkerById(id)?.marker3D.direction;
    return {
      id: hotspotId,
      title,
      objectId,
      ...this.locate(id),
      direction: direction ? Vector3Utils.fromArray(direction) : null,
      chapterScope: this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapterIds).indexOf(chapterId),
      type: pinType === PinType.PlusMinus ? "circle-plus" : "circle",
      shown,
      data: this.hotspots.data.get(hotspotId),
    };
  }

  private locate(labelId: string): { position: Vector3 | null; canvasPosition: CanvasPoint | null } {
    const marker = this.markerService.getMarkerById(labelId);
    const position = this.markerService.getMarkerWorldPosition(marker);
    const point = this.markerService.getCanvasPosition(marker);
    return {
      position: position ? Vector3Utils.fromArray(position) : null,
      canvasPosition: point ? { x: point[0], y: point[1] } : null,
    };
  }
}
