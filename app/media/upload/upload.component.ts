/*
 * Takes a file by click or drop, checks it against the limits of its kind, sends it and publishes
 * the stored URL as model, form value and output. Images and audio go straight to a fixed address,
 * while a video first asks the media service for two URLs, one to send to and one to keep. The
 * status moves from "ready" through "uploading" and "uploaded" to "done", and a failure returns it
 * to "ready". An effect on the value also sets the status, so a value written by a form shows as
 * done.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  InjectionToken,
  type WritableSignal,
  computed,
  effect,
  forwardRef,
  inject,
  input,
  model,
  output,
  signal,
  untracked,
} from "@angular/core";
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from "@angular/forms";
import { MatTooltip } from "@angular/material/tooltip";
import { type Observable, type Subscription, map, of, switchMap, tap } from "rxjs";
import { getErrorMessageForId } from "@app/core/http/server-errors";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import type { ThumbnailUrls } from "@app/core/records/chapter-thumbnail";
import {
  MediaUploadType,
  formatBytes,
  getUploadExtensions,
  getUploadExtensionsText,
  getUploadLimitText,
  getUploadOptions,
  mediaUploadUrls,
} from "../media-upload";
import { MediaService } from "../media.service";
import { MessageService } from "@app/core/events/message.service";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { type UploadFileCommand, type UploadProgress, uploadFile } from "./file-upload";
import { type UploadType, getUploadKind } from "./upload-kinds";

/**
 * With "uploaded" the file has been sent but the answer is still awaited; "done" means that there
 * is a value.
 */
export type UploadStatus = "ready" | "uploading" | "uploaded" | "done";
/**
 * "size" and "type" refuse a file before it is sent. "custom" shows the text in `customError`,
 * "other" a general one.
 */
type UploadError = "none" | "size" | "type" | "custom" | "other";

/** The URLs of a stored image, or the URL of an audio or video file. */
export type UploadValue = ThumbnailUrls | string;

/** How many uploads run in the editor that provides it, which lives until they have ended. */
export const EDITOR_UPLOADS = new InjectionToken<WritableSignal<number>>("uploads of an editor");

/**
 * Cast from JSON without a check, so every field is optional. A storage that answers with nothing
 * yields an empty object.
 */
interface UploadAnswer {
  uris?: ThumbnailUrls;
  uri?: string;
  error_id?: string;
  message?: string;
  limit?: number;
}

/** Uploads one media file, chosen by click or drop. Its form value is the stored URL. */
@Component({
  selector: "app-upload",
  imports: [IconComponent, MatTooltip, SpinnerComponent],
  templateUrl: "./upload.component.html",
  host: { class: "block" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => UploadComponent), multi: true }],
})
export class UploadComponent implements ControlValueAccessor {
  readonly type = input.required<UploadType>();
  readonly theme = input<Theme>("light");
  readonly value = model<UploadValue | null>();
  readonly status = model<UploadStatus>("ready");

  readonly uploadSuccess = output<UploadValue>();
  /** The name of the file that failed; empty when a file was refused before it was sent. */
  readonly uploadError = output<string>();
  readonly uploadInput = output<UploadFileCommand>();

  private readonly mediaService = inject(MediaService);
  private readonly messages = inject(MessageService);
  private readonly pendingEdits = inject(PendingEditsService);
  /**
   * Null outside an editor that provides the token.
   */
  private readonly editorUploads = inject(EDITOR_UPLOADS, { optional: true });
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly videoHelpUrl = outsideAddresses.videoHelp;

  protected readonly kind = computed(() => getUploadKind(this.type()));
  private readonly options = computed(() => getUploadOptions(this.kind().media));
  protected readonly isVideo = computed(() => this.kind().media === MediaUploadType.Video);
  protected readonly accept = computed(() => getUploadExtensions(this.kind().media).join(","));
  protected readonly extensions = computed(() => getUploadExtensionsText(this.kind().media));
  protected readonly limit = computed(() => getUploadLimitText(this.kind().media));
  protected readonly maxSize = computed(() => formatBytes(this.options().maxFileSize));

