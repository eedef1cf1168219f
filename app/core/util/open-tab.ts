/** Opens a URL in a new tab; false when the browser refuses. With "noopener" it would never say. */
export function openTab(url: string): boolean {
  const tab = window.open(url, "_blank");
  if (tab) tab.opener = null;
  return !!tab;
}
