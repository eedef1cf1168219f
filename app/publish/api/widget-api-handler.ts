import { Injectable, inject } from "@angular/core";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { environment } from "@app/core/environment/environment";
import { Subscription } from "rxjs";
import { ApplicationEvent } from "@app/core/events/application-event";
import { RpcService } from "./rpc.service";
import { WindowClient } from "./window-client";

/** Starts what embedding pages and the phone app may call. */
@Injectable({ providedIn: "root" })
export class WidgetAPIHandler {
  readonly rpcService = inject(RpcService);
  readonly windowClient = inject(WindowClient);
  private readonly applicationEvents = inject(ApplicationEventService);
  private subscriptions?: Subscription;

  listen(_reportUsage = false): void {
    this.subscriptions ??= new Subscription();
    if (environment.native) this.addNativeListeners(this.subscriptions);
  }

  close(): void {
    this.subscriptions?.unsubscribe();
    this.subscriptions = undefined;
  }

  /** Where offline content lives, and whether to use it alone: other code reads both from the page. */
  private addNativeListeners(subscriptions: Subscription): void {
    const page = globalThis as { localBaseDirectory?: string; sdkOffline?: boolean };
    const { NativeSetBaseDirectory, NativeSetSdkOffline } = ApplicationEvent;
    subscriptions.add(
      this.applicationEvents
        .getEvent(NativeSetBaseDirectory)
        .subscribe((directory) => (page.localBaseDirectory = directory)),
    );
    subscriptions.add(
      this.applicationEvents.getEvent(NativeSetSdkOffline).subscribe((value) => (page.sdkOffline = value === true)),
    );
  }
}
