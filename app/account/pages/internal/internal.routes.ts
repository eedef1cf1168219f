/*
 * Shows the internal information page at the empty child path.
 */
import type { Routes } from "@angular/router";
import { InternalInfoComponent } from "./internal-info.component";

export const InternalDevModule: Routes = [{ path: "", component: InternalInfoComponent }];
