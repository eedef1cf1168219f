import { NgModule } from "@angular/core";
import { provideStates } from "@ngxs/store";
import { CheckedNodesComponent } from "./checked-nodes.component";
import { TreeState } from "./tree.state";

/** What every area with an anatomy tree brings with it. */
@NgModule({
  imports: [CheckedNodesComponent],
  exports: [CheckedNodesComponent],
  providers: [provideStates([TreeState])],
})
export class TreeFeatureModule {}
