/** Whether the browser can draw with WebGL. Asks a fresh canvas each time and gives its context back at once. */
export function isWebGLSupported(): boolean {
  const canvas = document.createElement("canvas");
  const context = canvas.getContext("webgl") ?? canvas.getContext("experimental-webgl");
  if (typeof WebGLRenderingContext === "undefined" || !(context instanceof WebGLRenderingContext)) {
    return false;
  }
  context.getExtension("WEBGL_lose_context")?.loseContext();
  return true;
}

/** Whether the main pointer can hover, as a mouse does and a finger doesn't. */
export function isHoverSupported(): boolean {
  return window.matchMedia("(hover: hover) and (pointer: fine)").matches;
}

/** Whether scripted scrolling understands a behaviour such as "smooth". */
export function canScrollWithBehavior(): boolean {
  return "scrollBehavior" in document.documentElement.style;
}

/** Phones and tablets. An iPad calls itself a Mac, but no Mac has a touch screen. */
export function isTouchDevice(): boolean {
  const { userAgent, platform, maxTouchPoints } = navigator;
  return /android|iphone|ipad|ipod/i.test(userAgent) || (platform === "MacIntel" && maxTouchPoints > 1);
}
