/*
 * Opens the application to callers from outside: the native app through a global object, and
 * embedding pages through window messages. A single call to start installs both and then announces
 * that the application has started, at once or after the first navigation. In the native app it
 * also passes on the action that deletes stored data.
 */
import { Injectable, Injector, inject } from "@angular/core";
import { NavigationEnd, Router } from "@angular/router";
import { DeleteStoredData } from "@app/auth/auth.actions";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineEventService } from "@app/engine/engine-event.service";
import { ApplicationEvent } from "@app/core/events/application-event";
import { WidgetAPIHandler } from "@app/publish/api/widget-api-handler";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { environment } from "@app/core/environment/environment";
import { type MessageBar, XanduWindowAPI } from "./xandu-window-api";
import { first } from "rxjs";

/** Starts the native bridge and the embed API listener. */
@Injectable({ providedIn: "root" })
export class OutsideCallersService {
  private readonly actions = inject(Actions);
  private readonly applicationEvents = inject(ApplicationEventService);
  private readonly engineEvents = inject(EngineEventService);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly widgetAPIHandler = inject(WidgetAPIHandler);

  /** Synchronous, so the bridge is never half installed. `connect` is a message that arrived before the listener. */
  start(connect?: MessageEvent): void {
    // The bridge comes first, so it is in place when the start is announced at the end of this
    // sequence.
    if (environment.native) this.installBridge();
    this.widgetAPIHandler.listen(false);
    // The early message is handed over only once the handler is listening, and before the
    // announcement.
    if (connect) this.widgetAPIHandler.windowClient.receive(connect);
    this.announceStart();
    if (!environment.native) return;
    this.actions
      .pipe(ofActionDispatched(DeleteStoredData))
      .subscribe(() => this.applicationEvents.fireEvent(ApplicationEvent.NativeDeleteData));
  }

  /** An embedding page's first calls need the viewer's states, which come with its route. */
  private announceStart(): void {
    const announce = () => this.engineEvents.fireEvent(EngineEvent.XanduStarted, null);
    // A window that is its own parent isn't embedded and needn't wait. An embedded one waits until
    // a navigation has succeeded; canceled or failed ones end in other events and don't count, and
    // first() makes sure of a single announcement.
    if (window.parent === window || this.router.navigated) announce();
    else this.router.events.pipe(first((event) => event instanceof NavigationEnd)).subscribe(announce);
  }

  private installBridge(): void {
    // Published on the global object because native code finds it there by name. The store,
    // services and router are handed over by setters, as the class isn't created by the injector.
    (globalThis as { XanduWindowAPI?: typeof XanduWindowAPI }).XanduWindowAPI = XanduWindowAPI;
    XanduWindowAPI.setStore(this.store);
    XanduWindowAPI.setServices(this.widgetAPIHandler.rpcService, this.applicationEvents);
    XanduWindowAPI.setSnackBar(this.createMessageBar());
    XanduWindowAPI.setRouter(this.router);
  }

  /** The snack bar's code comes with its first message. */
  private createMessageBar(): MessageBar {
    return {
      open: async (message, action, config) => {
        const { MatSnackBar } = await import("@angular/material/snack-bar");
        // Goes through the injector, since inject() doesn't work after an await.
        this.injector.get(MatSnackBar).open(message, action, config);
      },
    };
  }
}
