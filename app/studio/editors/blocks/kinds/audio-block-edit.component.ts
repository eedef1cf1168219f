/*
 * Edits an audio block as a list of entries, each with a file address, the name of the source
 * file, a caption and a language. Choosing a language or a file patches just that field of the
 * entry at the given index, so the others keep their values. New entries take the first language
 * that no entry has yet.
 */
import { Component } from "@angular/core";
import { FormGroup, ReactiveFormsModule } from "@angular/forms";
import { MatMenuModule } from "@angular/material/menu";
import { availableLocales, findLocaleByLang, localeFlagUrls } from "@app/core/text/locales";
import { AudioPlayerComponent } from "@app/media/audio-player.component";
import { toMediaAddress } from "@app/media/media-address";
import { UploadComponent } from "@app/media/upload/upload.component";
import type { AudioBlock, AudioItem } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { ContentBlockEditBaseComponent, createBlockControls } from "../content-block-edit-base.component";
import { provideValueAccessor } from "../record-control";
import { EntryList } from "../record-forms";

const createAudioForm = () =>
  new FormGroup({
    ...createBlockControls(ContentBlockType.Audio),
    audio: new EntryList<AudioItem>({ url: "", srcFilename: "", caption: "", lang: "en" }),
  });

/** One sound file for each language. */
@Component({
  selector: "app-audio-block-edit",
  imports: [
    AudioPlayerComponent,
    ButtonComponent,
    IconButtonComponent,
    IconComponent,
    MatMenuModule,
    MultipartMenuItemComponent,
    ReactiveFormsModule,
    UploadComponent,
  ],
  templateUrl: "./audio-block-edit.component.html",
  host: { class: "flex flex-col gap-2" },
  providers: [provideValueAccessor(() => AudioBlockEditComponent)],
})
export class AudioBlockEditComponent extends ContentBlockEditBaseComponent<
  AudioBlock,
  ReturnType<typeof createAudioForm>
> {
  /**
   * The form already exists when this first field is set, so createForm has run by then and must
   * not use any field of this class.
   */
  protected readonly audio = this.form.controls.audio;
  protected readonly locales = availableLocales;
  protected readonly flagUrls = localeFlagUrls;
  protected readonly toMediaAddress = toMediaAddress;

  protected createForm() {
    return createAudioForm();
  }

  protected isUsed(lang: string): boolean {
    return this.audio.controls.some(({ controls }) => controls.lang.value === lang);
  }

  protected getLanguageName(lang: string): string {
    // A language that is missing from the locales is shown by its code.
    return $localize`Language: ${findLocaleByLang(lang)?.title ?? lang}:language:`;
  }

  protected handleLocaleSelect(index: number, lang: string): void {
    this.audio.at(index).patchValue({ lang });
  }

  protected handleUploadInput(index: number, { name }: File): void {
    // Records only the file's name; the url is not touched here.
    this.audio.at(index).patchValue({ srcFilename: name });
  }

  protected addAudioClick(): void {
    // The order of availableLocales decides: if it lists en, de and fr, and the entries use en and
    // fr, the new one gets de. When every language is taken, nothing is added. Fields other than
    // lang come from the defaults given to the EntryList.
    const free = availableLocales.find(({ lang }) => !this.isUsed(lang));
    if (free) this.audio.add({ lang: free.lang });
  }
}
