// Tries the embed API from another origin than the viewer's.
import { EmbedApiCommand as Command } from "@app/publish/api/embed-api-command";
import { XanduAPI } from "@app/publish/embed-client/xandu-api";

/**
 * The sample commands that need an object share this one, so a label, a tint or a selection can be
 * tried one after another on the same thing.
 */
const objectId = "heart-left_ventricle";

/** Parameters to begin with, for the sample heart. */
const EXAMPLES: Partial<Record<Command, unknown>> = {
  [Command.AnnotationsCreate]: { annotationId: "note", objectId, title: "A note" },
  [Command.CameraOrbit]: { yaw: 30 },
  [Command.CameraPan]: { x: 2 },
  [Command.CameraSet]: { objectId, animate: true },
  [Command.CameraZoom]: 0.9,
  [Command.HotspotsCreate]: { objectId, title: "A hotspot", type: "circle-plus" },
  [Command.IsolateObject]: objectId,
  [Command.LabelsCreate]: {
    labelId: "own",
    objectId,
    title: "Left ventricle",
    description: "Pumps into the **aorta**.",
  },
  [Command.LabelsDestroy]: "own",
  [Command.LabelsUpdate]: { labelId: "own", title: "The strongest chamber" },
  [Command.SceneColorObject]: { objectId, tintColor: [0, 0.6, 1] },
  [Command.SceneLoad]: "production/maleAdult/skull_quiz",
  [Command.ScenePick]: { x: 500, y: 350 },
  [Command.SceneSelectObjects]: { [objectId]: true },
  [Command.SceneShowObjects]: { [objectId]: false },
  [Command.TimelinePlay]: { time: 18 },
  [Command.UISetBackground]: { colors: [20, 30, 60] },
  [Command.UISetDisplay]: { info: false, menu: false },
};

/**
 * The assertion only quiets the compiler: a selector that matches nothing gives null here, and the
 * first use of the result throws.
 */
const find = <Found extends Element>(selector: string) => document.querySelector<Found>(selector)!;
const procedures = find<HTMLSelectElement>("select");
const parameters = find<HTMLTextAreaElement>("textarea");
const answer = find("#answer");

const url = new URLSearchParams(location.search).get("url") ?? "http://127.0.0.1:4300/viewer/?m=heart";
find<HTMLInputElement>("#open input").value = url;
// Another scheme or a relative path leaves the frame as the markup has it, though the input above
// still shows what was asked for.
if (/^https?:/.test(url)) find<HTMLIFrameElement>("iframe").src = url;
const xandu = new XanduAPI("viewer");

/**
 * Replaces whatever the answer box held, with a picture for an image data URL and with indented
 * JSON for the rest.
 */
function showAnswer(value: unknown): void {
  const isImage = typeof value === "string" && value.startsWith("data:image/");
  answer.replaceChildren(isImage ? Object.assign(new Image(), { src: value }) : JSON.stringify(value, null, 2));
}

/**
 * Makes one row for each event name and reuses it. The row enters the page with the first event,
 * and prepending it again moves it to the top, so the latest event stands first.
 */
function showEvents(name: string): void {
  const row = document.createElement("p");
  let count = 0;
  xandu.on(name, (payload) => {
    // JSON.stringify gives undefined for an event without a payload, hence the empty fallback.
    row.title = row.textContent = `${name} ×${++count} ${JSON.stringify(payload) ?? ""}`;
    find("#events").prepend(row);
  });
}

// The set drops commands that share a value, which would otherwise be offered twice.
procedures.append(...[...new Set(Object.values(Command))].sort().map((name) => new Option(name)));
procedures.addEventListener("change", () => {
  parameters.value = JSON.stringify(EXAMPLES[procedures.value as Command] ?? {});
});
procedures.value = Command.SceneColorObject;
// Setting the value from a script fires no change event, so it is sent by hand, after the listener
// exists, to fill in the first sample.
procedures.dispatchEvent(new Event("change"));

find("#call").addEventListener("submit", (event) => {
  // Without this the browser would submit the form and reload the page.
  event.preventDefault();
  try {
    xandu.send(procedures.value, JSON.parse(parameters.value || "{}"), showAnswer);
    answer.textContent = "No answer yet.";
  } catch (error) {
    answer.textContent = `The parameters are no JSON: ${String(error)}`;
  }
});

// The event names come from the viewer itself, so subscribing has to wait for its answer.
xandu.send<{ apiEvents: string[] }>(Command.XanduInfo, ({ apiEvents }) => {
  answer.textContent = "The viewer is ready.";
  apiEvents.forEach(showEvents);
});
