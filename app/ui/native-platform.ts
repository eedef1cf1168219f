/** Systems on which the phone app runs. */
export enum NativePlatform {
  All = "all",
  iOS = "ios",
  Android = "android",
}
