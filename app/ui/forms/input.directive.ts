/*
 * Computes the classes, attributes and style variables of its host element from the directive's
 * inputs, the element's tag and the state of a form control on the same element. Angular's control
 * state is not made of signals here, so it is copied into signals on every control event and the
 * computed classes follow from those. Work on the growing text area and on the Material select's
 * trigger and panel needs the rendered DOM and so starts after the view is initialised.
 * Subscriptions, the listener and the observer end with the directive.
 */
import {
  type AfterContentInit,
  type AfterViewInit,
  DestroyRef,
  Directive,
  ElementRef,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { type AbstractControl, NgControl } from "@angular/forms";
import { MatFormFieldControl } from "@angular/material/form-field";
import type { MatSelect } from "@angular/material/select";
import { delay, filter } from "rxjs";
import { type ControlSize, type Theme, heightClasses, textClasses } from "./control-size";
import { FormFieldComponent } from "./form-field.component";
import {
  controlHeights,
  controlTextSizes,
  horizontalPadding,
  inputLooks,
  restingBorder,
  textAreaHeights,
  verticalPadding,
} from "./input-looks";

type ElementKind = "textarea" | "select" | "platformSelect" | "input";

/**
 * Keyed by the element's lower-case tag name; a tag that isn't listed counts as "input".
 */
const elementKinds: Record<string, ElementKind> = {
  textarea: "textarea",
  select: "select",
  "mat-select": "platformSelect",
};

const boxClasses =
  "block w-full rounded border border-solid font-sans transition-colors duration-100 " +
  "outline-0 focus:outline-2 focus:-outline-offset-2";

/** DOM event on the field when its form control changes: a value that the form writes fires no "input". */
export const CONTROL_CHANGED = "appcontrolchange";

/** Themes and sizes a text input, text area or select, and shows whether its form control is valid. */
@Directive({
  selector: "[appInput]",
  host: {
    "[class]": "hostClass()",
    "[attr.disabled]": "isDisabled() && kind !== 'platformSelect' ? '' : null",
    "[attr.readonly]": "readonly() && kind !== 'select' && kind !== 'platformSelect' ? '' : null",
    "[attr.aria-disabled]": "isDisabled()",
    "[style]": "selectStyle()",
  },
})
export class InputDirective implements AfterContentInit, AfterViewInit {
  /** Without a theme of its own the input takes that of the form field around it. */
  readonly theme = input<Theme>();
  readonly size = input<ControlSize>("lg");
  readonly disabled = input(false, { transform: booleanAttribute });
  /**
   * HTML has no readonly attribute for selects, so they take only the faded look from this.
   */
  readonly readonly = input(false, { transform: booleanAttribute });
  /** A text area grows with its text. */
  readonly autogrow = input(false, { transform: booleanAttribute });

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Only a control on this very element counts, not one further up; without one the directive
   * still styles the element.
   */
  private readonly ngControl = inject(NgControl, { self: true, optional: true });
  private readonly platformControl = inject(MatFormFieldControl, { self: true, optional: true });
  private readonly field = inject(FormFieldComponent, { optional: true });
  private readonly destroyRef = inject(DestroyRef);

  protected readonly kind = elementKinds[this.element.localName] ?? "input";
  /**
   * Starts as valid and pristine; follow() overwrites this and the next two signals once a control
   * is known.
   */
  private readonly invalid = signal(false);
  private readonly dirty = signal(false);
  private readonly disabledByForm = signal(false);

  protected readonly isDisabled = computed(() => this.disabled() || this.disabledByForm());

  /**
   * An invalid control turns red only once it is dirty, so an untouched required field doesn't
   * start out red.
   */
  protected readonly hostClass = computed(() => {
    const size = this.size();
    const isSelect = this.kind === "select" || this.kind === "platformSelect";
    return [
      boxClasses,
      this.colorClass(),
      this.invalid() && this.dirty() ? "focus:outline-red-600" : "focus:outline-blue-600",
      this.kind === "textarea" ? textAreaHeights[size] : heightClasses[size],
      textClasses[size],
      this.kind === "platformSelect" ? "app-platform-select" : horizontalPadding[size],
      isSelect ? "" : verticalPadding[size],
      this.kind === "select" ? "app-native-select" : "",
      this.autogrow() && this.kind === "textarea" ? "resize-none overflow-hidden" : "",
    ].join(" ");
  });

  /** The platform's select takes its sizes as variables. */
  protected readonly selectStyle = computed(() =>
    this.kind === "platformSelect"
      ? {
          "--mat-select-trigger-text-size": controlTextSizes[this.size()],
          "--mat-select-trigger-line-height": controlHeights[this.size()],
        }
      : null,
  );

  /**
   * Disabled and readonly win over invalid: such a field loses both its hover and its red border.
   */
  private readonly colorClass = computed(() => {
    const theme = this.theme() ?? this.field?.theme() ?? "light";
    const { rest, hover, invalid } = inputLooks[theme];
    if (this.isDisabled() || this.readonly()) {
      return `${rest} ${restingBorder[theme]} opacity-60`;
    }
    return `${rest} ${this.invalid() && this.dirty() ? invalid : hover}`;
  });

  ngAfterContentInit(): void {
    // By now the form has bound its control, whatever the order of the directives on the element.
    const control = this.ngControl?.control;
    // The first call picks up the state that the control already has, since events reports later
    // changes only.
    if (control) {
      this.follow(control);
      control.events.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => {
        // The signals are updated before the DOM event goes out, so its listeners find them
        // current. One change of value can send several events, because value and status are
        // reported separately.
        this.follow(control);
        this.element.dispatchEvent(new Event(CONTROL_CHANGED));
      });
    }
  }

  ngAfterViewInit(): void {
    if (this.kind === "platformSelect") {
      // mat-select provides itself as MatFormFieldControl, so the cast holds for this kind, and
      // MatSelect is needed as a type only.
      this.sizePlatformSelect(this.platformControl as unknown as MatSelect);
    }
    if (this.autogrow() && this.kind === "textarea") {
      this.growWithText(this.element as HTMLTextAreaElement);
    }
  }

  private follow(control: AbstractControl): void {
    this.invalid.set(control.invalid);
    this.dirty.set(control.dirty);
    this.disabledByForm.set(control.disabled);
  }

  /**
   * The inline height that this sets overrides the fixed height class from hostClass.
   */
  private growWithText(area: HTMLTextAreaElement): void {
    const fit = () => {
      // scrollHeight is never less than the current inner height, so without this reset the area
      // could grow but not shrink.
      area.style.height = "auto";
      // scrollHeight leaves out the borders, and offsetHeight minus clientHeight adds them back:
      // 60 + 42 - 40 gives 62px.
      area.style.height = `${area.scrollHeight + area.offsetHeight - area.clientHeight}px`;
    };
    // At automatic height the rows decide the size, so an empty area shrinks to one line.
    area.rows = 1;
    fit();
    area.addEventListener("input", fit);
    // A text that the form writes sends no event, and an area that is still hidden has no height to take.
    this.ngControl?.valueChanges?.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(fit);
    // Waiting for the next frame keeps fit() from resizing the area inside the observer's own
    // callback, which browsers report as a resize loop. It settles once the height stays the same.
    const observer = new ResizeObserver(() => requestAnimationFrame(fit));
    observer.observe(area);
    this.destroyRef.onDestroy(() => {
      area.removeEventListener("input", fit);
      observer.disconnect();
    });
  }

  private sizePlatformSelect(select: MatSelect): void {
    const trigger = this.element.querySelector(".mat-mdc-select-trigger");
    trigger?.classList.add(horizontalPadding[this.size()]);
    select.openedChange
      .pipe(
        filter((isOpen) => isOpen),
        // The panel exists one turn after the select says that it opens.
        delay(0),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => {
        // Missing if the select has closed again before the delayed turn. The sizes are set at
        // each opening.
        const panel = select.panel?.nativeElement as HTMLElement | undefined;
        panel?.style.setProperty("--mat-option-label-text-size", controlTextSizes[this.size()]);
        panel?.style.setProperty("--mat-option-label-text-line-height", controlHeights[this.size()]);
      });
  }
}
