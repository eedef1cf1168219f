import { environment } from "@app/core/environment/environment";
import { fetchEarly } from "@app/core/http/early-answers";
import { ProductType } from "@app/core/records/auth.records";
import { getModelIdFromParams } from "@app/core/util/model-id";
import { encodePath } from "@app/core/util/request-path";
import { geometryWorker } from "@app/engine/assets/spare-workers";
import type { StoryDocument } from "@engine";

/**
 * Fetches side by side what the viewer would ask for one after the other: its screen, the engine, and the services with
 * which a story opens. Prefetch only; the real import reports failures.
 */
export function fetchViewerCode(): void {
  void Promise.allSettled([
    import("./view.routes"),
    import("@engine"),
    import("@app/engine/assets/asset-server"),
    import("@app/engine/assets/engine-workers"),
    import("@app/story/open/story.service"),
    import("@app/story/open/story-workflow.service"),
    import("@app/story/chapters/animation.service"),
    import("@app/engine/scene/marker.service"),
    import("@app/story/chapters/chapter-list.service"),
  ]);
  geometryWorker.prepare();
}

/**
 * Requests what the viewer asks for before its first picture, while its code is still loading: whether somebody is signed
 * in, the document of the model in the page's URL, and the first chapter's assets. Prefetch only, like the code.
 */
export function fetchViewerData(): void {
  if (environment.offline) return;
  if (!environment.native) {
    const product = `app_producttype=${ProductType.Web}&app_productkey=${environment.productKey}`;
    void fetchEarly(`/ws/product/account/is/signed-in?version=1&${product}`);
  }
  // Of a repeated parameter the first counts.
  const id = getModelIdFromParams(Object.fromEntries([...new URLSearchParams(location.search)].reverse()));
  if (id && id !== "preview") fetchModel(id).catch(() => undefined);
}

async function fetchModel(id: string): Promise<void> {
  const isModule = id.includes("/");
  const url = isModule ? `/content/modules/${encodePath(id)}.json` : `/search/bookmarks/data?be=${encodePath(id)}`;
  const document = fetchEarly(url);
  const { connectEarly, requestFirstAssets } = await import("@app/engine/assets/asset-server");
  connectEarly();
  const answer = await document;
  const story = isModule ? answer : (answer as { bookmark?: unknown } | undefined)?.bookmark;
  if (story) requestFirstAssets(story as StoryDocument);
}
