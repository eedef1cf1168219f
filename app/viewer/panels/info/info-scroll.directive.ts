/*
 * Follows the quiz and chapter state of the store from init on and turns each value into a scroll
 * of the host element. All reactions pass through one gate that reads the input when a value
 * arrives, so scrolling can be switched off and on without subscribing again.
 */
import { Directive, ElementRef, type OnInit, booleanAttribute, inject, input } from "@angular/core";
import { injectFollow } from "@app/core/events/follow";
import { QuizLifecycle } from "@app/story/quiz/quiz-state.records";
import { QuizState } from "@app/story/quiz/quiz.state";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { Store } from "@ngxs/store";
import type { Observable } from "rxjs";

/** Brings its element back to the top for each new chapter and question, and to the end for an explanation. */
@Directive({ selector: "[appInfoScroll]" })
export class InfoScrollDirective implements OnInit {
  readonly appInfoScroll = input(true, { transform: booleanAttribute });

  private readonly store = inject(Store);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly follow = injectFollow();

  ngOnInit(): void {
    // Checked only at init: an element created while the story has no questions follows the
    // chapter alone.
    if (this.store.selectSnapshot(QuizState.getQuestionTotal) > 0) {
      this.onEach(this.store.select(QuizState.getQuizModeActive), () => this.scrollToTop());
      this.onEach(this.store.select(QuizState.getLifecycle), (lifecycle) =>
        lifecycle === QuizLifecycle.Explanation ? this.scrollToEnd() : this.scrollToTop(),
      );
    }
    this.onEach(this.store.select(StoryChaptersState.getSelectedChapterId), () => this.scrollToTop());
  }

  private onEach<T>(values: Observable<T>, react: (value: T) => void): void {
    this.follow(values, (value) => {
      // A value that comes while the input is false is dropped, not made up for later.
      if (this.appInfoScroll()) react(value);
    });
  }

  private scrollToTop(): void {
    this.element.scrollTo({ top: 0, behavior: "instant" });
  }

  /** Deferred until the explanation is rendered. */
  private scrollToEnd(): void {
    // The height is read inside the callback, so it includes the explanation.
    setTimeout(() => this.element.scrollTo({ top: this.element.scrollHeight, behavior: "smooth" }));
  }
}
