import { CdkDrag, CdkDragHandle, CdkDragPlaceholder, CdkDragPreview, CdkDropList } from "@angular/cdk/drag-drop";
import { MatDivider } from "@angular/material/divider";
import { MatMenu, MatMenuContent, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { DropListScrollDirective } from "@app/ui/drop-list-scroll.directive";
import { DragHandleComponent } from "./drag-handle.component";

/** The `imports` of a list with draggable rows and row menus. Its styles are in `drag-list.css`. */
export const DragListImports = [
  CdkDrag,
  CdkDragHandle,
  CdkDragPlaceholder,
  CdkDragPreview,
  CdkDropList,
  DragHandleComponent,
  DropListScrollDirective,
  MatDivider,
  MatMenu,
  MatMenuContent,
  MatMenuItem,
  MatMenuTrigger,
  MatTooltip,
] as const;
