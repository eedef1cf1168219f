import { ChangeDetectionStrategy, Component } from "@angular/core";

interface ShortcutGroup {
  label: string;
  shortcuts: { label: string; keys: string }[];
}

const groups: ShortcutGroup[] = [
  {
    label: $localize`Tools`,
    shortcuts: [
      { label: $localize`Undo`, keys: "Ctrl/Cmd + Z" },
      { label: $localize`Redo`, keys: "Ctrl/Cmd + Shift + Z" },
      { label: $localize`Reset chapter`, keys: "Shift + R" },
    ],
  },
];

/** The keys of the studio. */
@Component({
  selector: "app-studio-shortcuts",
  template: `
    @for (group of groups; track group.label) {
      <table class="w-full">
        <caption class="mb-2 text-start font-semibold">
          {{
            group.label
          }}
        </caption>
        @for (shortcut of group.shortcuts; track shortcut.label) {
          <tr>
            <th class="py-1 text-start font-normal" scope="row">{{ shortcut.label }}</th>
            <td class="py-1 text-end">
              @for (key of shortcut.keys.split(" "); track $index) {
                <kbd>{{ key }}</kbd>
              }
            </td>
          </tr>
        }
      </table>
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class StudioShortcutsComponent {
  protected readonly groups = groups;
}