  protected readonly error = signal<UploadError>("none");
  protected readonly customError = signal("");
  protected readonly fileName = signal("");
  protected readonly progress = signal(0);
  protected readonly isDisabled = signal(false);
  protected readonly isDraggedOver = signal(false);

  private upload?: Subscription;
  /**
   * Keeps file and value together, so that `getBlob` can tell whether the file still belongs to
   * the current value.
   */
  private uploaded?: { file: File; value: UploadValue };
  /**
   * Does nothing until a form registers, so the component also works without one.
   */
  private reportChange: (value: UploadValue | null) => void = () => undefined;

  constructor() {
    // Runs at the start and after each change of the value, whoever made it. Only the value is a
    // dependency: a failure that changes status and error doesn't run it again, and its message
    // stays.
    effect(() => {
      const value = this.value();
      untracked(() => {
        this.status.set(value ? "done" : "ready");
        this.error.set("none");
      });
    });
    inject(DestroyRef).onDestroy(() => {
      this.cancel();
      const value = this.value();
      // A string is the URL of an audio or video file; the URLs of an image are a record and have
      // no audio player.
      if (typeof value === "string") {
        void this.mediaService.removeAudioPlayer(value);
      }
    });
  }

  /** The file behind the value, when the user picked it here. */
  getBlob(): Blob | undefined {
    // Strings compare by content, image records by identity. Once a form or parent sets another
    // value, the old file is no longer returned.
    return this.uploaded && this.uploaded.value === this.value() ? this.uploaded.file : undefined;
  }

  writeValue(value: UploadValue | null): void {
    // The form isn't told, since the value comes from it.
    this.value.set(value);
  }

  registerOnChange(callback: (value: UploadValue | null) => void): void {
    this.reportChange = callback;
  }

  registerOnTouched(): void {
    // An upload never counts as touched.
  }

  setDisabledState(isDisabled: boolean): void {
    this.isDisabled.set(isDisabled);
  }

  protected choose(event: Event, chooser: HTMLInputElement): void {
    event.preventDefault();
    event.stopPropagation();
    chooser.click();
  }

  protected takeChosen(chooser: HTMLInputElement): void {
    // The files are copied into an array and handled before the chooser is cleared, which empties
    // its list.
    this.take([...(chooser.files ?? [])]);
    // Choosing the same file again must count as a change.
    chooser.value = "";
  }

  protected handleDrag(event: DragEvent, isOver: boolean): void {
    // Otherwise the browser would open the file instead of the page.
    event.preventDefault();
    event.stopPropagation();
    // Highlights only where `drop` would take the file, under the same conditions.
    this.isDraggedOver.set(isOver && this.status() === "ready" && !this.isDisabled());
  }

  protected drop(event: DragEvent): void {
    // Runs even if the drop is then ignored, to clear the highlight and keep the browser from
    // opening the file.
    this.handleDrag(event, false);
    if (this.status() === "ready" && !this.isDisabled()) {
      this.take([...(event.dataTransfer?.files ?? [])]);
    }
  }

  private cancel(): void {
    // Unsubscribing aborts a running request. The lines after it count and report only an upload
    // that hadn't ended.
    this.upload?.unsubscribe();
    if (this.status() !== "uploading" && this.status() !== "uploaded") return;
    this.pendingEdits.failedUploads++;
    void this.messages.show($localize`The upload of "${this.fileName()}:name:" was canceled.`);
  }

  /** Rejects files that the kind doesn't allow, and uploads the last valid one. */
  private take(files: File[]): void {
    // Each refused file sets the error, but `send` clears it, so one valid file among several
    // leaves no error on display.
    const accepted = files.filter((file) => this.accepts(file));
    const file = accepted.at(-1);
    if (file) {
      // Windows also gives JPEG images the extension ".jfif", which services don't know.
      const name = file.name.replace(/[^\w.]+/g, "_").replace(/\.jfif$/i, ".jpg");
      // The name of a `File` is read-only, hence the new one. "my photo (1).JFIF" arrives as
      // "my_photo_1_.jpg".
      this.send(new File([file], name, { type: file.type }));
    }
  }

