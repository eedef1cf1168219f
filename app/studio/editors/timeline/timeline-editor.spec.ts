/*
 * Mounts the timeline editor on a real store and checks that it is inert until the engine's
 * chapter matches the selected one.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { SetEngineChapter } from "@app/engine/engine.actions";
import { rootStates } from "@app/shell/start/root-states";
import type { Chapter } from "@app/story/chapters/chapter";
import { SelectChapter } from "@app/story/chapters/story-chapters.actions";
import { Store, provideStore } from "@ngxs/store";
import { expect, it } from "vitest";
import { StudioTimelineState } from "./studio-timeline.state";
import { TimelineEditorComponent } from "./timeline-editor.component";

it("takes no clip edits while the engine still plays the former chapter", async () => {
  TestBed.configureTestingModule({
    providers: [
      provideStore([...rootStates, StudioTimelineState], { developmentMode: false }),
      provideHttpClient(),
      provideHttpClientTesting(),
      provideRouter([]),
    ],
  });
  const store = TestBed.inject(Store);
  const http = TestBed.inject(HttpTestingController);
  // Answers the sign-in request, which is already pending once the store exists; expectOne fails
  // unless there is exactly one.
  http.expectOne((request) => request.url.endsWith("signed-in")).flush({ signed_in: false });
  store.dispatch(new SelectChapter({ id: "next" } as Chapter));
  // Store and engine now name different chapters, which is the state between selecting a chapter
  // and its activation.
  store.dispatch(new SetEngineChapter("former"));
  const fixture = TestBed.createComponent(TimelineEditorComponent);
  await fixture.whenStable();
  // Destructuring copies the boolean, so it keeps the earlier state while the element itself
  // changes with the next dispatch.
  const { inert } = fixture.nativeElement as HTMLElement;
  store.dispatch(new SetEngineChapter("next"));
  await fixture.whenStable();
  expect([inert, (fixture.nativeElement as HTMLElement).inert]).toEqual([true, false]);
});
