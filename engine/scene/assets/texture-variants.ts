import type { TextureContainerType } from "../../workers/texture/container";

export type TextureKind = "color" | "color-phong" | "normal" | "gradient";

/** A compressed file that may stand in for an image. */
export interface TextureVariant {
  format: string;
  fileExtension: TextureContainerType;
  fileNamePostfix: string;
}

const common: TextureVariant[] = [
  { format: "pvrtc-rgb2unorm", fileExtension: "pvr", fileNamePostfix: "-pvrtc.pvr" },
  { format: "bc1-rgba-unorm", fileExtension: "dds", fileNamePostfix: "-dxt1.dds" },
  { format: "etc2-rgb8unorm", fileExtension: "pvr", fileNamePostfix: "-etc1.pvr" },
];

const astc = (format: string): TextureVariant => ({
  format,
  fileExtension: "ktx2",
  fileNamePostfix: `.${format}.z.ktx2`,
});

const linear = [astc("astc-8x8-unorm"), ...common];

/** In order of preference. */
export const COMPRESSED_TEXTURE_VARIANTS: Readonly<Record<TextureKind, TextureVariant[]>> = {
  color: [astc("astc-8x8-unorm-srgb"), ...common],
  "color-phong": linear,
  normal: linear,
  gradient: linear,
};

/** Files of the cube maps that light a scene, in order of preference. */
export const IMAGE_LIGHT_VARIANTS: readonly { format: string; fileNamePostfix: string }[] = [
  { format: "astc-6x6-hdr", fileNamePostfix: "-astc-6x6-hdr.pvr" },
  { format: "bc6h-rgb-ufloat", fileNamePostfix: "-bc6h.ktx2" },
  { format: "rgb9e5ufloat", fileNamePostfix: "-rgb9e5.pvr" },
  { format: "rgba16float", fileNamePostfix: "-rgbd.pvr" },
];
