/*
 * An empty component that renders nothing under its selector.
 */
import { Component } from "@angular/core";

@Component({ selector: "app-help-dialog", template: "" })
export class HelpDialogComponent {}
