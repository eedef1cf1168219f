/** Milliseconds. Some browsers read the file only after the user has confirmed the download. */
const URL_LIFETIME = 60_000;

/** Hands a file to the browser's download. */
export function saveFile(file: Blob, fileName: string): void {
  const link = document.createElement("a");
  link.href = URL.createObjectURL(file);
  link.download = fileName;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), URL_LIFETIME);
}
