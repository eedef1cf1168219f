/*
 * Turns a chapter's layer groups into what the panel needs to draw them: a visible flag, a
 * localized label and the image's class names. Known body systems are found by name in a table;
 * other groups get a numbered label and a general icon. The table's labels are localized once,
 * when the module is evaluated.
 */
import type { LayerGroup } from "@app/story/chapters/chapter";

/** A group of the chapter's layers as the panel lists it. */
export interface ViewLayerGroup extends LayerGroup {
  visible: boolean;
  label: string;
  imageClassName: string;
}

/** By the group's own name in lower case. */
const systemToImage = new Map([
  ["muscular system", { label: $localize`muscular system`, icon: "muscular-system" }],
  ["connective tissue", { label: $localize`connective tissue`, icon: "connective-tissue" }],
  ["skeletal system", { label: $localize`skeletal system`, icon: "skeletal-system" }],
  ["respiratory system", { label: $localize`respiratory system`, icon: "respiratory-system" }],
  ["endocrine system", { label: $localize`endocrine system`, icon: "endocrine-system" }],
  ["digestive system", { label: $localize`digestive system`, icon: "digestive-system" }],
  ["reproductive system", { label: $localize`reproductive system`, icon: "reproductive-system" }],
  ["urinary system", { label: $localize`urinary system`, icon: "urinary-system" }],
  ["cardiovascular system", { label: $localize`cardiovascular system`, icon: "cardiovascular-system" }],
  ["lymphatic system", { label: $localize`lymphatic system`, icon: "lymphatic-system" }],
  ["nervous system", { label: $localize`nervous system`, icon: "nervous-system" }],
  ["integumentary system", { label: $localize`integumentary system`, icon: "integumentary-system" }],
  ["fat", { label: $localize`fat`, icon: "fat" }],
  ["fascia", { label: $localize`fascia`, icon: "fascia" }],
]);
const defaultSystemToImage = { label: $localize`Layer`, icon: "layer" };

const IMAGE = "view-visibility-layers__image";

export function createViewLayerGroups(groups: readonly LayerGroup[]): ViewLayerGroup[] {
  return groups.map((group, index) => {
    const system = systemToImage.get(group.name.toLowerCase());
    // The number is the place among all groups, not just the unknown ones: an unknown group after
    // two known systems is "Layer 3".
    const label = system?.label ?? `${defaultSystemToImage.label} ${index + 1}`;
    const { icon } = system ?? defaultSystemToImage;
    // Position 0 means that no layer is shown. The spread keeps the group's own name, which stays
    // the untranslated key for lookups.
    return { ...group, visible: group.position !== 0, label, imageClassName: `${IMAGE} ${IMAGE}--${icon}` };
  });
}
