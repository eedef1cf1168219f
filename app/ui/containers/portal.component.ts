/*
 * Keeps pushed views in a signal array and renders the last one through a CDK outlet. Loading a
 * component or a template wraps it in a portal and appends it.
 */
import { CdkPortalOutlet, ComponentPortal, type ComponentType, type Portal, TemplatePortal } from "@angular/cdk/portal";
import { Component, type TemplateRef, ViewContainerRef, computed, inject, signal } from "@angular/core";

/** A stack of views of which the top one shows; its own content shows while the stack is empty. */
@Component({
  selector: "app-portal",
  imports: [CdkPortalOutlet],
  template: `
    @if (currentPortal(); as portal) {
      <ng-template [cdkPortalOutlet]="portal" />
    } @else {
      <ng-content />
    }
  `,
  host: { class: "block" },
})
export class PortalComponent {
  private readonly viewContainer = inject(ViewContainerRef);
  private readonly portals = signal<readonly Portal<unknown>[]>([]);
  readonly currentPortal = computed(() => this.portals().at(-1));

  loadComponent(component: ComponentType<unknown>): void {
    this.loadPortal(new ComponentPortal(component));
  }

  loadTemplate(template: TemplateRef<unknown>): void {
    // A template needs a view container to be created in; a component portal does without.
    this.loadPortal(new TemplatePortal(template, this.viewContainer));
  }

  loadPortal(portal: Portal<unknown>): void {
    // A new array is needed, as a signal ignores an update that returns the same reference.
    this.portals.update((portals) => [...portals, portal]);
  }

  back(): void {
    // On an empty stack this stays empty.
    this.portals.update((portals) => portals.slice(0, -1));
  }

  exit(): void {
    this.portals.set([]);
  }
}
