/** The studio's entry point to the timeline editor's settings. */
@Injectable({ providedIn: "root" })
export class StudioTimelineService {
  private readonly store = inject(Store);
  private readonly allModelsReady = select(StoryChaptersSelectors.getAllChaptersModelsReady);
  private readonly manifests = select(StoryState.getAnimationManifests);

  readonly showEditor = select(EditState.getShowTimelineEditor);
  readonly editorReady = computed(() => this.allModelsReady() || !!this.manifests());

  toggleEditor(): void {
    this.store.dispatch(new ShowTimelineEditor(!this.showEditor()));
  }

  setScale(scale: number): void {
    this.store.dispatch(new SetScale(scale));
  }

  setFormat(format: TimelineFormat): void {
    this.store.dispatch(new SetFormat(format));
  }
}
