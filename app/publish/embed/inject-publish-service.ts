import { injectLazy } from "@app/core/util/lazy-service";

/** Injects the publish service lazily, for code that is there from the first screen on. */
export const injectPublishService = () => injectLazy(async () => (await import("./publish.service")).PublishService);
