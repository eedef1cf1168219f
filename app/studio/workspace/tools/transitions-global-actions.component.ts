/*
 * Offers a menu that clears the transition before the selected chapter, the one after it, or both.
 * The three items end in one private method, which dispatches an action for one side of the
 * chapter.
 */
import { Component, inject, input } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { SetChapterTransitions } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";

/** The menu that clears the selected chapter's transitions. */
@Component({
  selector: "app-transitions-global-actions",
  imports: [ButtonComponent, IconComponent, MatMenu, MatMenuItem, MatMenuTrigger],
  template: `
    @if (showOptions()) {
      <button
        app-button
        type="button"
        buttonType="ghost"
        buttonTheme="dark"
        buttonSize="sm"
        square
        aria-label="Transition options"
        i18n-aria-label
        [matMenuTriggerFor]="menu"
      >
        <app-icon icon="ellipsis" />
      </button>
    }
    <mat-menu #menu="matMenu">
      <button mat-menu-item (click)="resetTransitions()" i18n>Reset Transitions</button>
      <button mat-menu-item (click)="resetPreTransition()" i18n>Reset Pre-Chapter Transition</button>
      <button mat-menu-item (click)="resetPostTransition()" i18n>Reset Post-Chapter Transition</button>
    </mat-menu>
  `,
})
export class TransitionsGlobalActionsComponent {
  private readonly store = inject(Store);

  /**
   * Off by default, so the host has to ask for the button. Only the trigger depends on it; the
   * menu itself is always declared.
   */
  readonly showOptions = input(false);

  protected resetTransitions(): void {
    // Clearing both sides takes two actions, one after the other, since each names a single side.
    this.resetPreTransition();
    this.resetPostTransition();
  }

  protected resetPreTransition(): void {
    this.reset("pre");
  }

  protected resetPostTransition(): void {
    this.reset("post");
  }

  private reset(key: "pre" | "post"): void {
    const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    // The undefined value is what clears the transition, and the key tells which side. Without a
    // selected chapter nothing is dispatched.
    if (chapterId) this.store.dispatch(new SetChapterTransitions(chapterId, undefined, key));
  }
}
