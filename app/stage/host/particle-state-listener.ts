/*
 * Hands the selected chapter's visible particle systems to the service whenever the store's
 * definitions or visibility change. It starts listening in the constructor and goes on until the
 * owner calls `destroy`.
 */
import type { Store } from "@ngxs/store";
import { combineLatest, type Subscription } from "rxjs";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { EngineParticlesState } from "@app/engine/particles/engine-particles.state";
import type { ParticleSystemsService } from "@app/engine/particles/particle-systems.service";

/** Keeps the engine's particle systems in step with the store. */
export class ParticleStateListener {
  private readonly subscription: Subscription;

  constructor(store: Store, particleSystemsService: ParticleSystemsService) {
    const systems = store.select(EngineParticlesState.getParticleSystems);
    const visible = store.select(EngineParticlesState.getVisisbleParticleSystems);
    // Visibility only triggers the update: its value is dropped, and the ids are read for the
    // selected chapter below.
    this.subscription = combineLatest([systems, visible]).subscribe(([definitions]) => {
      const chapterId = store.selectSnapshot(StoryChaptersState.getSelectedChapterId);
      // Without a selected chapter the service keeps what it was given last.
      if (!chapterId) return;
      const ids = store.selectSnapshot(EngineParticlesState.getVisibleParticleSystemsForChapter(chapterId));
      particleSystemsService.setEngineParticles(definitions, chapterId, ids);
    });
  }

  destroy(): void {
    this.subscription.unsubscribe();
  }
}
