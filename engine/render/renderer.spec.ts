/*
 * Draws small scenes with a real WebGL context and judges the renderer mainly by the pixels it
 * leaves, and by its counters, events and console messages. Each test gets a fresh `stage`, whose
 * `pixel(x, y)` yields the RGBA bytes at a place counted from the middle of the picture. One scene
 * unit at the origin's depth is 0.25 there, so a plain square reaches from -0.25 to 0.25, and a
 * mesh at x = 3 is read at 0.75. Tests that need other options create a second stage and destroy
 * it themselves, whereas `afterEach` takes care of the shared one and of the spies.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { BLUE, GREEN, RED, RenderStage, square } from "../testing/render-stage";
import { KestrovaneGeometry } from "../scene/geometry";
import { AmbientLightNode, DirectionalLightNode, LegacyLightNode, PointLightNode } from "../scene/lights";
import { LegacyMaterial, PhysicalMaterial, UnlitMaterial, type Material } from "../scene/materials";
import { SceneNode } from "../scene/scene-node";
import { CubeTexture, Texture } from "../scene/textures";
import type { ProgramRecipe } from "./gpu/program-rehearsal";
import { unlitMaterialProgram } from "./shaders/unlit-program";

/**
 * RGBA bytes as read back. `nothing` has alpha 0 too, so it tells an empty place from a black
 * surface, which would be [0, 0, 0, 255].
 */
const PURE = { red: [255, 0, 0, 255], green: [0, 255, 0, 255], blue: [0, 0, 255, 255], nothing: [0, 0, 0, 0] };

let stage: RenderStage;
beforeEach(() => (stage = new RenderStage()));
afterEach(() => {
  stage.destroy();
  vi.restoreAllMocks();
});

