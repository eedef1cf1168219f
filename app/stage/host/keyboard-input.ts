import { computed, DestroyRef, effect, inject, Injectable, signal, untracked } from "@angular/core";
import { Store } from "@ngxs/store";
import { environment } from "@app/core/environment/environment";
import { Application } from "@app/core/environment/application";
import { MoveCamera } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { EngineService } from "@app/engine/engine.service";
import { KeyboardShortcutsState } from "@app/engine/keyboard-shortcuts.state";
import { countKeys, createKeyRecord, type KeyRecord, toMotion } from "./motion-keys";

const KEY_OWNERS = "input, textarea, select, option, button, [contenteditable], [appInnerScroll]";

/** Flies the camera with keys, as long as the last click was on the model or the focus is on it. */
@Injectable()
export class KeyboardInput {
  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly shortcutsEnabled = this.store.selectSignal(KeyboardShortcutsState.getKeyboardShortcutsEnabled);

  readonly hasFocus = signal(false);
  /** Whether the composition grid shows: while Alt is held. */
  readonly showGridlines = signal(false);
  readonly inputEnabled = signal(true);

  private readonly isActive = computed(() => this.hasFocus() && this.shortcutsEnabled());
  private keys = createKeyRecord();
  /** The character that each physical key gave when it went down: with Shift released first, "+" comes up as "=". */
  private readonly pressed = new Map<string, string>();
  private applied?: KeyRecord;

  constructor() {
    // A key that is released elsewhere, or while input is off, would never end its motion.
    effect(() => {
      if (!this.isActive() || !this.inputEnabled()) untracked(() => this.release());
    });
  }

  bind(): void {
    const controller = new AbortController();
    const { signal } = controller;
    document.addEventListener("click", (event) => this.updateFocus(event), { signal });
    window.addEventListener("keydown", (event) => this.onKeyDown(event), { signal });
    window.addEventListener("keyup", (event) => this.onKeyUp(event), { signal });
    window.addEventListener("blur", () => this.release(), { signal });
    this.destroyRef.onDestroy(() => controller.abort());
  }

  private updateFocus({ target }: MouseEvent): void {
    this.hasFocus.set(!!this.engineService.getElement()?.contains(target as Node | null));
  }

  private onKeyDown(event: KeyboardEvent): void {
    const { altKey, ctrlKey, key, metaKey, repeat, shiftKey, target } = event;
    if (!this.isActive() || !key || metaKey || ctrlKey) return;
    if (target instanceof Element && !this.isForModel(target)) return;
    // A page that holds the viewer in a frame would scroll along.
    if (key.startsWith("Arrow") && !altKey) event.preventDefault();
    if (repeat) return;
    if (altKey && environment.application !== Application.Viewer) this.showGridlines.set(true);
    if (event.code) this.pressed.set(event.code, key);
    this.push({ ...this.keys, [key.toLowerCase()]: true, shiftKey, hasMomentum: false });
  }

  /** False for key events of form fields, scrollable texts, and panels or dialogs that took the focus after the last click. */
  private isForModel(target: Element): boolean {
    const view = this.engineService.getElement();
    return !target.closest(KEY_OWNERS) && (target.contains(view) || !!view?.contains(target));
  }

  private onKeyUp({ code, key: releasedKey, shiftKey }: KeyboardEvent): void {
    const key = this.pressed.get(code) ?? releasedKey;
    this.pressed.delete(code);
    if (!key) return;
    if (!shiftKey) this.showGridlines.set(false);
    const { applied } = this;
    if (!this.keys[key.toLowerCase()] && this.keys["shiftKey"] === shiftKey) return;
    const glides = !!applied && countKeys(applied) === 1 && !applied["shiftKey"];
    if (glides) this.move(applied, true);
    this.push({ ...this.keys, [key.toLowerCase()]: false, shiftKey, hasMomentum: glides });
  }

  private release(): void {
    this.showGridlines.set(false);
    if (countKeys(this.keys) === 0) return;
    this.keys = this.applied = createKeyRecord();
    this.move(this.keys, false);
  }

  private push(keys: KeyRecord): void {
    this.keys = keys;
    if (!this.inputEnabled()) return;
    this.applied = keys;
    if (!keys.hasMomentum) this.move(keys, false);
  }

  private move(keys: KeyRecord, applyFriction: boolean): void {
    const velocity = this.store.selectSnapshot(EngineCameraState.getKeyboardVelocity);
    this.store.dispatch(new MoveCamera(toMotion(keys, velocity, applyFriction)));
  }
}
