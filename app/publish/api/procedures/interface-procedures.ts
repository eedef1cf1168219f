/*
 * Turns a page's interface commands into store actions, plus two reads of the view's state. Page
 * input arrives untyped, so handlers narrow it first: an unknown enum member falls back to a
 * default, and a display parameter of the wrong kind is dropped. Reading the display waits until
 * chapters are shown, while the other commands answer at once. The quiz lock also answers at once,
 * but does its work later, on the next XanduReadySDK action.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { ViewUIActions } from "@app/core/view/view-ui.actions";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewActions } from "@app/core/view/view.actions";
import { InteractType, ScrollCaptureMode, ViewWindow } from "@app/core/view/view.records";
import { WidgetActions } from "@app/core/view/widget.actions";
import { SetZoomViaScrollAllowed } from "@app/engine/engine.actions";
import { QuizService } from "@app/quiz/quiz.service";
import { XanduReadySDK } from "@app/story/open/story.actions";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { displayParamsToUIConfig, uiToDisplayParams } from "@app/viewer/page/state/view-ui-config";
import { ViewService } from "@app/viewer/page/state/view.service";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Actions, ofActionDispatched } from "@ngxs/store";
import { take } from "rxjs";
import { toWindowName } from "../api-forms";
import { readFields, readMember } from "../params";
import { type ProcedureDefinition, procedure, recordProcedure } from "../procedure";
import { setLoadingExperience, setTutorial } from "../viewer-settings";

/** The display parameters whose values are names; all others are flags. */
const NAMED_PARAMETERS = ["loader", "xrLoader", "media", "visibilityLayersMode", "layout", "startingColumn"];

function readDisplayParams(params: unknown): Record<string, unknown> {
  // Flags pass under any name, strings only under the listed names, and numbers, null and nested
  // values never. So { layout: "row", other: "row", third: true } keeps layout and third.
  const fits = ([name, value]: [string, unknown]) =>
    typeof value === "boolean" || (typeof value === "string" && NAMED_PARAMETERS.includes(name));
  return Object.fromEntries(Object.entries(readFields(params)).filter(fits));
}

/** Chooses the viewer's windows and controls, and whether it takes input. */
@Injectable({ providedIn: "root" })
export class InterfaceProcedures extends ProcedureFamily {
  private readonly actions = inject(Actions);
  private readonly quizService = inject(QuizService);
  private readonly viewService = inject(ViewService);

  getProcedures(): ProcedureDefinition[] {
    return [
      procedure(Command.InputEnable, () => this.act(new WidgetActions.SetInputEnabled(true))),
      procedure(Command.InputDisable, () => this.act(new WidgetActions.SetInputEnabled(false))),
      recordProcedure(Command.UISetOndemand, ({ enabled }) => {
        // A widget that waits for a click must not be left without both the cover and the model.
        if (!enabled) this.store.dispatch(new ViewActions.SetOnDemand(false));
        // By now on-demand mode is already off if the window is being closed. A missing enabled
        // counts as false and closes it.
        return this.act(new ViewActions.ToggleWindow(ViewWindow.OnDemand, !!enabled));
      }),
      procedure(Command.UISetLoadingExperience, (type) => {
        setLoadingExperience(this.store, readMember(InteractType, type) ?? InteractType.None);
        return true;
      }),
      procedure(Command.UISetScrollCaptureMode, (mode) =>
        this.act(new SetZoomViaScrollAllowed(readMember(ScrollCaptureMode, mode) ?? ScrollCaptureMode.Capture)),
      ),
      recordProcedure(Command.UISetTutorial, ({ enabled }) => {
        setTutorial(this.store, !!enabled);
        return true;
      }),
      procedure(Command.UIGetWindow, () => toWindowName(this.read(ViewState.getOpenWindow))),
      procedure(Command.UIGetDisplay, () => this.afterChapters(() => uiToDisplayParams(this.read(ViewUIState.getUI)))),
      procedure(Command.UISetDisplay, (params) => {
        // The dispatched configuration holds the accepted entries only, but the answer repeats
        // params as the page sent them, dropped entries included.
        this.store.dispatch(new WidgetActions.SetAPIConfig(displayParamsToUIConfig(readDisplayParams(params))));
        return params;
      }),
      procedure(Command.UIResetDisplay, () => this.resetDisplay()),
      procedure(Command.UISetQuizLock, (locked) => this.lockNextQuiz(locked === true)),
    ];
  }

  /** The initial entries are all hidden: the chapter's settings and starting statuses are laid over them again. */
  private resetDisplay(): void {
    // act dispatches in argument order and resetUI comes last, since SetUI would otherwise
    // overwrite what resetUI lays down.
    this.act(new ViewUIActions.SetUI(this.read(ViewUIState.getInitialUI)), new WidgetActions.SetAPIConfig(null));
    this.viewService.resetUI();
  }

  /**
   * The caller turns anything but a literal true into false, so "true" or 1 unlocks.
   */
  private lockNextQuiz(locked: boolean): true {
    // Only a dispatch after this call counts, and take(1) ends the subscription with it. Calls
    // made while waiting are not merged: each has its own subscription, and they run in the order
    // they were made.
    this.actions.pipe(ofActionDispatched(XanduReadySDK), take(1)).subscribe(() => {
      // A locked quiz without questions would leave the reader nothing to do.
      if (locked && !this.read(QuizState.hasQuiz)) return;
      // One value drives both settings, so locking also allows retakes and unlocking withdraws
      // them. Both are in place before the quiz starts.
      this.act(new QuizActions.SetQuizLocked(locked), new QuizActions.SetEnableQuizRetake(locked));
      if (locked) this.quizService.startQuiz();
    });
    return true;
  }
}
