/*
 * Gathers the sections of the component catalogue on one page and switches the page between light
 * and dark. The theme lives in one signal; an effect copies it to classes on the body, so the
 * toggle has only to change the signal.
 */
import { DOCUMENT } from "@angular/common";
import { Component, effect, inject, signal } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { ButtonsSectionComponent } from "./buttons-section.component";
import { ContainersSectionComponent } from "./containers-section.component";
import { FeedbackSectionComponent } from "./feedback-section.component";
import { FormsSectionComponent } from "./forms-section.component";
import { OverlaysSectionComponent } from "./overlays-section.component";
import { PicturesSectionComponent } from "./pictures-section.component";
import { SlidersSectionComponent } from "./sliders-section.component";

/** Every shared component in its sizes, themes and states. */
@Component({
  selector: "app-catalogue",
  imports: [
    ButtonComponent,
    ButtonsSectionComponent,
    ContainersSectionComponent,
    FeedbackSectionComponent,
    FormsSectionComponent,
    IconComponent,
    OverlaysSectionComponent,
    PicturesSectionComponent,
    SlidersSectionComponent,
  ],
  templateUrl: "./catalogue.component.html",
  host: { class: "block min-h-screen bg-surface text-ink" },
})
export class CatalogueComponent {
  /**
   * One entry for each imported section component. A new section needs its entry here as well as
   * its import.
   */
  protected readonly sections = [
    { id: "buttons", title: "Buttons and icons" },
    { id: "feedback", title: "Feedback" },
    { id: "forms", title: "Forms" },
    { id: "sliders", title: "Sliders and colours" },
    { id: "containers", title: "Containers" },
    { id: "overlays", title: "Dialogs, popups and texts" },
    { id: "pictures", title: "Pictures and uploads" },
  ];
  protected readonly theme = signal<Theme>("light");

  constructor() {
    const { body } = inject(DOCUMENT);
    // Runs once at the start and after each change, and keeps exactly one of the two classes. They
    // sit on the body so that elements attached there, outside this component, such as CDK
    // overlays, inherit the theme too.
    effect(() => {
      body.classList.toggle("theme-dark", this.theme() === "dark");
      body.classList.toggle("theme-light", this.theme() === "light");
    });
  }

  protected toggleTheme(): void {
    this.theme.update((theme) => (theme === "light" ? "dark" : "light"));
  }
}
