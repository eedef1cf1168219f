/*
 * Offers commands for one row of an entry list: duplicate, copy, paste, delete and those that the
 * parent adds. One menu serves all rows, so the parent has to set index to the right row before it
 * opens.
 */
import { Component, input, signal, viewChild } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenu, MatMenuItem } from "@angular/material/menu";
import type { EntryList } from "../record-forms";

/** The menu of a list editor's rows, with a clipboard that lives as long as the editor. */
@Component({
  selector: "app-entry-menu",
  imports: [MatDivider, MatMenu, MatMenuItem],
  template: `
    <mat-menu>
      @for (command of commands(); track command.label) {
        <button mat-menu-item (click)="command.run(index())">{{ command.label }}</button>
      }
      @if (commands().length) {
        <mat-divider />
      }
      <button mat-menu-item (click)="paste(entries().entryAt(index()))" i18n>Duplicate</button>
      <button mat-menu-item (click)="copied.set(entries().entryAt(index()))" i18n>Copy</button>
      <button mat-menu-item [disabled]="!copied()" (click)="paste(copied()!)" i18n>Paste</button>
      <mat-divider />
      <button mat-menu-item (click)="entries().removeAt(index())">
        <span class="text-red-700 dark:text-red-300" i18n>Delete</span>
      </button>
    </mat-menu>
  `,
  host: { class: "hidden" },
})
export class EntryMenuComponent<T extends object> {
  readonly entries = input.required<EntryList<T>>();
  /** Additional commands, shown before the common ones. */
  readonly commands = input<readonly { label: string; run(index: number): void }[]>([]);
  /** The row whose handle opened the menu. */
  readonly index = signal(0);
  readonly menu = viewChild.required(MatMenu);

  /**
   * Undefined until the first copy; Paste is disabled until then, so the template can assert that
   * a value is there.
   */
  protected readonly copied = signal<T | undefined>(undefined);

  protected paste(entry: T): void {
    // Inserts below the current row, so from row 2 the entry lands at index 3. Duplicate uses this
    // too and leaves the clipboard as it was.
    this.entries().add(entry, this.index() + 1);
  }
}
