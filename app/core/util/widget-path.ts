import { Deploy } from "../environment/deploy";
import { environment } from "../environment/environment";

const WIDGET_PATH = /^\/(viewer|tiny-viewer|tovrel-viewer|widgets\/[^/]+)\/?$/;

/** Whether this page stands in for the platform's widget page, which only a local build does. */
export function isWidgetPage(): boolean {
  return environment.deploy === Deploy.Local && WIDGET_PATH.test(location.pathname);
}
