import { CommonModule } from "@angular/common";
import { FormsModule, ReactiveFormsModule } from "@angular/forms";
import { AlertComponent } from "./alert.component";
import { BadgeComponent } from "./badge.component";
import { ButtonGroupComponent } from "./button-group.component";
import { ButtonComponent } from "./button.component";
import { CalloutContentComponent } from "./callout-content.component";
import { DialogActionsDirective, DialogContentDirective, DialogTitleDirective } from "./dialog-parts.directive";
import { EventFenceDirective } from "./event-fence.directive";
import { FlagApplicationDirective } from "./flag-application.directive";
import { FormFieldComponent } from "./form-field.component";
import { HtmlComponent } from "./html.component";
import { IconComponent } from "./icon.component";
import { ImageViewComponent } from "./image-view.component";
import { InputDirective } from "./input.directive";
import { KbdPipe } from "./kbd.pipe";
import { LogicalDirDirective } from "./logical-dir.directive";
import { PanelComponent } from "./panel.component";
import { SliderComponent } from "./slider.component";
import { SpinnerComponent } from "./spinner.component";

/** What most screens use, for the `imports` of a component that needs many of them. Unused entries cost nothing. */
export const SharedModule = [
  CommonModule,
  FormsModule,
  ReactiveFormsModule,
  AlertComponent,
  BadgeComponent,
  ButtonComponent,
  ButtonGroupComponent,
  CalloutContentComponent,
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
  EventFenceDirective,
  FlagApplicationDirective,
  FormFieldComponent,
  HtmlComponent,
  IconComponent,
  ImageViewComponent,
  InputDirective,
  KbdPipe,
  LogicalDirDirective,
  PanelComponent,
  SliderComponent,
  SpinnerComponent,
] as const;