/** Keeps an expected error from failing the test run. */
function stopReport(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/**
 * At half opacity the surface drawn last contributes about 128 to its channel and the one beneath
 * it about 64. Comparing two channels therefore reveals the order of drawing.
 */
const half = (baseColor: number[]) => new UnlitMaterial({ baseColor, opacity: 0.5 });

describe("drawing", () => {
  it("shows a mesh where it stands, and what changes on it", () => {
    const mesh = stage.add(RED);
    expect([stage.pixel(), stage.pixel(0.9)]).toEqual([PURE.red, PURE.nothing]);
    (mesh.material as UnlitMaterial).baseColor.set(GREEN);
    // Writing into the array in place replaces no property, so the change has to be announced. The
    // same holds for `position` and `dirtyMatrix()` below.
    mesh.material!.changed("baseColor");
    expect(stage.pixel()).toEqual(PURE.green);
    mesh.position[0] = 3;
    mesh.dirtyMatrix();
    expect([stage.pixel(), stage.pixel(0.75)]).toEqual([PURE.nothing, PURE.green]);
    mesh.visible = false;
    expect(stage.pixel(0.75)).toEqual(PURE.nothing);
    mesh.visible = true;
    expect(stage.pixel(0.75)).toEqual(PURE.green);
    mesh.parent = undefined;
    expect(stage.pixel(0.75)).toEqual(PURE.nothing);
  });

  it("culls by each new view, also after all was in view or a mesh has left it", () => {
    const { camera, renderer } = stage;
    stage.add(RED);
    const second = stage.add(GREEN, { position: [2, 0, 0] });
    const draws = (node: SceneNode, axis: number, place: number) => {
      node.position[axis] = place;
      node.dirtyMatrix();
      renderer.render();
      return renderer.stats.drawCalls;
    };
    // The calls run in order and each starts from the state the last one left. At x = 6.5 the view
    // begins near x = 2.5, which cuts off the first square (up to 1) but not the second (up to 3).
    // Going from 0 to 0.1 keeps everything in view, the case in which `setView` marks no filter
    // dirty.
    expect([0, 6.5, 20, 0, 0.1].map((x) => draws(camera, 0, x))).toEqual([2, 1, 0, 2, 2]);
    // Moving the second mesh to 30 leaves one draw. From z = 60 the view is wide enough for both,
    // so the mesh that was filtered out must come back: the lists have to be filtered once more
    // even though all is in view now.
    expect([draws(second, 0, 30), draws(camera, 2, 60)]).toEqual([1, 2]);
  });

  it("orders meshes of one geometry anew for each view", () => {
    const geometry = square();
    // The squares overlap in the middle of the picture. Without depth writes neither can hide the
    // other, so the colour there depends on the order of drawing alone.
    stage.add(half(GREEN), { position: [-0.5, 0, 0], depthMask: false }, geometry);
    stage.add(half(BLUE), { position: [0.5, 0, 0], depthMask: false }, geometry);
    const greenOnTop = [1, -1].map((x) => {
      // One geometry means equal buffer keys, so depth decides, and near items are drawn first.
      // From x = 1 the blue square is nearer and drawn first, which leaves green on top; from x =
      // -1 it is the other way round. An order kept from the first view would give the same answer
      // twice.
      stage.camera.position[0] = x;
      stage.camera.lookAt([0, 0, 0]);
      const [, green, blue] = stage.pixel();
      return green > blue;
    });
    expect(greenOnTop).toEqual([true, false]);
  });

  it("follows a modifier that is replaced by one of another form", () => {
    const { modifiers } = stage.add([1, 1, 1]);
    // The second sample, at 0.2, lies 0.8 units from the centre and so beyond `maxRadius`. It
    // shows the white base colour as long as a range applies.
    const range = { center: [0, 0, 0], minRadius: 0.3, maxRadius: 0.4 };
    // Centre and edge have the same colour, so the result doesn't depend on the angle of view.
    const fresnel = { center: BLUE, edge: BLUE };
    const white = [255, 255, 255, 255];
    const seen = [{ value: RED }, { value: GREEN, range }, { fresnel, range }, { fresnel }].map((form) => {
      const modifier: object = { applyTo: "tintColor", ...form };
      // Setting the same key replaces the earlier modifier. What the earlier form had and the new
      // one lacks, such as the range in the last step, must not linger.
      modifiers.set("paint", modifier);
      return [stage.pixel(), stage.pixel(0.2)];
    });
    expect(seen).toEqual([
      [PURE.red, PURE.red],
      [PURE.green, white],
      [PURE.blue, white],
      [PURE.blue, PURE.blue],
    ]);
  });

  it("draws a mirrored mesh from its front", () => {
    // A negative scale reverses the winding of the triangles on the screen. With back faces
    // culled, the square would vanish if the winding that counts as front weren't reversed too.
    stage.add(RED, { scale: [-1, 1, 1] });
    expect(stage.pixel()).toEqual(PURE.red);
  });

  it("draws nothing while nothing changes", () => {
    const mesh = stage.add(RED);
    const { renderer } = stage;
    const updated = vi.fn();
    renderer.on("update", updated);
    renderer.renderFrame(false);
    expect([updated.mock.calls.length, renderer.stats.drawCalls]).toEqual([1, 1]);
    // A frame skipped merely for coming too soon would show no draw calls either. With the clock
    // moved on, the lack of changes is what remains as the reason.
    vi.spyOn(performance, "now").mockReturnValue(performance.now() + 100);
    renderer.renderFrame(false);
    expect([updated.mock.calls.length, renderer.stats.drawCalls]).toEqual([1, 0]);
    mesh.material!.opacity = 0.5;
    vi.spyOn(performance, "now").mockReturnValue(performance.now() + 200);
    renderer.renderFrame(false);
    expect(updated).toHaveBeenCalledTimes(2);
  });

  it("smooths the edges of a resting picture, and of one that is asked for, where software draws", () => {
    const other = new RenderStage({}, false);
    const { renderer, gl } = other;
    // The turn makes the edges cross the pixel grid at a slant, so smoothing has to produce values
    // between 0 and 255. Pure red without smoothing has only these two extremes.
    const mesh = other.add(RED, { rotation: [0, 0, 0.3] });
    const pixels = new Uint8Array(4 * 64 * 64);
    let now = performance.now();
    vi.spyOn(performance, "now").mockImplementation(() => now);
    const isSmooth = (later: number, draw = () => renderer.renderFrame(false)) => {
      now += later;
      draw();
      gl.readPixels(0, 0, 64, 64, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
      return pixels.some((value) => value > 0 && value < 255);
    };
    // Only the frame after the long pause is smooth. The next one draws nothing, so a resting
    // picture is smoothed once and not in each frame.
    expect([isSmooth(0), isSmooth(100), isSmooth(1000)]).toEqual([false, false, true]);
    now += 1000;
    renderer.renderFrame(false);
    expect(renderer.stats.drawCalls).toBe(0);
    mesh.position[0] = 0.1;
    mesh.dirtyMatrix();
    // A move makes the picture rough again, even though 1000 ms have passed since the last frame.
    // A direct `render()` is smooth without any wait, and the canvas keeps its width of 64 after
    // it.
    expect([isSmooth(1000), isSmooth(0, () => renderer.render()), renderer.canvas.width]).toEqual([false, true, 64]);
    other.destroy();
  });

  it.each(["webgl", "webgl2"])("lights every kind of material on %s", (contextName) => {
    const other = new RenderStage({ contextName });
    other.root.add(new LegacyLightNode({ position: [0, 0, 1] }));
    other.root.add(new DirectionalLightNode({ intensity: 3 }));
    const materials = [
      new LegacyMaterial({ baseColor: RED, specularColor: [0, 0, 0] }),
      new LegacyMaterial({ type: "metallic", baseColor: RED, metallic: 0 }),
      new PhysicalMaterial({ baseColor: RED }),
      new UnlitMaterial({ baseColor: RED }),
    ];
    const mesh = other.add(materials[0]);
    for (const material of materials) {
      mesh.material = material;
      const [red, green, blue, alpha] = other.pixel();
      // Lighting and highlights differ between the materials, so the hue is checked rather than
      // exact values: red leads by more than 60 while green and blue stay within 2 of each other.
      // The type is passed as the message to name the material that fails.
      expect(red, material.type).toBeGreaterThan(green + 60);
      expect([Math.abs(green - blue) < 3, alpha], material.type).toEqual([true, 255]);
    }
    other.destroy();
  });

  it("keeps the colours in which authors have seen their models", () => {
    const { root, renderer } = stage;
    renderer.toneMapping = "granTurismo";
    Object.assign(renderer.environment.fog, { mode: "exp2", start: 3, density: 0.4, color: BLUE });
    root.add(new AmbientLightNode({ color: [0.2, 0.1, 0.1] }));
    root.add(new DirectionalLightNode({ rotation: [-0.6, 0.4, 0] }));
    root.add(new PointLightNode({ position: [0.6, 0.3, 1.2], color: [1, 0.8, 0.5] }));
    root.add(new LegacyLightNode({ type: "ambient", color: [0.1, 0.2, 0.1] }));
    root.add(new LegacyLightNode({ position: [1, 2, 3], color: [0.5, 0.4, 0.3], viewSpace: true }));
    root.add(new LegacyLightNode({ type: "point", position: [0.5, 0.5, 1.5], linearAttenuation: 0.4 }));
    const baseColor = [0.6, 0.4, 0.3];
    // Recorded after the shading formulas, computed without the GPU, had given the same pixels.
    const expected: [Material, number[]][] = [
      [new PhysicalMaterial({ baseColor, metallic: 0.3, roughness: 0.4 }), [135, 101, 133]],
      [new LegacyMaterial({ baseColor, specularColor: [0.3, 0.2, 0.4], shine: 6 }), [132, 89, 109]],
      [new LegacyMaterial({ type: "metallic", baseColor, metallic: 0.4, roughness: 0.3 }), [170, 135, 150]],
    ];
    const mesh = stage.add(expected[0][0]);
    for (const [material, color] of expected) {
      mesh.material = material;
      const seen = stage.pixel();
      // The expected colours have three components, so alpha isn't compared. The largest
      // difference of a channel may be 2, which leaves room for rounding between devices but not
      // for a changed formula.
      const difference = Math.max(...color.map((value, i) => Math.abs(value - seen[i])));
      expect(difference, `${material.type}: ${seen.join()}`).toBeLessThan(3);
    }
  });

  it("follows a light that changes its kind", () => {
    const light = new LegacyLightNode({ position: [0, 0, 1], linearAttenuation: 0.5, specular: false });
    stage.root.add(light);
    stage.add(new LegacyMaterial({ baseColor: RED }));
    // Each change is added to those before it: the last light is still a point light in view space
    // with attenuation 0.15. Dividing by 64 sorts brightness into coarse steps, for example 255 to
    // 4 and anything below 32 to 0.
    const reds = [{}, { type: "point" }, { viewSpace: true, linearAttenuation: 0.15 }, { diffuse: false }].map(
      (change) => {
        Object.assign(light, change);
        return Math.round(stage.pixel()[0] / 64);
      },
    );
    expect(reds).toEqual([4, 2, 3, 0]);
  });

  it("puts no highlight on a surface that reflects the light away, however low its shine", () => {
    // The light shines from behind the square, whose front faces the camera. A low exponent makes
    // this delicate, since it lifts even tiny values: 0.01 to the power of 0.1 is about 0.63. With
    // a black base colour, any highlight would show.
    stage.root.add(new LegacyLightNode({ position: [0, 0, -1] }));
    stage.add(new LegacyMaterial({ baseColor: [0, 0, 0], specularColor: [1, 1, 1], shine: 0.1 }));
    expect(stage.pixel()).toEqual([0, 0, 0, 255]);
  });

  it.each([
    ["top-down", true],
    ["bottom-up", false],
  ] as const)("derives the frame of a %s normal map from the coordinate that samples it", (rowOrder, tiltsRight) => {
    // The texel decodes to about (0.73, 0, 0.73), a normal tilted by 45° along the tangent. With
    // the light coming from +x, a tilt to the right gives about 0.7 of full red, well over 128,
    // and a tilt to the left gives none.
    const image = new ImageData(new Uint8ClampedArray([220, 128, 220, 255]), 1, 1);
    const textures = [{ applyTo: "normals" as const, texture: new Texture(image, { rowOrder }) }];
    stage.root.add(new LegacyLightNode({ position: [1, 0, 0], specular: false }));
    stage.add(new LegacyMaterial({ baseColor: RED, textures }));
    expect(stage.pixel()[0] > 128).toBe(tiltsRight);
  });
});

describe("rehearsal", () => {
  it("draws with programs that were compiled from an earlier renderer's recipes", async () => {
    const furnish = (page: RenderStage) => {
      page.root.add(new LegacyLightNode());
      page.add(half(GREEN), { position: [0, 0, 0.5] });
      page.add(new LegacyMaterial({ baseColor: RED }));
      return page.pixel();
    };
    const picture = furnish(stage);
    // The round trip through JSON shows that recipes hold plain data and can be stored between
    // visits.
    const recipes = JSON.parse(JSON.stringify(stage.renderer.describePrograms())) as ProgramRecipe[];
    expect(recipes.map(({ blended }) => blended)).toEqual([false, true]);

    const next = new RenderStage();
    // The spy comes after both renderers were created and the first one has drawn, so it counts
    // only the links of the rehearsal and of what follows.
    const linked = vi.spyOn(WebGL2RenderingContext.prototype, "linkProgram");
    // The third recipe can't compile. It must neither stop the two good ones nor leave a GL error
    // behind.
    next.renderer.rehearse([...recipes, { ...recipes[0], sources: ["no", "shader"] }]);
    await new Promise((done) => setTimeout(done, 100));
    expect([next.gl.getError(), linked.mock.calls.length]).toEqual([0, 3]);
    // Array elements are evaluated from left to right, so `furnish` draws before the error and the
    // link count are read. A count still at 3 means that drawing linked no program of its own.
    expect([furnish(next), next.gl.getError(), linked.mock.calls.length]).toEqual([picture, 0, 3]);
    next.destroy();
  });
});

describe("transparency", () => {
  const overlay = { position: [0, 0, 1], scale: [0.9, 0.9, 1], layer: 2 };

  it.each(["alpha", "addAlpha", "improvedAlpha"])("shows what lies behind see-through skin in mode %s", (mode) => {
    stage.renderer.transparencyMode = mode;
    stage.add(half(BLUE), overlay);
    stage.add(GREEN);
    const [, green, blue] = stage.pixel();
    // A precision of -1 accepts a difference below 5.
    expect([green, blue]).toEqual([expect.closeTo(128, -1), expect.closeTo(128, -1)]);
  });

  it.each(["alpha", "improvedAlpha"])("draws see-through layers from the inside out in mode %s", (mode) => {
    stage.renderer.transparencyMode = mode;
    stage.add(half(BLUE), overlay);
    stage.add(half(GREEN), { layer: 1 });
    // With green first, half blue leaves green at 64 and blue at 128, and alpha becomes 0.5 + 0.5
    // × 0.5 = 0.75, or 191: rounded, 0, 1, 2, 3. The overlay is added first and is nearer, so
    // neither insertion order nor depth could give this; the layer must outrank both.
    expect(stage.pixel().map((value) => Math.round(value / 64))).toEqual([0, 1, 2, 3]);
  });

  it("refuses a mode that it doesn't know", () => {
    expect(() => (stage.renderer.transparencyMode = "alphaToCoverage")).toThrow(
      "Unsupported transparency mode: alphaToCoverage",
    );
    expect(stage.renderer.transparencyMode).toBe("alpha");
  });
});

describe("clipping planes", () => {
  // The plane x = 0, of which the side with positive x stays.
  const right = { plane: [1, 0, 0, 0], fade: 0 };

  it("cut what is clippable and nothing else", () => {
    const mesh = stage.add(RED);
    stage.renderer.setClippingPlanes([right]);
    expect([stage.pixel(-0.2), stage.pixel(0.2)]).toEqual([PURE.nothing, PURE.red]);
    mesh.clippable = false;
    expect(stage.pixel(-0.2)).toEqual(PURE.red);
    mesh.clippable = true;
    stage.renderer.setClippingPlanes([]);
    expect(stage.pixel(-0.2)).toEqual(PURE.red);
  });

  it("leave back faces culled", () => {
    stage.add(RED, { rotation: [0, Math.PI, 0] });
    expect(stage.pixel(0.2)).toEqual(PURE.nothing);
    stage.renderer.setClippingPlanes([right]);
    expect(stage.pixel(0.2)).toEqual(PURE.nothing);
  });

  it("let a surface fade in, with and without help of the hardware", () => {
    for (const enableHardwarePlaneClipping of [true, false]) {
      const other = new RenderStage({ optimizations: { enableHardwarePlaneClipping } });
      other.add(RED);
      other.renderer.setClippingPlanes([{ ...right, fade: 1 }]);
      // The visible samples lie 0.24 and 0.8 units behind the plane, both within the fade of 1, so
      // alpha must rise from one to the other. The lower bound of 20 rules out that the nearer one
      // is cut off altogether.
      const alphas = [-0.2, 0.06, 0.2].map((x) => other.pixel(x)[3]);
      expect(alphas[0]).toBe(0);
      expect(alphas[1]).toBeLessThan(alphas[2]);
      expect(alphas[1]).toBeGreaterThan(20);
      other.destroy();
    }
  });
});

describe("trouble", () => {
  it("reports a program that fails once and draws the rest", () => {
    const info = vi.spyOn(console, "info").mockImplementation(() => undefined);
    vi.spyOn(unlitMaterialProgram, "shader").mockReturnValue({ vert: "void main() { nonsense; }", frag: "" });
    stage.add(GREEN);
    stage.add(GREEN, { position: [0, 1, 0] });
    stage.root.add(new LegacyLightNode({ type: "ambient", color: [1, 1, 1] }));
    // This square stands just behind the first green one, so it can be seen only if the failed
    // program draws nothing.
    stage.add(new LegacyMaterial({ baseColor: RED }), { position: [0, 0, -0.1] });
    expect([stage.pixel(), stage.pixel()]).toEqual([PURE.red, PURE.red]);
    // Two meshes share the broken program and two pictures are taken, yet one message is expected.
    // Texts that begin with `%c`, the console's mark for styled output, are left out of the count.
    expect(
      info.mock.calls.filter(([text]) => String(text).includes("nonsense") && !String(text).startsWith("%c")),
    ).toHaveLength(1);
  });

  it("draws a texture that is too large for the device smaller, and says so", () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
    const limit = stage.gl.getParameter(stage.gl.MAX_TEXTURE_SIZE) as number;
    const picture = Object.assign(document.createElement("canvas"), { width: limit + 4, height: 4 });
    const context = picture.getContext("2d")!;
    context.fillStyle = "#0f0";
    context.fillRect(0, 0, picture.width, 4);
    stage.add(new UnlitMaterial({ baseColorMaps: [{ texture: new Texture(picture, { name: "panorama" }) }] }));
    expect(stage.pixel()).toEqual(PURE.green);
    expect(warn.mock.calls.flat().filter((text) => String(text).includes("panorama"))).toHaveLength(1);
  });

  it("draws the whole picture on a canvas that is larger than the device draws", () => {
    const [limit] = stage.gl.getParameter(stage.gl.MAX_VIEWPORT_DIMS) as Int32Array;
    Object.assign(stage.canvas.parentElement!.style, { width: `${2 * limit}px`, height: "4px" });
    // The scaled square spans 0 to 8 × limit, so its left edge runs through the middle of the
    // picture. If only a part of the canvas were drawn, or the picture were shifted, the edge
    // would leave its place between the two samples.
    stage.add(RED, { scale: [4 * limit, 8, 1], position: [4 * limit, 0, 0] });
    expect([stage.pixel(-0.5), stage.pixel(0.25)]).toEqual([PURE.nothing, PURE.red]);
  });

  it("goes on drawing after a listener failed", async () => {
    const { renderer } = stage;
    const drawn = new Promise((done) => renderer.on("end", done));
    // This listener must be registered before `stopReport`, which stops the event for those
    // registered after it. Capturing puts both ahead of ordinary listeners on the window, such as
    // a test runner's.
    const failed = new Promise((done) => window.addEventListener("error", done, { once: true, capture: true }));
    window.addEventListener("error", stopReport, { capture: true });
    let frames = 0;
    renderer.on("update", () => {
      if (frames++ === 0) throw new Error("A listener failed.");
    });
    stage.add(RED);
    renderer.start();
    await Promise.all([failed, drawn]);
    window.removeEventListener("error", stopReport, { capture: true });
    // The first frame ends in the error and the second one draws.
    expect(frames).toBe(2);
  });

  it("leaves out a texture whose format the device lacks", () => {
    const error = vi.spyOn(console, "error").mockImplementation(() => undefined);
    const texture = new Texture(new Uint8Array(64), { format: "bgra8unorm", name: "odd" });
    stage.add(new UnlitMaterial({ baseColor: RED, baseColorMaps: [{ texture }] }));
    stage.add(GREEN, { position: [0, 3, 0] });
    expect(stage.pixel(0, 0.75)).toEqual(PURE.green);
    expect(error).toHaveBeenCalledTimes(1);
  });

  it("draws what it can on WebGL 1 without any extension", () => {
    vi.spyOn(WebGLRenderingContext.prototype, "getExtension").mockReturnValue(null);
    const error = vi.spyOn(console, "error").mockImplementation(() => undefined);
    const bare = new RenderStage({ contextName: "webgl" });
    const withNormals = bare.add(new LegacyMaterial());
    bare.root.add(new LegacyLightNode());
    bare.renderer.render();
    withNormals.destroy();
    // Frees what the destroyed mesh used, so that clean-up too has to do without extensions.
    bare.renderer.freeUnused();
    bare.add(GREEN);
    const large = () =>
      new KestrovaneGeometry({ position: new Float32Array(3 * 70_000), indices: Uint32Array.of(0, 1, 69_999) });
    // Index 69,999 exceeds 65,535, the most that 16 bits hold, and WebGL 1 needs an extension for
    // wider indices. Both geometries must be left out without a GL error, with one message for the
    // two.
    for (const geometry of [large(), large()]) bare.add(RED, {}, geometry);
    expect([bare.pixel(), bare.gl.getError(), error.mock.calls.length]).toEqual([PURE.green, 0, 1]);
    bare.destroy();
  });

  it("logs an error when the browser doesn't restore a lost context", async () => {
    vi.spyOn(console, "info").mockImplementation(() => undefined);
    const error = vi.spyOn(console, "error").mockImplementation(() => undefined);
    // The clock is faked before the context is lost, so that a timer started by the loss is
    // already a fake one. Only timeouts are replaced.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    const lost = new Promise((done) => stage.canvas.addEventListener("webglcontextlost", done));
    stage.gl.getExtension("WEBGL_lose_context")!.loseContext();
    await lost;
    vi.advanceTimersByTime(60_000);
    // `restoreAllMocks` doesn't bring real timers back, so this must happen here for the tests
    // that follow.
    vi.useRealTimers();
    expect(error.mock.calls).toEqual([[expect.stringContaining("Reload the page")]]);
  });

  it("brings the same picture back after twenty lost contexts, with what was added meanwhile", async () => {
    vi.spyOn(console, "info").mockImplementation(() => undefined);
    const { renderer, gl, canvas } = stage;
    // Fetched in advance, because a lost context returns null for any extension.
    const extension = gl.getExtension("WEBGL_lose_context")!;
    stage.add(RED, { position: [-3, 0, 0] });
    renderer.render();
    // The counters are updated in place, so a reference would change along with them.
    const before = structuredClone(renderer.stats);
    const turn = (name: string, act: () => void) =>
      new Promise((done) => {
        canvas.addEventListener(name, done, { once: true });
        act();
      });
    for (let i = 0; i < 20; i++) {
      await turn("webglcontextlost", () => extension.loseContext());
      expect(renderer.stats.meshes).toBe(0);
      if (i === 10) stage.add(GREEN, { position: [3, 0, 0] });
      // The awaited event can resume this code before its dispatch is over, and a context can be
      // restored only after that. A timeout lets the dispatch finish.
      await new Promise((done) => setTimeout(done));
      await turn("webglcontextrestored", () => extension.restoreContext());
    }
    expect([stage.pixel(-0.75), stage.pixel(0.75)]).toEqual([PURE.red, PURE.green]);
    // Anything counted again at each restoration, or not discounted at a loss, would add up over
    // twenty rounds and exceed these numbers.
    expect(renderer.stats).toMatchObject({ meshes: 2, geometries: 2 * before.geometries, vaos: 2, materials: 2 });
  });

  it("applies the effects and the light map that were set while the context was lost", async () => {
    vi.spyOn(console, "info").mockImplementation(() => undefined);
    const { renderer, gl, canvas } = stage;
    const extension = gl.getExtension("WEBGL_lose_context")!;
    const next = (name: string) => new Promise((done) => canvas.addEventListener(name, done, { once: true }));
    // The scene has no light node, so the strong green expected below can come only from the light
    // map.
    stage.add(new LegacyMaterial({ type: "metallic", baseColor: [1, 1, 1], metallic: 0 }));
    extension.loseContext();
    await next("webglcontextlost");
    const face = () => new ImageData(new Uint8ClampedArray([0, 255, 0, 255]), 1, 1);
    Object.assign(renderer.environment.lightMap, {
      texture: new CubeTexture(Array.from({ length: 6 }, face)),
      intensity: 1,
    });
    renderer.setPostProcessingPipeline([{ effect: "blur" }]);
    await new Promise((done) => setTimeout(done));
    extension.restoreContext();
    await next("webglcontextrestored");
    expect(stage.pixel()[1]).toBeGreaterThan(200);
    // Just outside the square's edge.
    expect(stage.pixel(0.28)[3]).toBeGreaterThan(0);
  });
});

it('emits "add" and "remove" for nodes, children first, but not for moves within the scene', () => {
  const { renderer, root } = stage;
  const seen: string[] = [];
  for (const event of ["add", "remove"]) renderer.on(event, ({ name }: SceneNode) => seen.push(`${event} ${name}`));
  const parent = new SceneNode({ name: "parent" });
  const child = new SceneNode({ name: "child" });
  parent.add(child);
  root.add(parent);
  // The child moves from the parent to the root without leaving the scene, so nothing is emitted.
  // It is also why removing the parent afterwards reports the parent alone.
  root.add(child);
  parent.parent = undefined;
  expect(seen).toEqual(["add child", "add parent", "remove parent"]);
});
