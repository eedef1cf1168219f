import { injectLazy } from "@app/core/util/lazy-service";

/** Injects the dialog service lazily: most visits to a screen never open a dialog. */
export const injectDialogs = () => injectLazy(() => import("./dialog.service").then((file) => file.DialogService));
