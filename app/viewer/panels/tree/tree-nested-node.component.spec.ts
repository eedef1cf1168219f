/*
 * Checks that a name field opens in just one of two rows that stand for the same node, and that an
 * Enter saves only when it was pressed in that field. The first row is focused and put into edit
 * mode, then key events are sent to its field by hand.
 */
import { provideHttpClient } from "@angular/common/http";
import { ApplicationRef } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { Router, provideRouter } from "@angular/router";
import { buildGraph, defaultGraphAccessors } from "@app/engine/nodes/graph";
import { rootStates } from "@app/shell/start/root-states";
import { provideStore } from "@ngxs/store";
import { expect, it, vi } from "vitest";
import { TreeNestedNodeComponent } from "./tree-nested-node.component";

it("renames a structure in the one of its two rows that was used, on an Enter pressed in the field", async () => {
  TestBed.configureTestingModule({
    providers: [provideStore(rootStates, { developmentMode: false }), provideHttpClient(), provideRouter([])],
  });
  // Each row reads the URL once, at creation, so the studio address must be in place before the
  // rows are built; elsewhere setEditLabelMode does nothing.
  vi.spyOn(TestBed.inject(Router), "url", "get").mockReturnValue("/studio/edit?id=one");
  const graph = buildGraph([{ objectId: "femur" }], { ...defaultGraphAccessors(), label: (id) => id });
  const [docked, floating] = [0, 1].map(() => {
    const fixture = TestBed.createComponent(TreeNestedNodeComponent);
    fixture.componentRef.setInput("graph", graph);
    fixture.componentRef.setInput("node", graph.nodes.get("femur"));
    return fixture;
  });
  const [row, twin] = [docked, floating].map(({ nativeElement }) => nativeElement as HTMLElement);
  // An element outside the document cannot take the focus, and the focus decides which row gets
  // the field.
  document.body.append(row);
  // A stub records the calls and keeps the rename from reaching the store.
  const setLabel = vi.spyOn(docked.componentInstance, "setLabel").mockReturnValue();
  const render = () => TestBed.inject(ApplicationRef).whenStable();
  await render();

  row.querySelector<HTMLElement>(".label-area")!.focus();
  docked.componentInstance.setEditLabelMode(true);
  await render();
  expect(twin.querySelector("input")).toBeNull();

  const field = row.querySelector("input")!;
  const sendEnter = (type: string) => field.dispatchEvent(new KeyboardEvent(type, { key: "Enter", bubbles: true }));
  // A release without a press before it in the field must not save, or the calls would begin with
  // the field's old text.
  sendEnter("keyup");
  field.value = "Thigh bone";
  sendEnter("keydown");
  sendEnter("keyup");
  await render();
  expect(setLabel.mock.calls).toEqual([["Thigh bone"]]);
  expect(document.activeElement).toBe(row.querySelector(".label-area"));
  row.remove();
});
