/*
 * Edits a list of saved camera positions, each with a title and a thumbnail. The camera is read at
 * once, whereas the thumbnail arrives after an asynchronous capture and upload, during which rows
 * may move, the chapter may change or the editor may close. `capture` therefore fixes its row and
 * chapter before waiting and decides afterwards where the result goes. Failures end in a message
 * and leave the affected value as it was.
 */
import { Component, DestroyRef, inject, signal } from "@angular/core";
import { FormGroup, ReactiveFormsModule } from "@angular/forms";
import { Store } from "@ngxs/store";
import { CameraAction } from "@app/engine/camera/camera.records";
import { PositionsService } from "@app/stage/positions.service";
import { toMediaAddress } from "@app/media/media-address";
import type { PositionItem, PositionsBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { watchOpening } from "@app/story/open/opening";
import { MessageService } from "@app/core/events/message.service";
import { ThumbnailViewComponent } from "@app/ui/images/thumbnail-view.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { DragListImports } from "../../dragging/drag-list-imports";
import { ContentBlockEditBaseComponent, createBlockControls } from "../content-block-edit-base.component";
import { provideValueAccessor } from "../record-control";
import { EntryList } from "../record-forms";
import { EntryMenuComponent } from "./entry-menu.component";

type Thumbnail = PositionItem["thumbnail"];

/**
 * Gives a row a camera control even if its record has no camera. Rows may share this object, so a
 * camera must be replaced with `setValue`, never changed in place.
 */
const placeholderCamera = { location: { eye: {}, look: {}, up: {} }, action: CameraAction.FlyTo };

const createPositionsForm = () =>
  new FormGroup({
    ...createBlockControls(ContentBlockType.Positions),
    positions: new EntryList<PositionItem>({
      title: "",
      thumbnail: {},
      camera: placeholderCamera as PositionItem["camera"],
    }),
  });

@Component({
  selector: "app-position-block-edit",
  imports: [
    AlertComponent,
    ButtonComponent,
    DragListImports,
    EntryMenuComponent,
    IconComponent,
    InputDirective,
    ReactiveFormsModule,
    SpinnerComponent,
    ThumbnailViewComponent,
  ],
  templateUrl: "./position-block-edit.component.html",
  styleUrl: "../../dragging/drag-list.css",
  host: { class: "flex flex-col gap-2" },
  providers: [provideValueAccessor(() => PositionBlockEditComponent)],
})
export class PositionBlockEditComponent extends ContentBlockEditBaseComponent<
  PositionsBlock,
  ReturnType<typeof createPositionsForm>
> {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly positionsService = inject(PositionsService);
  private readonly messages = inject(MessageService);

  protected readonly positions = this.form.controls.positions;
  /** Number of new positions whose thumbnail is still being uploaded. */
  protected readonly adding = signal(0);
  /**
   * The promises can be dropped because `captureCamera` and `captureThumbnail` report their own
   * failures.
   */
  protected readonly captureCommands = [
    { label: $localize`Capture Position and Thumbnail`, run: (index: number) => void this.capture(true, true, index) },
    { label: $localize`Capture Position Only`, run: (index: number) => void this.capture(true, false, index) },
    { label: $localize`Capture Thumbnail Only`, run: (index: number) => void this.capture(false, true, index) },
  ];

  protected createForm() {
    return createPositionsForm();
  }

  /** Adds the position before its thumbnail is uploaded, since the author may move the camera or change the chapter. */
  protected async addPosition(): Promise<void> {
    // Comes first, so that a failed capture adds no row.
    const camera = this.captureCamera();
    if (!camera) return;
    // Taken before the row is added, so it is the new row's index: with two rows it is 2, and the
    // title says 3. It can't go stale, since `capture` looks up the row before its first wait.
    const index = this.positions.length;
    this.positions.add({ title: $localize`Position ${index + 1}:number:`, camera });
    // A count rather than a flag, because several additions may overlap. A failed upload still
    // reaches the decrement, as `captureThumbnail` returns undefined instead of throwing.
    this.adding.update((count) => count + 1);
    await this.capture(false, true, index);
    this.adding.update((count) => count - 1);
  }

  protected async capture(withCamera: boolean, withThumbnail: boolean, index: number): Promise<void> {
    // Keeps the row, not its index, which may change during the upload.
    const row = this.positions.at(index);
    // The camera is stored before the upload starts and stays even if the thumbnail fails. If the
    // camera itself fails, the thumbnail is skipped too.
    if (withCamera) {
      const camera = this.captureCamera();
      if (!camera) return;
      row.controls.camera.setValue(camera);
    }
    if (!withThumbnail) return;
    // Read before the wait, since the author may select another chapter meanwhile.
    const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId) ?? "";
    const isOpen = watchOpening(this.store);
    const thumbnail = await this.captureThumbnail(chapterId);
    if (!thumbnail || !isOpen()) return;
    // Once the editor is destroyed, its form no longer passes edits on, so the service stores the
    // thumbnail with the row's last values.
    if (this.destroyRef.destroyed) {
      this.positionsService.replaceThumbnail(chapterId, row.getRawValue() as PositionItem, thumbnail);
    } else {
      row.controls.thumbnail.setValue(thumbnail);
    }
  }

  /**
   * Prefers a snapshot to the uploaded small image and accepts a missing thumbnail.
   */
  protected toSafeThumbnail(thumbnail: Thumbnail): Thumbnail {
    return { urls: { small: toMediaAddress(thumbnail?.snapshot || thumbnail?.urls?.small) } };
  }

  private captureCamera(): PositionItem["camera"] | undefined {
    try {
      // `action` comes after the spread so that it overrides one in the captured camera.
      return { ...this.positionsService.captureCamera(), action: CameraAction.FlyTo };
    } catch {
      this.reportFailure();
      return undefined;
    }
  }

  private async captureThumbnail(chapterId: string): Promise<Thumbnail> {
    try {
      // Without `await`, a rejection would bypass the catch. The result has no `snapshot`, which
      // would otherwise hide the new image in `toSafeThumbnail`.
      return { urls: await this.positionsService.captureAdditionalPositionThumbnail(chapterId) };
    } catch {
      this.reportFailure();
      return undefined;
    }
  }

  private reportFailure(): void {
    void this.messages.show($localize`Unable to capture the view. Please try again.`);
  }
}
