import { NgModule } from "@angular/core";
import { provideStates } from "@ngxs/store";
import { TreeState } from "./tree.state";

/** For the routes of pages with an anatomy tree: brings its state. */
@NgModule({ providers: [provideStates([TreeState])] })
export class TreeFeatureModule {}
