import { NgModule } from "@angular/core";
import { RouterModule } from "@angular/router";
import { ModulesState } from "@app/story/modules/modules.state";
import { provideStates } from "@ngxs/store";
import { EditState } from "../../workspace/state/edit.state";
import { StudioPaintState } from "../paint/studio-paint.state";
import { StudioTimelineState } from "../timeline/studio-timeline.state";
import { EditPaintState } from "./edit-paint.state";
import { editRoutes } from "./edit.routes";

/** The older editor's address and states. Its components are placed by no route. */
@NgModule({
  imports: [RouterModule.forChild(editRoutes)],
  providers: [provideStates([EditState, EditPaintState, StudioPaintState, StudioTimelineState, ModulesState])],
})
export class EditModule {}
