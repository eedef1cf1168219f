/*
 * Lets a page enter, leave, configure and step through the story's quiz. Commands that act on a
 * running quiz pass through guard, which answers with an error object when quiz mode is off, while
 * entering, leaving, resetting, configuring and asking for information work without it. Most
 * commands wait for a shown chapter first. Changes go through the quiz service or store actions,
 * and the answer is read from the store afterwards, so it reflects the change.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { isRecord } from "@app/core/util/records";
import { QuizService } from "@app/quiz/quiz.service";
import type { QuizSettings } from "@app/story/quiz/quiz-question";
import { QuizLifecycle } from "@app/story/quiz/quiz-state.records";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { type Fields, readFlag, readNumber, readSettings, readText, readTexts } from "../params";
import { type ProcedureDefinition, procedure, recordProcedure } from "../procedure";
import { findQuestion, getCurrentQuestion, getQuizInfo } from "../quiz-forms";
import { setUpQuiz } from "../viewer-settings";

/** Leads through the story's quiz. */
@Injectable({ providedIn: "root" })
export class QuizProcedures extends ProcedureFamily {
  private readonly quizService = inject(QuizService);

  getProcedures(): ProcedureDefinition[] {
    const { store, quizService } = this;
    return [
      procedure(Command.QuizInfo, () =>
        this.afterChapters(() => (this.read(QuizState.hasQuiz) ? getQuizInfo(store) : null)),
      ),
      recordProcedure(Command.QuizSubmit, (fields) => this.afterChapters(() => this.guard(() => this.submit(fields)))),
      procedure(Command.QuizQuestion, () => this.guard(() => this.afterChapters(() => getCurrentQuestion(store)))),
      procedure(Command.QuizEnter, () =>
        this.afterChapters(() => {
          // A story without a quiz gets an error here, whereas QuizInfo answers the same case with
          // null.
          if (!this.read(QuizState.hasQuiz)) return { error: "quiz not found" };
          quizService.startQuiz();
          return true;
        }),
      ),
      procedure(Command.QuizExit, () =>
        this.afterChapters(() => {
          quizService.exitQuiz();
          return true;
        }),
      ),
      procedure(Command.QuizSelectQuestion, (questionId) =>
        this.guard(() => {
          // An unknown question leaves the active one as it is, and the page still receives the
          // quiz's present state.
          const question = findQuestion(store, questionId);
          if (question) store.dispatch(new QuizActions.SetActiveQuestion(question.id));
          return getQuizInfo(store);
        }),
      ),
      procedure(Command.QuizNextQuestion, () => this.step(() => quizService.nextQuestion())),
      procedure(Command.QuizPreviousQuestion, () =>
        this.step(() =>
          this.act(new QuizActions.SetQuizLifecycle(QuizLifecycle.Question), new QuizActions.PreviousQuestion()),
        ),
      ),
      procedure(Command.QuizReset, () =>
        this.afterChapters(() => {
          // Resetting means leaving the quiz; it isn't started again. Unlike QuizExit, the answer
          // is the quiz's information.
          quizService.exitQuiz();
          return getQuizInfo(store);
        }),
      ),
      recordProcedure(Command.QuizSet, (fields) => this.afterChapters(() => this.set(fields))),
    ];
  }

  private guard(work: () => unknown): unknown {
    // The mode is read when guard runs. Inside afterChapters that is after the wait; around it, as
    // for QuizQuestion, the call is refused at once if the quiz isn't active yet.
    return this.read(QuizState.getQuizModeActive) ? work() : { error: "quiz mode is not active" };
  }

  private step(move: () => unknown): unknown {
    return this.afterChapters(() =>
      this.guard(() => {
        // The move comes before the read, so the answer describes the question arrived at and not
        // the one left.
        move();
        return getCurrentQuestion(this.store);
      }),
    );
  }

  private submit({ questionId, answerIds }: Fields): unknown {
    // An array is read as a list of answers and anything else as a single text: ["a", "b"] stays a
    // list, "a" stays a string.
    const answer = Array.isArray(answerIds) ? readTexts(answerIds) : readText(answerIds);
    this.quizService.submitQuestion(readText(questionId) ?? "", answer);
    return getQuizInfo(this.store);
  }

  private set({ settings, startNumber, endNumber, locked }: Fields): unknown {
    // Values that are missing or unreadable are passed as undefined, leaving their treatment to
    // setUpQuiz. There is no guard, so a page can configure the quiz before entering it.
    setUpQuiz(this.store, {
      settings: isRecord(settings) ? readSettings<QuizSettings>(settings) : undefined,
      startNumber: readNumber(startNumber),
      endNumber: readNumber(endNumber),
      locked: readFlag(locked),
    });
    return getQuizInfo(this.store);
  }
}
