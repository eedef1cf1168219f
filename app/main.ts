import { installInitialTranslations } from "./shell/locales";

// Texts are translated where they are declared, so the language comes before everything that declares one.
installInitialTranslations()
  .then(() => import("./bootstrap"))
  .then(({ bootstrap }) => bootstrap())
  .catch((error: unknown) => console.error(error));
