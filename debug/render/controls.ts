/** A group of form controls; each tells its value at every change. */
export class ControlGroup {
  private readonly fieldset = document.createElement("fieldset");

  constructor(parent: HTMLElement, title: string) {
    const legend = document.createElement("legend");
    legend.textContent = title;
    this.fieldset.append(legend);
    parent.append(this.fieldset);
  }

  /**
   * An empty option reads "none" in the list but still reports an empty string.
   */
  choice(label: string, options: readonly string[], changed: (value: string) => void): HTMLSelectElement {
    const select = document.createElement("select");
    select.append(...options.map((option) => new Option(option || "none", option)));
    return this.add(label, select, () => changed(select.value));
  }

  slider(
    label: string,
    [min, max, value]: [number, number, number],
    changed: (value: number) => void,
  ): HTMLInputElement {
    // A hundredth of the range is one step: from −0.5 to 0.5 that is 0.01.
    const input = Object.assign(document.createElement("input"), { type: "range", min, max, step: (max - min) / 100 });
    // Set last, because a range input fits its value to the limits of the moment: under the
    // default step of 1, a value of 0.5 would be rounded.
    input.value = String(value);
    return this.add(label, input, () => changed(Number(input.value)));
  }

  toggle(label: string, changed: (on: boolean) => void): HTMLInputElement {
    const input = Object.assign(document.createElement("input"), { type: "checkbox" });
    return this.add(label, input, () => changed(input.checked));
  }

  button(label: string, pressed: () => void): void {
    const button = document.createElement("button");
    button.textContent = label;
    button.addEventListener("click", pressed);
    this.fieldset.append(button);
  }

  /**
   * Wrapping the control in its label makes a click on the text reach it. The input event fires
   * while a slider is dragged, but not when a script sets the value, so callers apply starting
   * values themselves.
   */
  private add<T extends HTMLElement>(label: string, control: T, changed: () => void): T {
    const element = document.createElement("label");
    control.setAttribute("name", label);
    element.append(label, control);
    control.addEventListener("input", changed);
    this.fieldset.append(element);
    return control;
  }
}
