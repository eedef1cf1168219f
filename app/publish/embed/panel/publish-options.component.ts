/*
 * Shows the controls of an `EmbedForm` that the parent owns, and adds the state that only the view
 * needs: the chosen ratio preset, the open sections and the width of the size menu. Edits go
 * straight into the shared form, whose subscriptions pass them on, so this component has no
 * outputs. The preset is kept beside the form and has to be set together with the form's ratio.
 */
import { CdkAccordion } from "@angular/cdk/accordion";
import {
  Component,
  type ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
  viewChild,
  viewChildren,
} from "@angular/core";
import { ReactiveFormsModule } from "@angular/forms";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { type ScreenPreset, ViewerSizeType } from "@app/core/view/publish.records";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { AccordionItemComponent } from "@app/ui/containers/accordion-item.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { PublishState } from "../publish.state";
import { aspectRatioPresets, customAspectRatioPreset, standardAspectRatioPreset } from "../screen-presets";
import type { EmbedForm } from "./embed-form";

/** The publish panel's settings, in sections that open and close. */
@Component({
  selector: "app-publish-options",
  imports: [
    AccordionItemComponent,
    AlertComponent,
    ButtonComponent,
    CdkAccordion,
    FormFieldComponent,
    IconComponent,
    InputDirective,
    MatMenuModule,
    MatTooltip,
    ReactiveFormsModule,
  ],
  templateUrl: "./publish-options.component.html",
  styleUrl: "./publish-options.component.css",
  host: { class: "flex min-h-0 flex-col" },
})
export class PublishOptionsComponent {
  readonly form = input.required<EmbedForm>();
  readonly questionCount = input(0);
  readonly hasAnatomyLayers = input(false);
  readonly hasSkinVariants = input(false);

  private readonly injector = inject(Injector);
  private readonly accordion = viewChild.required(CdkAccordion);
  private readonly sections = viewChildren(AccordionItemComponent);
  private readonly column = viewChild.required<ElementRef<HTMLElement>>("column");
  private readonly widthRatio = viewChild<ElementRef<HTMLInputElement>>("widthRatio");

  protected readonly ViewerSizeType = ViewerSizeType;
  protected readonly help = outsideAddresses;
  protected readonly minDimensions = inject(Store).selectSignal(PublishState.getMinDimensions);
  protected readonly viewerFixedSizes = [...aspectRatioPresets, customAspectRatioPreset];
  protected readonly selectedAspectRatio = signal(standardAspectRatioPreset);
  protected readonly isCustomRatio = computed(() => this.selectedAspectRatio().id === customAspectRatioPreset.id);
  /**
   * Numbers for people start at 1: a count of 3 gives 1, 2, 3, and 0 gives an empty list.
   */
  protected readonly questionNumbers = computed(() =>
    Array.from({ length: this.questionCount() }, (_, index) => index + 1),
  );
  protected readonly menuWidth = signal(0);

  protected get isAllOpen(): boolean {
    // `every` is true for an empty list, so without the length check a panel with no sections
    // would count as open.
    return this.sections().length > 0 && this.sections().every(({ expanded }) => expanded);
  }

  handleToggleAccordionClick(): void {
    // `openAll` of the CDK has an effect only on an accordion that allows several open items.
    if (this.isAllOpen) this.accordion().closeAll();
    else this.accordion().openAll();
  }

  handleViewerSizeMenuOpened(): void {
    const { clientWidth, offsetWidth } = this.column().nativeElement;
    // The difference between the two widths is the scrollbar and the borders. It comes off once
    // more, so 320 outside and 305 inside give 290.
    this.menuWidth.set(clientWidth - (offsetWidth - clientWidth));
  }

  handleViewerSizeClick(preset: ScreenPreset): void {
    const { width, height } = preset.dimensions;
    // A copy is a new object, so choosing the same preset twice still counts as a change of the
    // signal.
    this.selectedAspectRatio.set({ ...preset });
    this.form().formEmbed.controls.aspectRatio.setValue({ width, height });
    const editWidth = () => {
      this.widthRatio()?.nativeElement.focus();
      this.widthRatio()?.nativeElement.select();
    };
    // The width field may appear only with the render that this choice causes, so focusing waits
    // for it; without such a field nothing happens. The injector is passed because a click handler
    // has no injection context.
    afterNextRender(editWidth, { injector: this.injector });
  }

  handleHideAllEmbedUIClick(): void {
    this.form().hideAllUI();
  }

  handleEmbedClick(): void {
    this.setEmbedFormDefaults();
  }

  setEmbedFormDefaults(): void {
    // The form's reset can't reach this signal, which would go on naming the old preset.
    this.selectedAspectRatio.set(standardAspectRatioPreset);
    this.form().reset();
  }
}
