import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { saveFile } from "@app/core/util/save-file";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { getNode } from "@app/engine/nodes/graph";
import { Store } from "@ngxs/store";
import { type Observable, catchError, defer, map, of, switchMap } from "rxjs";
import type { QuizQuestion } from "@app/story/quiz/quiz-question";
import type { QuizScore } from "@app/story/quiz/quiz-score";

const DEFAULT_FILE_NAME = "quiz_results";

/** Letters, digits and underscores are safe in every file system. */
export function getResultsFileName(title: string): string {
  const name = title
    .replace(/ /g, "_")
    .replace(/[^A-Za-z0-9_]/g, "")
    .toLowerCase();
  return /[a-z0-9]/.test(name) ? name : DEFAULT_FILE_NAME;
}

/** An error page or a Wi-Fi's sign-in page may come with status 200 too. */
function isPDF(bytes: ArrayBuffer): boolean {
  return new TextDecoder().decode(bytes.slice(0, 5)) === "%PDF-";
}

/** Downloads the results of a quiz as a PDF, which the web service creates. */
@Injectable({ providedIn: "root" })
export class QuizPDFService {
  private readonly http = inject(HttpClient);
  private readonly store = inject(Store);

  /** Emits whether the document was downloaded. */
  downloadResultsPDF(
    firstLine = "",
    secondLine = "",
    title = "",
    questions: readonly QuizQuestion[],
    score: QuizScore,
  ): Observable<boolean> {
    return defer(() => this.writePage([firstLine, secondLine], title, questions, score)).pipe(
      switchMap((page) =>
        this.http.post("/ws/mc/pdf", page, {
          headers: { "Content-Type": "text/html; charset=utf-8" },
          responseType: "arraybuffer",
        }),
      ),
      map((bytes) => {
        if (!isPDF(bytes)) return false;
        saveFile(new Blob([bytes], { type: "application/pdf" }), getResultsFileName(title));
        return true;
      }),
      catchError(() => of(false)),
    );
  }

  private async writePage(
    headerLines: [string, string],
    title: string,
    questions: readonly QuizQuestion[],
    score: QuizScore,
  ): Promise<string> {
    // Loaded on demand with the Markdown parser, since few users download their results.
    const [{ writeResultsPage }, { getPlainText }] = await Promise.all([
      import("./results-page"),
      import("./plain-text"),
    ]);
    const graph = this.store.selectSnapshot(EngineSelectors.getViewGraph);
    const getObjectName = (id: string) => getNode(graph, id)?.label ?? "";
    return writeResultsPage({ headerLines, title, questions, score, getObjectName, getPlainText });
  }
}
