/*
 * Describes the data of content blocks as a union told apart by `type`: each kind adds its own
 * fields to a shared `id` and `type`. Checking `type` narrows a block to one kind, and
 * ContentBlockOf finds the interface for an enum member. These shapes exist at compile time only,
 * so nothing here checks a document as it is loaded.
 */
import type { CameraAction, CameraLocation, Point } from "@app/engine/camera/camera.records";
import type { ContentBlockType } from "@app/core/records/content-block-type";
import type { ThumbnailUrls } from "@app/core/records/chapter-thumbnail";

export interface ImageItem {
  /** Absent until an upload fills it. */
  urls?: ThumbnailUrls;
  alt: string;
  /** Markdown, like every caption. */
  caption: string;
}

export interface VideoItem {
  /** URL of the listing of the transcoded files. */
  url?: string;
  srcFilename?: string;
  caption: string;
}

export interface AudioItem {
  url: string;
  srcFilename: string;
  caption: string;
  lang: string;
}

export interface PositionItem {
  title: string;
  thumbnail?: { urls?: ThumbnailUrls; snapshot?: string };
  camera: { location: CameraLocation; action: CameraAction; rotationCenter?: Point };
}

export interface LegendItem {
  label: string;
  /** A CSS colour, or the empty text. */
  color: string;
  description?: string;
}

/**
 * T pins `type` to one enum member, which is what lets a switch over `type` reach the fields of
 * that kind.
 */
interface Block<T extends ContentBlockType> {
  id: string;
  type: T;
}

export interface RichTextBlock extends Block<ContentBlockType.RichText> {
  markdown: string;
}

export interface ImagesBlock extends Block<ContentBlockType.Images> {
  images: ImageItem[];
}

export interface AnimatedImagesBlock extends Block<ContentBlockType.AnimatedImages> {
  images: ImageItem[];
}

/** Images that scroll in step with the chapter's animation. */
export interface TickerBlock extends Block<ContentBlockType.Ticker> {
  images: ImageItem[];
  loopImage: boolean;
  /**
   * Reading lists leave the ticker out unless this is exactly true. Normalizing fills in true
   * where it is missing and keeps a false.
   */
  enable: boolean;
}

export interface VideosBlock extends Block<ContentBlockType.Videos> {
  videos: VideoItem[];
}

export interface PositionsBlock extends Block<ContentBlockType.Positions> {
  positions: PositionItem[];
}

export interface CTABlock extends Block<ContentBlockType.CTA> {
  action: "link" | "ar-link";
  label: string;
  url: string;
}

export interface LegendBlock extends Block<ContentBlockType.Legend> {
  items: LegendItem[];
}

export interface AudioBlock extends Block<ContentBlockType.Audio> {
  audio: AudioItem[];
}

export interface LabelsBlock extends Block<ContentBlockType.Labels> {
  /**
   * Read in mode "selected"; in mode "all" the chapter's labels are shown whatever stands here.
   */
  labelIds: string[];
  mode: "all" | "selected";
}

export type ContentBlock =
  | RichTextBlock
  | ImagesBlock
  | AnimatedImagesBlock
  | TickerBlock
  | VideosBlock
  | PositionsBlock
  | CTABlock
  | LegendBlock
  | AudioBlock
  | LabelsBlock;

/**
 * Extract keeps the union members whose `type` is T, so ContentBlockOf<ContentBlockType.CTA> is
 * CTABlock.
 */
export type ContentBlockOf<T extends ContentBlockType> = Extract<ContentBlock, { type: T }>;
