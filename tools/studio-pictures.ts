// Takes the pictures of the studio, for its home page and the explore page, from a running local platform: node tools/studio-pictures.ts [address]
import { mkdirSync } from "node:fs";
import { type Page, chromium } from "playwright-core";

const FOLDER = "assets/web/studio";
const PASSWORD = process.env["DEMO_PASSWORD"] ?? "anatomy-demo";
/** Milliseconds for textures and labels to settle. */
const SETTLE_TIME = 10_000;

const browser = await chromium.launch({
  executablePath: process.env["CHROME_BIN"] ?? "/usr/bin/chromium",
  args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"],
});
/**
 * The relative addresses below resolve against baseURL. This viewport holds for the two studio
 * pictures, which are taken without a clip and so come out at 1440 by 900.
 */
const page = await browser.newPage({
  baseURL: process.argv[2] ?? "http://127.0.0.1:4300",
  viewport: { width: 1440, height: 900 },
  reducedMotion: "reduce",
});
// page.request shares its cookies with the page, so a session cookie set here goes along with each
// later goto. The sign-in therefore has to come before the first picture.
await page.request.post("/ws/user/sign/in", { data: { email: "creator@example.org", password: PASSWORD } });
mkdirSync(FOLDER, { recursive: true });

const press = (name: string) => page.getByRole("button", { name, exact: true }).click();

/**
 * The order matters: prepare acts on controls that need a loaded chapter, so the ready mark is
 * awaited first. The pointer then moves to the corner so that no hover effect stays on the last
 * clicked button, and the settling time starts only after both.
 */
async function take(file: string, address: string, prepare: () => Promise<void>, clip?: Clip): Promise<void> {
  await page.goto(address);
  await page.locator("#container[data-chapter-ready=true]").waitFor({ timeout: 90_000 });
  await prepare();
  await page.mouse.move(0, 0);
  await page.waitForTimeout(SETTLE_TIME);
  await page.screenshot({ path: `${FOLDER}/${file}`, type: "jpeg", quality: 82, clip });
}

type Clip = NonNullable<Parameters<Page["screenshot"]>[0]>["clip"];

const model = (name: string) => `id=production/maleAdult/${name}`;
/**
 * Leaves out the top 56 pixels. 56 + 675 = 731, exactly the viewport height set before the clipped
 * pictures; change one and the other has to follow.
 */
const belowHeader = { x: 0, y: 56, width: 1080, height: 675 };

await take("studio-hero.jpg", `/studio/edit?${model("skeletal_system_tour")}`, async () => {
  await page.keyboard.press(".");
  await page.keyboard.press("3");
});
// The name is joined to FOLDER, so this picture lands in assets/web/bento.
await take("../bento/studio-two.jpg", `/studio/edit?${model("heart")}`, () =>
  page.locator("app-studio-tools").getByRole("button", { name: "Paint", exact: true }).click(),
);
await page.setViewportSize({ width: 1080, height: 731 });
await take("guided-tours.jpg", `/view?${model("skeletal_system_tour")}`, () => page.keyboard.press("."), belowHeader);
await take(
  "interactive-quizzes.jpg",
  `/view?${model("external_heart_surface_features_and_valves_quiz")}`,
  () => press("Take Quiz"),
  belowHeader,
);
await take(
  "images.jpg",
  `/view?${model("sodium_potassium_pump")}`,
  () => page.keyboard.press("Control+,"),
  belowHeader,
);
await browser.close();
