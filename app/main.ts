import { installInitialTranslations } from "./core/text/locales";
import { fetchViewerCode } from "./viewer/page/viewer-code";
import { isWidgetPage } from "./core/util/widget-path";

// Texts are translated where they are declared, so the language comes before everything that declares one.
installInitialTranslations()
  .then(() => {
    const application = import("./bootstrap");
    if (/\/view$/.test(location.pathname) || isWidgetPage()) fetchViewerCode();
    return application;
  })
  .then(({ bootstrap }) => bootstrap())
  .catch((error: unknown) => {
    console.error(error);
    document.getElementById("start-failed")?.removeAttribute("hidden");
  });