  private accepts(file: File): boolean {
    const { allowedContentTypes, maxFileSize } = this.options();
    const isTooLarge = file.size > maxFileSize;
    if (!isTooLarge && allowedContentTypes.includes(file.type)) {
      return true;
    }
    // A file of exactly the greatest size passes. One that is both too large and of a wrong type
    // reports its size.
    this.error.set(isTooLarge ? "size" : "type");
    this.uploadError.emit("");
    return false;
  }

  private send(file: File): void {
    // Filled by the callback before a video is sent and read when an event arrives; it stays empty
    // for other kinds.
    let downloadUrl = "";
    this.upload?.unsubscribe();
    this.error.set("none");
    this.fileName.set(file.name);
    this.progress.set(0);
    // Set before subscribing, because the command for an image is emitted at once, inside
    // `subscribe`.
    this.status.set("uploading");
    this.upload = this.createCommand(file, (url) => (downloadUrl = url))
      .pipe(
        tap((command) => this.uploadInput.emit(command)),
        switchMap(uploadFile),
        this.pendingEdits.trackUpload(this.editorUploads),
      )
      .subscribe({
        next: (event) => this.handleProgress(event, file, downloadUrl),
        // Also reached when the request for a video's URLs fails, before anything is sent.
        error: () => this.fail(file, "other"),
      });
  }

  private createCommand(file: File, keepDownloadUrl: (url: string) => void): Observable<UploadFileCommand> {
    if (!this.isVideo()) {
      const url = mediaUploadUrls[this.kind().media];
      return of({ type: "uploadFile", url, method: "POST", file, includeWebKitFormBoundary: true });
    }
    // The answer to the later PUT carries no URL to keep, so the download URL is set aside here.
    return this.mediaService.getVideoUrls(file.name).pipe(
      tap(({ urls }) => keepDownloadUrl(urls.download_url)),
      map(({ urls }) => ({
        type: "uploadFile",
        url: urls.upload_url,
        method: "PUT",
        file,
        includeWebKitFormBoundary: false,
      })),
    );
  }

  private handleProgress(event: UploadProgress, file: File, downloadUrl: string): void {
    if (event.type === "uploading") {
      this.progress.set(event.percent);
      // The percentage is rounded: 996 of 1000 bytes already give 100 and thus "uploaded".
      this.status.set(event.percent === 100 ? "uploaded" : "uploading");
      return;
    }
    const answer = event.response as UploadAnswer;
    const value = this.isVideo() ? downloadUrl : (answer.uris ?? answer.uri);
    if (event.status === 200 && value) {
      // Stored before the value is set, so listeners to the value already get the matching file
      // from `getBlob`.
      this.uploaded = { file, value };
      this.status.set("done");
      this.value.set(value);
      this.reportChange(value);
      this.uploadSuccess.emit(value);
    } else if (answer.error_id) {
      // The whole answer goes along because a text may need its fields, such as a limit of 60
      // seconds. Without a known text the service's message is used, and without that the general
      // one.
      this.customError.set(getErrorMessageForId(answer.error_id, answer) || (answer.message ?? ""));
      this.fail(file, this.customError() ? "custom" : "other");
    } else {
      this.fail(file, "other");
    }
  }

  private fail(file: File, error: UploadError): void {
    this.pendingEdits.failedUploads++;
    this.status.set("ready");
    this.error.set(error);
    this.uploadError.emit(file.name);
    // A visible component shows the error itself; a hidden one needs the message.
    if (this.element.checkVisibility()) return;
    const reason = error === "custom" ? this.customError() : $localize`Failed to upload. Please try again.`;
    void this.messages.show(`${file.name}: ${reason}`);
  }
}
