import type { LayerGroup } from "@app/story/chapter";

/** A group of the chapter's layers as the panel lists it. */
export interface ViewLayerGroup extends LayerGroup {
  visible: boolean;
  label: string;
  imageClassName: string;
}

/** Names by the group's own name in lower case; read when shown, since translations arrive after this file has run. */
const systemLabels: Record<string, () => string> = {
  "muscular system": () => $localize`muscular system`,
  "connective tissue": () => $localize`connective tissue`,
  "skeletal system": () => $localize`skeletal system`,
  "respiratory system": () => $localize`respiratory system`,
  "endocrine system": () => $localize`endocrine system`,
  "digestive system": () => $localize`digestive system`,
  "reproductive system": () => $localize`reproductive system`,
  "urinary system": () => $localize`urinary system`,
  "cardiovascular system": () => $localize`cardiovascular system`,
  "lymphatic system": () => $localize`lymphatic system`,
  "nervous system": () => $localize`nervous system`,
  "integumentary system": () => $localize`integumentary system`,
  fat: () => $localize`fat`,
  fascia: () => $localize`fascia`,
};

const IMAGE = "view-visibility-layers__image";

export function createViewLayerGroups(groups: readonly LayerGroup[]): ViewLayerGroup[] {
  return groups.map((group, index) => {
    const system = group.name.toLowerCase();
    const label = systemLabels[system]?.() ?? `${$localize`Layer`} ${index + 1}`;
    const icon = system in systemLabels ? system.replace(" ", "-") : "layer";
    return { ...group, visible: group.position !== 0, label, imageClassName: `${IMAGE} ${IMAGE}--${icon}` };
  });
}
