import { Injectable, Injector, inject } from "@angular/core";
import { Router } from "@angular/router";
import type { UserRole } from "@app/core/records/team.records";
import { OrganizationsState } from "@app/teams/organizations.state";
import { AuthState } from "@app/auth/auth.state";
import {
  canAddToMyLibrary,
  canCopyUrl,
  canDelete,
  canDuplicate,
  canEdit,
  canEditItem,
  canManage,
  canPublish,
  canSaveFromView,
  isTeamModule,
} from "@app/auth/permissions";
import { BookmarkAction } from "@app/library/bulk/bookmark-action";
import { environment } from "@app/core/environment/environment";
import { Platform } from "@app/core/environment/environment.types";
import type { Bookmark } from "@app/story/open/bookmark";
import { Application } from "@app/core/environment/application";
import { Store } from "@ngxs/store";

export interface BookmarkActionOptions {
  includeActions?: readonly BookmarkAction[];
  excludeActions?: readonly BookmarkAction[];
}

type Model = Bookmark & { collection_content?: boolean };

const wideScreenActions = [BookmarkAction.Edit, BookmarkAction.Publish, BookmarkAction.Manage];
const browserActions = [BookmarkAction.Edit, BookmarkAction.Publish];

/** Decides what somebody may do with a model, and does it. */
@Injectable({ providedIn: "root" })
export class BookmarkActionService {
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly injector = inject(Injector);

  /** The actions in the order in which they show. */
  getBookmarkActions(
    role: UserRole | undefined,
    bookmark: Model | undefined,
    hasOrganization: boolean,
    { includeActions, excludeActions = [] }: BookmarkActionOptions = {},
  ): BookmarkAction[] {
    const isVond = environment.application === Application.Vond;
    if (!bookmark || (bookmark.tags.includes("tovrel") && !isVond)) return [];
    const isNarrow = window.matchMedia("(max-width: 959px)").matches || environment.platform !== Platform.Web;
    return this.getCandidates(role, bookmark).filter(
      (action) =>
        (!isVond || action === BookmarkAction.View || action === BookmarkAction.Edit) &&
        !excludeActions.includes(action) &&
        (!includeActions || includeActions.includes(action)) &&
        this.isAllowed(action, role, bookmark, hasOrganization) &&
        !(isNarrow && wideScreenActions.includes(action)) &&
        !(environment.native && browserActions.includes(action)),
    );
  }

  getBookmarkShareActions(bookmark: Model, kind: string): BookmarkAction[] {
    if (kind === "module") {
      if (bookmark.module_accessor_level) return [BookmarkAction.Publish];
      if (bookmark.collection_content !== true) return [BookmarkAction.Publish, BookmarkAction.Share];
    }
    const role = this.store.selectSnapshot(AuthState.getUserRole);
    const hasOrganization = this.store.selectSnapshot(OrganizationsState.hasOrganization);
    return [
      ...(canPublish(role) ? [BookmarkAction.Publish] : []),
      ...(canCopyUrl(role, bookmark, hasOrganization) ? [BookmarkAction.CopyURL] : []),
      ...(!hasOrganization && kind === "bookmark" ? [BookmarkAction.Share] : []),
    ];
  }

  /** Two buttons, and the rest in a menu. */
  getBookmarkActionsGrouping(actions: readonly BookmarkAction[]) {
    return { mainActions: actions.slice(0, 2), moreActions: actions.slice(2) };
  }

  handleBookmarkAction(action: BookmarkAction, bookmark: Bookmark): unknown {
    switch (action) {
      case BookmarkAction.View:
        return this.view(bookmark);
      case BookmarkAction.Edit:
        return this.edit(bookmark);
      default:
        return this.announce();
    }
  }

  view(bookmark: Bookmark): Promise<boolean> {
    const lang = this.store.selectSnapshot(AuthState.getUserLanguage);
    return this.router.navigate(["/view"], { queryParams: { id: bookmark.id, lang } });
  }

  edit(bookmark: Bookmark): Promise<boolean> {
    return this.router.navigate(["/studio/edit"], { queryParams: { id: bookmark.id } });
  }

  /** For what can't be done yet. */
  private async announce(): Promise<void> {
    const { MatSnackBar } = await import("@angular/material/snack-bar");
    const message = $localize`This is on its way and will work here soon.`;
    this.injector.get(MatSnackBar).open(message, undefined, { duration: 4000 });
  }

  private getCandidates(role: UserRole | undefined, bookmark: Model): BookmarkAction[] {
    const isPublicForeign = bookmark.tags.includes("public") && !canEditItem(role, bookmark);
    const kind = isPublicForeign ? "module" : bookmark.type;
    const { SaveFromView, Edit, Manage, AddToMyLibrary, Duplicate, Delete } = BookmarkAction;
    const shareActions = this.getBookmarkShareActions(bookmark, kind);
    if (kind === "module") {
      return [AddToMyLibrary, SaveFromView, Edit, ...shareActions, ...(isTeamModule(bookmark) ? [Manage] : [])];
    }
    return kind === "bookmark" ? [SaveFromView, Edit, ...shareActions, Manage, Duplicate, Delete] : [];
  }

  private isAllowed(
    action: BookmarkAction,
    role: UserRole | undefined,
    bookmark: Model,
    hasOrganization: boolean,
  ): boolean {
    switch (action) {
      case BookmarkAction.Edit:
        return canEdit(role);
      case BookmarkAction.Delete:
        return canDelete(role, bookmark);
      case BookmarkAction.Duplicate:
        return canDuplicate(role, bookmark);
      case BookmarkAction.AddToMyLibrary:
        return canAddToMyLibrary(role, bookmark);
      case BookmarkAction.SaveFromView:
        return canSaveFromView(role, bookmark, this.router.url);
      case BookmarkAction.Manage:
        return canManage(role, bookmark);
      case BookmarkAction.CopyURL:
        return canCopyUrl(role, bookmark, hasOrganization);
      case BookmarkAction.Share:
        return bookmark.type === "module" || (!hasOrganization && bookmark.type === "bookmark");
      case BookmarkAction.Publish:
        return canPublish(role);
      default:
        return true;
    }
  }
}
