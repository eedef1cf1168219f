/*
 * Demonstrates two families of sliders and the colour inputs. The number sliders and colour inputs
 * are bound to a form group whose value is printed as JSON, while the percent sliders take a value
 * and report changes through events. Both percent sliders share one signal, so moving either one
 * moves the other.
 */
import { JsonPipe } from "@angular/common";
import { Component, signal } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule } from "@angular/forms";
import { ColorPickerInputComponent } from "@app/ui/color-picker/color-picker-input.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { SliderAdvancedComponent } from "@app/ui/forms/slider-advanced.component";
import { SliderComponent } from "@app/ui/forms/slider.component";
import { SpecimenComponent } from "./specimen.component";

/**
 * Both percent sliders are controlled from outside: percentChanged writes the signal, and the
 * signal comes back through the percent input. Without that write the shared value would stay
 * where it was. The horizontal slider also reports drags and track clicks, the vertical one does
 * not.
 */
@Component({
  selector: "app-sliders-section",
  imports: [
    ColorPickerInputComponent,
    FormFieldComponent,
    JsonPipe,
    ReactiveFormsModule,
    SliderAdvancedComponent,
    SliderComponent,
    SpecimenComponent,
  ],
  template: `
    <app-specimen name="Number sliders and colours in a form">
      <div class="grid gap-8 lg:grid-cols-[1fr_20rem]">
        <form class="grid gap-5" [formGroup]="form">
          <app-slider theme="light" label="Opacity" formControlName="opacity" />
          <app-slider
            theme="light"
            size="sm"
            label="Size"
            [digitSize]="3"
            [max]="10"
            [step]="0.5"
            formControlName="size"
          />
          <div class="theme-dark rounded bg-surface p-4">
            <app-slider label="Brightness" [min]="-100" formControlName="brightness" />
          </div>
          <div class="grid gap-4 sm:grid-cols-2">
            <app-form-field label="Tint as a record" isCompact>
              <app-color-picker-input type="rgbColor" formControlName="tint" />
            </app-form-field>
            <app-form-field label="Fog with opacity" isCompact>
              <app-color-picker-input type="rgba" alpha [decimal]="false" formControlName="fog" />
            </app-form-field>
          </div>
        </form>
        <pre class="self-start rounded bg-surface-sunken p-4 text-xs wrap-anywhere whitespace-pre-wrap" tabindex="0">{{
          form.value | json
        }}</pre>
      </div>
    </app-specimen>

    <app-specimen followsPage name="Percent sliders">
      <div class="flex items-center gap-8">
        <div class="h-40">
          <app-slider-advanced
            sliderAxis="y"
            showTrack
            accessibleLabel="Layers"
            [percent]="percent()"
            (percentChanged)="percent.set($event)"
          />
        </div>
        <div class="min-w-0 flex-1">
          <app-slider-advanced
            accessibleLabel="Time"
            [percent]="percent()"
            (percentChanged)="percent.set($event)"
            (dragStarted)="log('drag started', $event)"
            (dragEnded)="log('drag ended', $event)"
            (trackClicked)="log('track clicked', $event)"
          />
          <p class="mt-3 text-xs text-ink-muted tabular-nums" aria-live="polite">
            {{ percent().toFixed(1) }} % {{ lastEvent() }}
          </p>
        </div>
      </div>
    </app-specimen>
  `,
})
export class SlidersSectionComponent {
  /**
   * Starts at 25, which the text below the slider prints as "25.0 %".
   */
  protected readonly percent = signal(25);
  protected readonly lastEvent = signal("");
  /**
   * The starting values have to fit the type of their input. Tint is a record with channels as
   * fractions, so g = 0.843 is about 215 of 255. Fog is a list with whole channels from 0 to 255,
   * matching decimal being off, followed by an opacity of 0.5. Brightness may go below zero
   * because its slider starts at -100.
   */
  protected readonly form = new FormGroup({
    opacity: new FormControl(60),
    size: new FormControl(2.5),
    brightness: new FormControl(20),
    tint: new FormControl({ r: 0.38, g: 0.843, b: 0.65 }),
    fog: new FormControl([36, 114, 233, 0.5]),
  });

  /**
   * Keeps the latest event and no history: a drag that ends at 42.26 leaves "(drag ended at 42.3)"
   * and replaces the text of its start.
   */
  protected log(event: string, percent: number): void {
    this.lastEvent.set(`(${event} at ${percent.toFixed(1)})`);
  }
}
