import { CommonModule } from "@angular/common";
import { FormsModule, ReactiveFormsModule } from "@angular/forms";
import { AlertComponent } from "./feedback/alert.component";
import { BadgeComponent } from "./feedback/badge.component";
import { ButtonGroupComponent } from "./buttons/button-group.component";
import { ButtonComponent } from "./buttons/button.component";
import { CalloutContentComponent } from "./containers/callout-content.component";
import { DialogActionsDirective, DialogContentDirective, DialogTitleDirective } from "./dialog/dialog-parts.directive";
import { EventFenceDirective } from "./event-fence.directive";
import { FlagApplicationDirective } from "./flag-application.directive";
import { FormFieldComponent } from "./forms/form-field.component";
import { HtmlComponent } from "./html.component";
import { IconComponent } from "./icon.component";
import { ImageViewComponent } from "./images/image-view.component";
import { InputDirective } from "./forms/input.directive";
import { KbdPipe } from "./kbd.pipe";
import { LogicalDirDirective } from "./logical-dir.directive";
import { PanelComponent } from "./containers/panel.component";
import { SliderComponent } from "./forms/slider.component";
import { SpinnerComponent } from "./feedback/spinner.component";

// The compiler imports each entry from the file that it was named by, so that file has to export it.
export { AlertComponent } from "./feedback/alert.component";
export { BadgeComponent } from "./feedback/badge.component";
export { ButtonGroupComponent } from "./buttons/button-group.component";
export { ButtonComponent } from "./buttons/button.component";
export { CalloutContentComponent } from "./containers/callout-content.component";
export { DialogActionsDirective, DialogContentDirective, DialogTitleDirective } from "./dialog/dialog-parts.directive";
export { EventFenceDirective } from "./event-fence.directive";
export { FlagApplicationDirective } from "./flag-application.directive";
export { FormFieldComponent } from "./forms/form-field.component";
export { HtmlComponent } from "./html.component";
export { IconComponent } from "./icon.component";
export { ImageViewComponent } from "./images/image-view.component";
export { InputDirective } from "./forms/input.directive";
export { KbdPipe } from "./kbd.pipe";
export { LogicalDirDirective } from "./logical-dir.directive";
export { PanelComponent } from "./containers/panel.component";
export { SliderComponent } from "./forms/slider.component";
export { SpinnerComponent } from "./feedback/spinner.component";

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
