import { NgModule } from "@angular/core";
import { RouterModule } from "@angular/router";
import { ModulesState } from "@app/story/modules/modules.state";
import { provideStates } from "@ngxs/store";
import { EditState } from "../../workspace/state/edit.state";
import { StudioPaintState } from "../paint/studio-paint.state";
import { StudioTimelineState } from "../timeline/studio-timeline.state";
import { EditPaintState } from "./edit-paint.state";
import { editRoutes } from "./edit.routes";

/**
 * Redirects URLs of the legacy editor, and provides its states. No route shows the components of this folder: they stay
 * because they belong to the application's agreed interface, for integrations that stack the studio's editors as columns.
 */
@NgModule({
  imports: [RouterModule.forChild(editRoutes)],
  providers: [provideStates([EditState, EditPaintState, StudioPaintState, StudioTimelineState, ModulesState])],
})
export class EditModule {}
