/*
 * Builds the three API forms of a label by joining its stored fields with what its marker
 * currently shows. Each form first looks for the marker through getMarker, which refuses one that
 * belongs to a namesake in another chapter. Annotations and hotspots share locate and get null
 * without a marker, while the label form uses fallback values. Hotspots also take their number and
 * the page's data from HotspotIdMap.
 */
import { Injectable, inject } from "@angular/core";
import { type Vector3, Vector3Utils } from "@app/core/util/vector3-utils";
import { MarkerService } from "@app/engine/scene/marker.service";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LabelsState, findLabel } from "@app/story/labels/labels.state";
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
    const marker = this.getMarker(label);
    // Only a warning, since a label outside the shown chapter may have no marker and still has to
    // be described.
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

  /**
   * The record is keyed by label id, so of labels that share an id the last one stays.
   */
  toApiLabels(labels: readonly Label[]): Record<string, ApiLabel> {
    return Object.fromEntries(labels.map((label) => [label.id, this.toApiLabel(label)]));
  }

  toApiAnnotation(label: Label): ApiAnnotation {
    const { id, objectId, title, contentBlocks, shown, occludable } = label;
    const description = getContentBlocksText(contentBlocks);
    return {
      annotationId: id,
      objectId: objectId ?? null,
      title,
      description,
      shown,
      occludable,
      ...this.locate(label),
    };
  }

  toApiHotspot(label: Label): ApiHotspot {
    const { title, objectId, chapterId, pinType, shown } = label;
    // Passing true guarantees a number even for a label that is no longer in the state.
    const hotspotId = this.hotspots.getHotspotIdByLabel(this.store, label, true);
    // The direction exists only on the marker, so it has no stored fallback.
    const direction = this.getMarker(label)?.marker3D.direction;
    return {
      id: hotspotId,
      title,
      objectId,
      ...this.locate(label),
      direction: direction ? Vector3Utils.fromArray(direction) : null,
      chapterScope: this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapterIds).indexOf(chapterId),
      type: pinType === PinType.PlusMinus ? "circle-plus" : "circle",
      shown,
      data: this.hotspots.data.get(hotspotId),
    };
  }

  /** Of labels that share an id, only the one in the shown chapter has a marker. */
  private getMarker({ id, chapterId }: Label) {
    const selectedId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    const owner = findLabel(this.store.selectSnapshot(LabelsState.getLabels), id, selectedId);
    // Markers are looked up by id alone. If chapters "one" and "two" both have a label "same" and
    // the owner is that of "two", the label of "one" gets undefined instead of its namesake's
    // marker. Without an owner in the state, the lookup goes ahead.
    return owner && owner.chapterId !== chapterId ? undefined : this.markerService.getMarkerById(id);
  }

  /**
   * Both positions come from one marker lookup, but each can be null by itself.
   */
  private locate(label: Label): { position: Vector3 | null; canvasPosition: CanvasPoint | null } {
    const marker = this.getMarker(label);
    const position = this.markerService.getMarkerWorldPosition(marker);
    const point = this.markerService.getCanvasPosition(marker);
    return {
      position: position ? Vector3Utils.fromArray(position) : null,
      canvasPosition: point ? { x: point[0], y: point[1] } : null,
    };
  }
}
