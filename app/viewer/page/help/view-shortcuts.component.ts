/*
 * Renders shortcut groups as headed tables, one row for each action and one span for each
 * alternative key. The kbd pipe's result is bound as inner HTML, and such nodes don't get the
 * component's style scope, which is why the kbd rule needs ::ng-deep. A key with a pronunciation
 * is hidden from screen readers and followed by a visually hidden text that is read instead. That
 * extra span can stand between two keys, so the dividing line is drawn with the general sibling
 * selector "~"; "+" would miss those pairs.
 */
import { Component, input } from "@angular/core";
import { KbdPipe } from "@app/ui/kbd.pipe";
import { viewerShortcutGroups } from "./shortcut-groups";

/** Every key that does something in the viewer, or the given ones. */
@Component({
  selector: "app-view-shortcuts",
  imports: [KbdPipe],
  template: `
    @for (group of shortcutGroups(); track group.label) {
      <section>
        <h2>{{ group.label }}</h2>
        <table>
          <tbody>
            @for (shortcut of group.shortcuts; track shortcut.label) {
              <tr>
                <th scope="row">{{ shortcut.label }}</th>
                <td>
                  @for (key of shortcut.keys; track key.shortcut) {
                    <span
                      class="keys"
                      [attr.aria-hidden]="key.pronunciation ? true : null"
                      [innerHTML]="key.shortcut | kbd"
                    ></span>
                    @if (key.pronunciation) {
                      <span class="cdk-visually-hidden">{{ key.pronunciation }}</span>
                    }
                  }
                </td>
              </tr>
            }
          </tbody>
        </table>
      </section>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-top: 32px;
      columns: 400px;
      column-gap: 48px;
    }

    section {
      margin-bottom: 28px;
      break-inside: avoid;
    }

    h2 {
      margin-bottom: 6px;
      font-weight: 700;
    }

    table {
      width: 100%;
    }

    tr {
      border-bottom: 1px solid var(--line);
    }

    th {
      padding-block: 7px;
      padding-inline-end: 12px;
      font-weight: 400;
      text-align: start;
    }

    td {
      text-align: end;
    }

    /* The keys get the width of the longest combination, and the labels the rest. */
    @media (width < 600px) {
      table {
        table-layout: fixed;
      }

      td {
        width: 200px;
      }
    }

    .keys {
      display: inline-flex;
      margin: 3px 0;
      white-space: nowrap;
    }

    /* Key combinations read from left to right in every language. */
    .keys:dir(rtl) {
      flex-direction: row-reverse;
    }

    .keys ~ .keys {
      margin-inline-start: 10px;
      padding-inline-start: 10px;
      border-inline-start: 1px solid var(--ink-muted);
    }

    /* A comma must be told from a period at the back of a classroom. */
    .keys ::ng-deep kbd {
      min-width: 1.5rem;
      height: 1.5rem;
      color: var(--ink);
      font-size: 0.8125rem;
    }
  `,
})
export class ViewShortcutsComponent {
  /**
   * A parent that binds nothing gets the viewer's list; the studio's list has the same shape and
   * can be passed instead. Key texts must differ within one shortcut, because the spans are
   * tracked by them.
   */
  readonly shortcutGroups = input(viewerShortcutGroups);
}
