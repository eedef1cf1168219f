/*
 * Provides, under an injection token, a function that lists the actions to dispatch at sign-out;
 * nothing is dispatched here. Not every entry is a plain reset: the thumbnail URLs and the
 * particle state are overwritten with empty values instead.
 */
import type { Provider } from "@angular/core";
import { SIGN_OUT_RESETS } from "@app/auth/sign-out-resets.token";
import { BookmarksReset } from "@app/bookmarks/bookmarks.actions";
import { AppConfigReset } from "@app/core/environment/app-config.actions";
import { ResetEnginePosition } from "@app/engine/engine.actions";
import { EngineParticlesActions } from "@app/engine/particles/engine-particles.actions";
import { GalleryActions } from "@app/library/state/gallery.actions";
import { ResetPublishing } from "@app/publish/embed/publish.actions";
import { RegisterThumbnailURLsFromStory, StoryChapterReset } from "@app/story/chapters/story-chapters.actions";
import { StoryLabelsReset } from "@app/story/labels/labels.actions";
import { Clear as ClearStory } from "@app/story/open/story.actions";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { UndoActions } from "@app/core/undo/undo.actions";
import { EditReset } from "@app/studio/workspace/state/edit.actions";
import { OrganizationsReset } from "@app/teams/organizations.actions";
import { LayoutActions } from "@app/viewer/page/state/layout.actions";

/** One reset for every state that holds something of the signed-in user, in dispatch order. */
export const signOutResets: Provider = {
  provide: SIGN_OUT_RESETS,
  // A function rather than an array, so that each call builds new actions with new empty payloads,
  // and no two sign-outs put the same object into a state. Nothing here discovers states by
  // itself: one that begins to hold something of the user needs its own entry.
  useValue: () => [
    new BookmarksReset(),
    new EditReset(),
    new ResetEnginePosition(),
    new StoryLabelsReset(),
    new LayoutActions.ResetLayout(),
    new OrganizationsReset(),
    new ClearStory(),
    new StoryChapterReset(),
    new GalleryActions.Reset(),
    new AppConfigReset(),
    new RegisterThumbnailURLsFromStory({}),
    new EngineParticlesActions.SetParticleState([], {}, {}),
    new UndoActions.Reset(),
    new QuizActions.ResetQuizState(),
    new ResetPublishing(),
  ],
};
