import { Observable } from "rxjs";

/** What an upload sends, and where. */
export interface UploadFileCommand {
  type: "uploadFile";
  url: string;
  method: "POST" | "PUT";
  file: File;
  /** True sends a form whose field "file" holds the file; false sends the file itself. */
  includeWebKitFormBoundary: boolean;
}

export type UploadProgress =
  | { type: "uploading"; percent: number }
  /** The answer is decoded when it is JSON. */
  | { type: "done"; status: number; response: unknown };

/** Sends a file and reports its progress; fails when no answer arrives. Unsubscribing cancels the upload. */
export function uploadFile(command: UploadFileCommand): Observable<UploadProgress> {
  return new Observable((subscriber) => {
    // XMLHttpRequest, because `fetch` reports no upload progress.
    const request = new XMLHttpRequest();
    request.upload.onprogress = ({ loaded, total, lengthComputable }) =>
      lengthComputable && subscriber.next({ type: "uploading", percent: Math.round((loaded / total) * 100) });
    const fail = () =>
      subscriber.error(new Error(`No answer from ${command.url} to the upload of ${command.file.name}.`));
    request.onload = () => {
      if (isWebPage(request.responseText)) return fail();
      subscriber.next({ type: "done", status: request.status, response: parseAnswer(request.responseText) });
      subscriber.complete();
    };
    request.onerror = fail;
    request.open(command.method, command.url);
    request.send(createBody(command));
    return () => request.abort();
  });
}

function createBody({ file, includeWebKitFormBoundary }: UploadFileCommand): FormData | File {
  if (!includeWebKitFormBoundary) {
    return file;
  }
  const form = new FormData();
  form.append("file", file, file.name);
  return form;
}

/** The sign-in page of a public network answers in the service's place, with status 200. */
function isWebPage(text: string): boolean {
  return /^\s*<(!doctype )?html/i.test(text);
}

function parseAnswer(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
