import { installInitialTranslations } from "./core/text/locales";
import { fetchViewerCode, fetchViewerData } from "./viewer/page/viewer-code";
import { isWidgetPage } from "./core/util/widget-path";

// Texts are translated where they are declared, so the language comes before everything that declares one.
installInitialTranslations()
  .then(() => {
    const application = import("./bootstrap");
    const isViewer = /\/view$/.test(location.pathname);
    if (isViewer || isWidgetPage()) fetchViewerCode();
    // A widget may hold its model back until somebody asks for it.
    if (isViewer) fetchViewerData();
    return application;
  })
  .then(({ bootstrap }) => bootstrap())
  .catch((error: unknown) => {
    console.error(error);
    document.getElementById("start-failed")?.removeAttribute("hidden");
  });
