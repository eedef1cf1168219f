import { NgModule } from "@angular/core";
import { RouterModule } from "@angular/router";
import { ModulesState } from "@app/story/modules/modules.state";
import { provideStates } from "@ngxs/store";
import { EditState } from "../../workspace/state/edit.state";
import { StudioPaintState } from "../paint/studio-paint.state";
import { StudioTimelineState } from "../timeline/studio-timeline.state";
import { EditPaintState } from "./edit-paint.state";
import { editRoutes } from "./edit.routes";

/** Routes and states of the legacy editor. No route shows its components. */
@NgModule({
  imports: [RouterModule.forChild(editRoutes)],
  providers: [provideStates([EditState, EditPaintState, StudioPaintState, StudioTimelineState, ModulesState])],
})
export class EditModule {}
