/** The kinds of content that chapters, labels and questions hold. */
export enum ContentBlockType {
  RichText = "richText",
  Images = "images",
  AnimatedImages = "animatedImages",
  Ticker = "ticker",
  Videos = "videos",
  Positions = "positions",
  CTA = "cta",
  Legend = "legend",
  Audio = "audio",
  Labels = "labels",
}
