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
  { type: "uploading"; percent: number } | { type: "done"; status: number; response: object };

/** Sends a file and reports its progress; fails when no answer of the service arrives. Unsubscribing cancels the upload. */
export function uploadFile(command: UploadFileCommand): Observable<UploadProgress> {
  return new Observable((subscriber) => {
    // XMLHttpRequest, because `fetch` reports no upload progress.
    const request = new XMLHttpRequest();
    request.upload.onprogress = ({ loaded, total, lengthComputable }) =>
      lengthComputable && subscriber.next({ type: "uploading", percent: Math.round((loaded / total) * 100) });
    const fail = () =>
      subscriber.error(new Error(`No answer from ${command.url} to the upload of ${command.file.name}.`));
    request.onload = () => {
      const response = parseAnswer(request.responseText);
      if (!response) return fail();
      subscriber.next({ type: "done", status: request.status, response });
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

/**
 * The service answers with a JSON object, or with nothing where the file goes to a storage. All else comes from somebody
 * between, such as a public network, whose sign-in page has status 200.
 */
function parseAnswer(text: string): object | undefined {
  try {
    const answer: unknown = JSON.parse(text || "{}");
    return answer instanceof Object ? answer : undefined;
  } catch {
    return undefined;
  }
}
