/*
 * Puts several kinds of control into one reactive form and checks them from outside, in both
 * directions: DOM events must reach the form, and values written to the form must reach the DOM.
 * `createForm` builds the page for each of these tests and returns a `type` helper that enters
 * text. The last test does without a form and drives the base class through a small subclass.
 */
import { MessageService } from "@app/core/events/message.service";
import { Component, signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { provideStore } from "@ngxs/store";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { AbstractInputControlComponent } from "./abstract-input-control.component";
import { CharacterCounterComponent } from "./character-counter.component";
import { ColorPickerInputComponent } from "../color-picker/color-picker-input.component";
import { FormFieldComponent } from "./form-field.component";
import { InputDirective } from "./input.directive";
import { SliderComponent } from "./slider.component";
import { ToggleGroupItemComponent } from "./toggle-group-item.component";
import { ToggleGroupComponent } from "./toggle-group.component";

/**
 * The title comes first, so the plain selector "input" finds it. The text area's fixed line height
 * of 20px lets the tests calculate heights from the number of lines.
 */
@Component({
  imports: [
    CharacterCounterComponent,
    ColorPickerInputComponent,
    FormFieldComponent,
    InputDirective,
    ReactiveFormsModule,
    SliderComponent,
    ToggleGroupComponent,
    ToggleGroupItemComponent,
  ],
  template: `
    <form [formGroup]="form">
      <app-form-field label="Title" theme="dark">
        <input #title appInput [attr.maxlength]="60" formControlName="title" />
        <app-character-counter form-field-help [field]="title" [mode]="mode()" />
      </app-form-field>
      <textarea appInput autogrow formControlName="text" style="font: 14px/20px monospace"></textarea>
      <app-slider formControlName="opacity" [max]="max()" />
      <app-color-picker-input type="rgbColor" formControlName="tint" />
      <app-color-picker-input type="rgb" [decimal]="false" formControlName="fog" />
      <app-toggle-group formControlName="side">
        <app-toggle-group-item value="left" label="Left" />
        <app-toggle-group-item value="right" label="Right" />
      </app-toggle-group>
    </form>
  `,
})
class FormComponent {
  /**
   * Signals, so that a test can change them after the form was created and have the view follow.
   */
  readonly mode = signal<"count" | "remaining">("remaining");
  readonly max = signal(100);
  readonly form = new FormGroup({
    title: new FormControl("", Validators.required),
    text: new FormControl("one\ntwo\nthree"),
    opacity: new FormControl<number | null>(40),
    tint: new FormControl({ r: 1, g: 0, b: 0 }),
    fog: new FormControl([0, 0, 255]),
    side: new FormControl("left"),
  });
}

async function createForm() {
  const fixture = TestBed.createComponent(FormComponent);
  // Outside the document an element has no layout and can't take the focus, so heights would read
  // 0.
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const element = fixture.nativeElement as HTMLElement;
  const type = async (selector: string, text: string) => {
    const input = element.querySelector<HTMLInputElement>(selector)!;
    input.value = text;
    // Setting `value` from a script fires no event, so without this one the form would not hear of
    // the text.
    input.dispatchEvent(new Event("input", { bubbles: true }));
    await fixture.whenStable();
  };
  return { fixture, element, form: fixture.componentInstance.form, type };
}

describe("form controls", () => {
  beforeEach(() => TestBed.configureTestingModule({ providers: [provideStore([])] }));

  it("show an invalid value once the person has changed it", async () => {
    const { element, type } = await createForm();
    const input = element.querySelector("input")!;
    // The empty title already breaks `Validators.required` here, but nobody has changed it yet.
    expect(input.className).not.toContain("red-600");
    await type("input", "x");
    expect(input.className).toContain("focus:outline-blue-600");
    // Empty again, and so as invalid as at the start, but this time after a change.
    await type("input", "");
    for (const red of ["border-red-600", "focus:outline-red-600"]) expect(input.className).toContain(red);
  });

  it("take the theme of the field and the disabled state of the form", async () => {
    const { fixture, element, form } = await createForm();
    const input = element.querySelector("input")!;
    // The input has no theme of its own; "dark" is set on the form field around it.
    expect(input.className).toContain("text-white");
    form.controls.title.disable();
    await fixture.whenStable();
    expect([input.disabled, input.getAttribute("aria-disabled")]).toEqual([true, "true"]);
    form.controls.title.enable();
    await fixture.whenStable();
    expect(input.disabled).toBe(false);
  });

  it("count characters, also of values that the form writes", async () => {
    const { fixture, element, form, type } = await createForm();
    const counter = element.querySelector("app-character-counter")!;
    const read = () => counter.textContent?.trim();
    expect(read()).toBe("60 characters remaining");
    // 59 of 60 leaves one, which takes the template's singular branch.
    await type("input", "x".repeat(59));
    expect(read()).toBe("1 character remaining");
    form.controls.title.setValue("x".repeat(58));
    // Polled because `setValue` is not typing: the count may arrive only with a later render.
    await expect.poll(read).toBe("2 characters remaining");
    fixture.componentInstance.mode.set("count");
    await fixture.whenStable();
    expect(read()).toBe("58/60");
  });

  it("let a text area grow and shrink with its text", async () => {
    const { element, form, type } = await createForm();
    const area = element.querySelector("textarea")!;
    const height = area.offsetHeight;
    // Equal heights mean that the three lines fit without scrolling.
    expect(area.scrollHeight).toBe(area.clientHeight);
    await type("textarea", "one");
    // From three lines to one: two lines of 20px are gone.
    expect(height - area.offsetHeight).toBe(40);
    form.controls.text.setValue("one\ntwo\nthree");
    // Read without waiting, so the area has to adjust its height while the form writes the value.
    expect(area.offsetHeight).toBe(height);
    // A hidden area has no layout to measure. The new height can only be found once it is visible
    // again, hence the polling below for the one line less.
    element.hidden = true;
    form.controls.text.setValue("one\ntwo");
    element.hidden = false;
    await expect.poll(() => height - area.offsetHeight).toBe(20);
  });

  it("pass on what is typed into the number slider, in range or not", async () => {
    const { element, form, type } = await createForm();
    // Above the maximum of 100, yet the form receives it as typed instead of a value cut to the
    // range.
    await type("input[type=number]", "150");
    expect(form.value.opacity).toBe(150);
    // An emptied field means no number, which must not turn into 0.
    await type("input[type=number]", "");
    expect(form.value.opacity).toBeNull();
    await type("input[type=range]", "25");
    // The slider's two inputs share one value: moving the range also rewrites the number field.
    expect([form.value.opacity, element.querySelector<HTMLInputElement>("input[type=number]")!.value]).toEqual([
      25,
      "25",
    ]);
  });

  it("name the slider's range when a number outside it was entered", async () => {
    const { element, type } = await createForm();
    // Replaces `show`, so no real message appears, and records the calls.
    const messages = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    // 150 is out of range and the empty text is no number, so each brings the message; 99 is fine.
    // That makes two.
    for (const text of ["150", "", "99"]) {
      await type("input[type=number]", text);
      // Browsers fire `change` when an entry is confirmed, while `type` sends only `input`.
      element.querySelector("input[type=number]")!.dispatchEvent(new Event("change"));
    }
    expect(messages.mock.calls.map(([text]) => text)).toEqual(Array(2).fill("Enter a number from 0 to 100."));
  });

  it("keep the slider's thumb on its number when the maximum grows", async () => {
    const { fixture, element, form } = await createForm();
    // A native range input cuts its value to its maximum, so the thumb stands at 100 while the
    // form holds 150. Raising the maximum doesn't bring the 150 back by itself: the control has to
    // write it again.
    form.controls.opacity.setValue(150);
    await fixture.whenStable();
    fixture.componentInstance.max.set(200);
    await fixture.whenStable();
    expect(element.querySelector<HTMLInputElement>("input[type=range]")!.value).toBe("150");
  });

  // On the way to these numbers the field holds unfinished text such as "-", for which a number
  // input reports an empty value. A control that wrote its value back at that moment would wipe
  // out what was typed.
  it.each(["-.5", "-0.5", ".05", "1.05"])("let %s be typed into the slider's number field", async (text) => {
    const { fixture, element, form } = await createForm();
    const input = element.querySelector<HTMLInputElement>("input[type=number]")!;
    input.focus();
    // Selects the 40 from the form, so that the first character replaces it.
    input.select();
    for (const character of text) {
      // Inserts through the browser's own editing, with the caret and the `input` event of a key
      // press; assigning `value` would skip the unfinished states.
      document.execCommand("insertText", false, character);
      // Lets the view render between two characters, which is when a rewritten field would do its
      // damage.
      await fixture.whenStable();
    }
    expect(form.value.opacity).toBe(Number(text));
  });

  it("give colours in the form that was asked for", async () => {
    const { element, form, type } = await createForm();
    const [tint, fog] = element.querySelectorAll<HTMLInputElement>("app-color-picker-input input");
    // Both fields show the same notation, although the form holds fractions up to 1 for the first
    // and whole numbers up to 255 for the second.
    expect([tint.value, fog.value]).toEqual(["#ff0000", "#0000ff"]);
    await type("app-color-picker-input input", "#00ff00");
    expect(form.value.tint).toEqual({ r: 0, g: 1, b: 0 });
    // `type` reaches only the first match of its selector, so the second picker is driven by hand.
    fog.value = "#00ff00";
    fog.dispatchEvent(new Event("input"));
    expect(form.value.fog).toEqual([0, 255, 0]);
  });

  it("choose one toggle and show the form's choice", async () => {
    const { fixture, element, form } = await createForm();
    const buttons = element.querySelectorAll<HTMLButtonElement>("mat-button-toggle button");
    buttons[1].click();
    expect(form.value.side).toBe("right");
    // Chosen by the form this time, without a click, so the first button has to follow the written
    // value.
    form.controls.side.setValue("left");
    await fixture.whenStable();
    expect(buttons[0].getAttribute("aria-checked")).toBe("true");
  });
});

@Component({ selector: "app-record-control", template: "" })
class RecordControlComponent extends AbstractInputControlComponent<{ a: number }> {
  /**
   * Keeps every call of `setFormValues`, so that the test sees how often the view was updated, not
   * just its last state.
   */
  readonly shown: { a: number }[] = [];

  protected setFormValues(value: { a: number }): void {
    this.shown.push(value);
  }
}

it("an own control shows what is written, and reports each edit once", () => {
  const { componentInstance: control } = TestBed.createComponent(RecordControlComponent);
  const reported: unknown[] = [];
  control.registerOnChange((value) => reported.push(value));
  control.writeValue({ a: 1 });
  // A new object with equal content: the comparison is deep, so it isn't shown a second time.
  control.writeValue({ a: 1 });
  control.value = { a: 2 };
  control.value = { a: 2 };
  // Both values were shown once, but only the edit was reported: what the form writes must not
  // come back to it as a change.
  expect([control.shown, reported]).toEqual([[{ a: 1 }, { a: 2 }], [{ a: 2 }]]);
});
