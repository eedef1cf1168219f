import type { Router } from "@angular/router";
import { ApplicationEvent } from "@app/core/events/application-event";
import type { Store } from "@ngxs/store";
import type { Observable } from "rxjs";
import type { ApplicationEventService } from "@app/core/events/application-event.service";
import { toSafeUrl } from "@app/core/util/links";
import { getOfflineModelIDList, getOfflineModelIDs, setOfflineModelIDs } from "@app/core/environment/offline-models";
import type { ApplicationEventPayloads } from "@app/core/events/application-event-payloads";
import type { EventData } from "@app/core/events/event-hub";
import type { ApiResult } from "@app/publish/api/rpc.service";

/** The part of the embed API that the bridge uses. */
export interface EventSource {
  getEvent(name: string, once?: boolean): Observable<unknown> | undefined;
  hasAPIProcedure(name: string): boolean;
  callAPIProcedure(id: undefined, name: string, params: unknown, receiver: { next(result: ApiResult): void }): void;
}

/** The part of the snack bar that the bridge uses. */
export interface MessageBar {
  open(message: string, action: string, config: { duration: number; verticalPosition: "top" }): unknown;
}

/** The native shell's commands with their data. */
interface Commands {
  "native.errorMessage": string;
  "native.setAppVersion": { appVersion: string };
  "native.redirect": { url: string; queryItems: string };
  "native.reload": { url: string };
  "native.offlineModelIDs": { modelIds: string[] };
}

/**
 * The bridge to the phone app. Its native shell finds this class on the window and creates instances to send commands
 * and to subscribe to events. All instances share the static members.
 */
export class XanduWindowAPI {
  static store?: Store;
  static snackBar?: MessageBar;
  static router?: Router;
  /** The phone app's version, as its shell tells it. */
  static appVersion = "";
  static rpcService?: EventSource;
  static applicationEventService?: ApplicationEventService;

  static readonly getOfflineModelIDs = getOfflineModelIDs;
  static readonly getOfflineModelIDList = getOfflineModelIDList;
  static readonly setOfflineModelIDs = setOfflineModelIDs;

  static setStore(store: Store): void {
    XanduWindowAPI.store = store;
  }

  static setServices(rpcService: EventSource, applicationEventService: ApplicationEventService): void {
    XanduWindowAPI.rpcService = rpcService;
    XanduWindowAPI.applicationEventService = applicationEventService;
  }

  static setSnackBar(snackBar: MessageBar): void {
    XanduWindowAPI.snackBar = snackBar;
  }

  static setRouter(router: Router): void {
    XanduWindowAPI.router = router;
  }

  static fire<Name extends ApplicationEvent>(name: Name, ...data: EventData<ApplicationEventPayloads[Name]>): void {
    XanduWindowAPI.applicationEventService?.fireEvent(name, ...data);
  }

  static debug(message: string): void {
    XanduWindowAPI.fire(ApplicationEvent.NativeDebugMessage, message);
  }

  /** Calls back with each event's data for as long as the page lives. */
  on(name: string, callback: (data: unknown) => void): void {
    XanduWindowAPI.rpcService?.getEvent(name)?.subscribe((data) => callback(data));
  }

  /** Runs a command of the shell, or a procedure of the embed API, whose results go to the callback. */
  send<Name extends keyof Commands>(name: Name, data: Commands[Name]): void;
  send(name: string, data?: unknown, callback?: (result: unknown) => void): void;
  send(name: string, data?: unknown, callback?: (result: unknown) => void): void {
    const { rpcService } = XanduWindowAPI;
    const command = Object.hasOwn(commands, name) ? commands[name as keyof Commands] : undefined;
    if (command) command(data as never);
    else if (rpcService?.hasAPIProcedure(name))
      rpcService.callAPIProcedure(undefined, name, data, { next: ({ value }) => callback?.(value) });
    else XanduWindowAPI.debug(`unprocessed XanduWindowAPI send ${name}`);
  }
}

const commands: { [Name in keyof Commands]: (data: Commands[Name]) => void } = {
  "native.errorMessage": (message) =>
    XanduWindowAPI.snackBar?.open(message, $localize`OK`, { duration: 6000, verticalPosition: "top" }),
  "native.setAppVersion": ({ appVersion }) => (XanduWindowAPI.appVersion = appVersion),
  "native.redirect": ({ url, queryItems }) => {
    const queryParams = JSON.parse(queryItems) as Record<string, string>;
    void XanduWindowAPI.router?.navigate([url], { queryParams });
  },
  "native.reload": ({ url }) => {
    // A "javascript:" URL would run in the user's session.
    const address = toSafeUrl(url);
    if (address) location.href = address;
  },
  "native.offlineModelIDs": ({ modelIds }) => {
    // Every card of the library searches the list.
    if (!Array.isArray(modelIds)) throw new TypeError(`"native.offlineModelIDs" needs the list "modelIds".`);
    setOfflineModelIDs(modelIds);
  },
};
