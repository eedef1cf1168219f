import { DeviceType, type ViewerDimensions, ViewerSizeType } from "@app/core/view/publish.records";

export interface Size {
  width: number;
  height: number;
}

/** In CSS pixels. A desktop's frame is the whole preview area. */
export const deviceFrames: Partial<Record<DeviceType, Size>> = {
  [DeviceType.Tablet]: { width: 834, height: 1194 },
  [DeviceType.Mobile]: { width: 414, height: 736 },
};

export interface PreviewLayout {
  scale: number;
  /** Styles of the device container and of the iframe in it. */
  container: Record<string, string>;
  frame: Record<string, string>;
  /** The iframe's size attributes, which only a fixed size has. */
  fixedSize?: Size;
}

const px = (value: number) => `${value}px`;

function getContainerStyles(area: Size, scale: number, deviceFrame?: Size, fixedSize?: Size): Record<string, string> {
  const transform = `scale(${scale})`;
  if (deviceFrame) {
    const { width, height } = deviceFrame;
    return { width: px(width), height: px(height), left: px((area.width - width * scale) / 2), transform };
  }
  if (!fixedSize) return { transform };
  // A shrunk container is scaled about its centre, so its unscaled box may start outside the area.
  const centre = (spare: number) => px(scale < 1 ? spare / 2 : Math.max(0, spare / 2));
  const { width, height } = fixedSize;
  return {
    width: px(width),
    height: px(height),
    left: centre(area.width - width),
    top: centre(area.height - height),
    transform,
  };
}

/** Where and how large a widget shows in a preview area. */
export function getPreviewLayout(
  area: Size,
  device: DeviceType,
  { width, height, type }: ViewerDimensions,
  scalable: boolean,
): PreviewLayout {
  const deviceFrame = deviceFrames[device];
  const fixedSize = type === ViewerSizeType.Responsive ? undefined : { width, height };
  const fitted = deviceFrame ?? fixedSize;
  const scale = scalable && fitted ? Math.min(area.width / fitted.width, area.height / fitted.height, 1) : 1;
  const container = getContainerStyles(area, scale, deviceFrame, fixedSize);
  if (fixedSize) return { scale, container, fixedSize, frame: { width: px(width), height: px(height) } };
  const fillsHeight = !deviceFrame && area.width / width >= area.height / height;
  const size = fillsHeight ? { width: "auto", height: "100%" } : { width: "100%", height: "auto" };
  return { scale, container, frame: { ...size, "aspect-ratio": `${width} / ${height}`, "max-height": "100%" } };
}
