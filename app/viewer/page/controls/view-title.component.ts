/*
 * Brings three sources of headings into one shape of main, meta and sub text, which the template
 * draws around a focusable h1. The dynamicTitle input picks the source: the given texts, the
 * selected chapter or the quiz. Everything is computed from inputs and store signals, so the
 * heading changes with the chapter or the question. The texts pass through the markdown directive.
 */
import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { QuizLifecycle } from "@app/story/quiz/quiz-state.records";
import { QuizState } from "@app/story/quiz/quiz.state";
import { environment } from "@app/core/environment/environment";
import { TextUtils } from "@app/core/util/text-utils";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryState } from "@app/story/open/story.state";
import { Application } from "@app/core/environment/application";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import { Store } from "@ngxs/store";

/**
 * Meta stands above the main line and sub below it. An empty string leaves out the h2 concerned,
 * while the h1 is drawn in any case.
 */
interface Titles {
  main: string;
  meta: string;
  sub: string;
}

/** The heading of what the viewer shows: the chapter, the quiz's question, or the given texts. */
@Component({
  selector: "app-view-title",
  imports: [MarkdownDirective],
  template: `
    <div class="lines" [class.centered]="align() === 'center'" [class.cut]="useEllipsis()">
      @if (titles().meta && showMetaTitle()) {
        <h2 id="view-title-meta" class="small"><span [appMarkdown]="titles().meta"></span></h2>
      }
      <h1 id="view-title" class="main" tabindex="0" [class.large]="size() === 'lg'">
        <span [appMarkdown]="titles().main"></span>
      </h1>
      @if (titles().sub && showSubTitle()) {
        <h2 id="view-title-sub" class="small"><span [appMarkdown]="titles().sub"></span></h2>
      }
    </div>
  `,
  host: {
    class: "block",
    "[style]": "useEllipsis() ? 'overflow: hidden; display: flex; width: 100%;' : null",
  },
  styles: `
    .lines {
      min-width: 0;
      max-width: 100%;
      overflow-wrap: anywhere;
    }

    .centered {
      display: flex;
      flex-direction: column;
      justify-content: center;
      height: 100%;
    }

    .cut > :is(.main, #view-title-meta) {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }

    .main {
      border-radius: 2px;
      font-weight: 600;
      line-height: 1.3;
    }

    .main:focus-visible {
      outline: 2px solid var(--focus);
      outline-offset: 2px;
    }

    .large {
      font-size: 1.125rem;
      letter-spacing: -0.01em;
    }

    .small {
      color: var(--ink-muted);
      font-size: 0.6875rem;
      letter-spacing: 0.04em;
      text-transform: uppercase;
    }
  `,
})
export class ViewTitleComponent {
  private readonly store = inject(Store);

  /**
   * The three texts are used only while dynamicTitle is "none"; the chapter and the quiz ignore
   * them.
   */
  readonly mainTitle = input("");
  readonly metaTitle = input("");
  readonly subTitle = input("");
  readonly showMetaTitle = input(true, { transform: booleanAttribute });
  readonly showSubTitle = input(true, { transform: booleanAttribute });
  readonly useEllipsis = input(false, { transform: booleanAttribute });
  /**
   * Has an effect only for the chapter heading, where it puts the pagination's label into the sub
   * line.
   */
  readonly includePagination = input(false, { transform: booleanAttribute });
  /** Follows the open chapter or the quiz instead of the texts above. */
  readonly dynamicTitle = input<"none" | "chapter" | "quiz">("none");
  readonly size = input<"md" | "lg">("md");
  readonly align = input<"left" | "center">("left");

  private readonly story = this.store.selectSignal(StoryState.getStory);
  private readonly chapter = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapter);
  private readonly pagination = this.store.selectSignal(StoryChaptersSelectors.getChapterPagination);
  private readonly questionIndex = this.store.selectSignal(QuizState.getActiveQuestionIndex);
  private readonly questionTotal = this.store.selectSignal(QuizState.getQuestionTotal);
  private readonly quizSettings = this.store.selectSignal(QuizState.getQuizSettings);
  private readonly lifecycle = this.store.selectSignal(QuizState.getLifecycle);

  /**
   * Only the signals of the chosen branch are read, so a chapter heading isn't computed again when
   * the quiz moves on.
   */
  protected readonly titles = computed<Titles>(() => {
    switch (this.dynamicTitle()) {
      case "chapter":
        return this.getChapterTitles();
      case "quiz":
        return { main: this.getQuizTitle(), meta: "", sub: "" };
      default:
        return { main: this.mainTitle(), meta: this.metaTitle(), sub: this.subTitle() };
    }
  });

  private getChapterTitles(): Titles {
    const { index, label } = this.pagination();
    const storyName = TextUtils.normalize(this.story()?.displayName ?? "");
    // The fallback is tested after normalizing, so a name that normalizes to nothing also gets the
    // number: index 0 gives "Chapter 1".
    const main = TextUtils.normalize(this.chapter()?.displayName ?? "") || `${$localize`Chapter`} ${index + 1}`;
    // The story's name appears in the Studio application only, and not when it equals the main
    // line, which would show the same words twice. Both names are normalized before the
    // comparison, so differences that normalizing removes don't count.
    const hasMeta = environment.application === Application.Studio && storyName !== main;
    return { main, meta: hasMeta ? storyName : "", sub: this.includePagination() ? label : "" };
  }

  private getQuizTitle(): string {
    // Without progress display, or once the quiz is in review, there is no question number to
    // show.
    if (!this.quizSettings().showProgress || this.lifecycle() === QuizLifecycle.Review) return $localize`Quiz`;
    // The index counts from 0, so index 1 reads "Question 2". The :PH: names the placeholder for
    // translators and doesn't appear in the text.
    const question = $localize`Question ${this.questionIndex() + 1}:PH:`;
    // With a total of 5 this reads "Question 2 of 5". The space before "of" belongs to the
    // translated text, since nothing else separates the two parts. The span has to get through the
    // markdown directive as markup to give the total its lighter weight.
    return `${question}<span class="font-normal">${$localize` of ${this.questionTotal()}:PH:`}</span>`;
  }
}
