import { StrictMode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { FakeController, FakeTrainer } from "../../../tests/tools/fakeDrivers";
import { tinyGame } from "../../../tests/tools/tinyGame";
import type { ButtonEvent } from "../../core/records";
import { trainerHub } from "../../core/trainerHub";
import { setLanguage } from "../../i18n/translate";
import { pageFocus } from "../../ui/navigation/focus";
import { installNavigation } from "../../ui/navigation/navigation";
import type { GameDefinition, GameSession, GameView } from "../records";
import { sprintGame } from "../sprint/sprintGame";
import { GameStage } from "./GameStage";
import "../../ui/styles/index.css";

let root: Root;
let controller: FakeController;
let trainer: FakeTrainer;
let stopNavigation: () => void;
let session: GameSession;
const onLeave = vi.fn<() => void>();

/** Without a countdown: nobody waits in a test. */
const game: GameDefinition = { ...tinyGame, ownCountdown: true, create: (cfg) => (session = tinyGame.create(cfg)) };

const show = (def = game) =>
  flushSync(() =>
    root.render(
      <StrictMode>
        <GameStage key={def.id} def={def} onLeave={onLeave} />
      </StrictMode>,
    ),
  );
const button = (name: string) => page.getByRole("button", { name, exact: true });
const press = (id: ButtonEvent["button"]) => {
  controller.press(id);
  controller.press(id, false);
};
const ride = (powerW: number) => trainer.report({ powerW, cadenceRpm: 90, speedKmh: 30 });

beforeEach(() => {
  setLanguage("de");
  stopNavigation = installNavigation();
  trainerHub.addController((controller = new FakeController()));
  trainerHub.setTrainer((trainer = new FakeTrainer()));
  root = createRoot(document.body.appendChild(Object.assign(document.createElement("div"), { id: "root" })));
  localStorage.clear();
  onLeave.mockClear();
});
afterEach(async () => {
  flushSync(() => root.unmount());
  stopNavigation();
  document.body.replaceChildren();
  setLanguage("system");
  // Otherwise these watts would win the next game, too: its trainer reports none of its own.
  ride(0);
  trainerHub.setTrainer(null);
  await trainerHub.removeController(controller);
  await page.viewport(414, 896);
});

it("is played with a controller alone, from the explanation to the list of scores", async () => {
  show();
  await expect.element(button("Start")).toHaveFocus();
  press("right");
  press("left");
  press("left");
  await expect.element(button("Leicht")).toHaveAttribute("aria-pressed", "true");
  await expect.element(button("Start")).toHaveFocus();
  press("a");
  await expect.element(button("Los geht's")).toHaveFocus();
  press("a");
  await expect.element(button("Pause")).toBeVisible();
  expect([pageFocus.state.enabled, document.activeElement]).toEqual([false, document.body]);

  press("a");
  press("b");
  await expect.element(button("Weiter")).toHaveFocus();
  press("a");
  await expect.element(button("Pause")).toBeVisible();
  ride(3000);
  await expect.element(page.getByRole("heading", { name: "Durchgefahren!" })).toBeInTheDocument();
  // A press that was meant for the game, which has just ended.
  press("a");
  await expect.element(button("Nochmal")).toHaveFocus();
  await expect.element(page.getByRole("img", { name: "2 von 3 Sternen" })).toBeInTheDocument();
  expect(session.summary().stats).toContainEqual({ label: "Sprünge", value: "1" });
});

it("is played with keys, which mean the same everywhere", async () => {
  show();
  await expect.element(button("Start")).toHaveFocus();
  await userEvent.keyboard("{ArrowRight}{Enter}");
  await expect.element(button("Los geht's")).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  await expect.element(button("Start")).toHaveFocus();
  // The rules have been shown once, so the game starts at once.
  await userEvent.keyboard("{Enter}");
  await expect.element(button("Pause")).toBeVisible();
  // The game begins in a gear of its own.
  await expect.poll(() => trainerHub.gear).toBe(5);
  await userEvent.keyboard(" {PageUp}{p}");
  expect([trainerHub.gear, session.cfg.difficulty, session.summary().stats[1].value]).toEqual([6, "hard", "1"]);
  await expect.element(button("Weiter")).toHaveFocus();
  await userEvent.keyboard("p");
  await expect.element(button("Pause")).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await button("Beenden").click();
  await expect.element(button("Start")).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  expect(onLeave).toHaveBeenCalledOnce();
});

it("waits for a trainer that is lost, names it, and goes on without it", async () => {
  show();
  await button("Start").click();
  await button("Los geht's").click();
  await expect.element(button("Pause")).toBeVisible();
  trainer.become("reconnecting");
  await expect.element(page.getByRole("dialog", { name: "Pause" }).getByText("FakeVerbinde neu ...")).toBeVisible();
  await button("Weiter").click();
  await expect.element(button("Pause")).toBeVisible();
  expect(trainer.state).toBe("reconnecting");
});

it("names the keys that shift where the game can't be won without them", async () => {
  show(sprintGame);
  await button("So geht's").click();
  await expect.element(page.getByText("P für Pause, + und − zum Schalten")).toBeVisible();
});

it("lets go of every key when another window comes to the front", async () => {
  show();
  await userEvent.keyboard("{Enter}");
  await button("Los geht's").click();
  await expect.element(button("Pause")).toBeVisible();
  const pressSpace = () =>
    document.body.dispatchEvent(
      new KeyboardEvent("keydown", { key: " ", code: "Space", bubbles: true, cancelable: true }),
    );
  pressSpace();
  dispatchEvent(new Event("blur"));
  pressSpace();
  expect(session.summary().stats).toContainEqual({ label: "Sprünge", value: "2" });
});

it("paints its backdrop for the size of its stage, and never during a game", async () => {
  const painted: string[] = [];
  const prepares = (made: GameSession): GameSession =>
    Object.assign(Object.create(made) as GameSession, {
      prepare({ w, h }: { w: number; h: number }) {
        const canvas = `${w} × ${h}`;
        if (painted.at(-1) === canvas) return true;
        painted.push(canvas);
        return false;
      },
    });
  await page.viewport(800, 600);
  show({ ...game, create: (cfg) => prepares(tinyGame.create(cfg)), preview: (cfg) => prepares(tinyGame.preview(cfg)) });
  const canvas = document.querySelector("canvas")!;
  await expect.poll(() => [canvas.width, canvas.height]).toEqual([800 * devicePixelRatio, 600 * devicePixelRatio]);
  await page.viewport(320, 480);
  await expect.poll(() => [canvas.width, painted]).toEqual([320 * devicePixelRatio, ["800 × 600", "320 × 480"]]);

  await button("Start").click();
  await button("Los geht's").click();
  await page.viewport(480, 320);
  await expect.poll(() => canvas.width).toBe(480 * devicePixelRatio);
  expect(painted).toHaveLength(2);
  // The next run has a backdrop of its own.
  press("b");
  await button("Neu starten").click();
  await expect.poll(() => painted.at(-1)).toBe("480 × 320");
  await page.viewport(320, 480);
  ride(3000);
  await expect.element(page.getByRole("heading", { name: "Durchgefahren!" })).toBeInTheDocument();
  await expect.poll(() => painted.at(-1)).toBe("320 × 480");
});

it("writes as large a part of the picture on a television as on a monitor", async () => {
  let canvas = "";
  const watched = (made: GameSession): GameSession =>
    Object.assign(Object.create(made) as GameSession, {
      draw(_ctx: CanvasRenderingContext2D, { w, h }: GameView) {
        canvas = `${w} × ${h}`;
      },
    });
  show({ ...game, create: (cfg) => watched(tinyGame.create(cfg)) });
  await button("Start").click();
  await button("Los geht's").click();
  await expect.element(button("Pause")).toBeVisible();
  for (const [width, height] of [
    [1920, 1080],
    [3840, 2160],
  ]) {
    await page.viewport(width, height);
    await expect
      .poll(() => [canvas, button("Pause").element().getBoundingClientRect().width / width])
      .toEqual(["1920 × 1080", 62 / 1920]);
  }
});

it.each([
  [640, 360],
  [683, 384],
  [844, 390],
])("keeps the rules beside a game's start in their panel at %i × %i", async (width, height) => {
  await page.viewport(width, height);
  show({ ...game, howTo: () => [{ keys: ["Schalten"], text: "Trittfrequenz im grünen Bereich halten" }] });
  const [rule, panel] = [".g-howto li > :last-child", ".g-beside"].map((part) =>
    document.querySelector(part)!.getBoundingClientRect(),
  );
  expect([rule.right <= panel.right, panel.right <= width]).toEqual([true, true]);
});

it("begins the rules at their top, with their button in sight, where they don't fit", async () => {
  await page.viewport(390, 480);
  show({
    ...game,
    howTo: () =>
      ["A", "B", "Y", "Z"].map((key) => ({ keys: [key], text: `${key}: ${"ausweichen und springen ".repeat(5)}` })),
  });
  await button("So geht's").click();
  await expect.element(button("Verstanden")).toHaveFocus();
  await expect.element(button("Verstanden")).toBeInViewport({ ratio: 1 });
  await expect.element(page.getByRole("dialog").getByRole("heading")).toBeInViewport({ ratio: 1 });
});

it.each([
  { where: "above a controller's hints", width: 1920, height: 1080, hints: "7rem", def: game },
  { where: "on a small phone on its side", width: 640, height: 360, hints: "0px", def: sprintGame },
])("covers no line of the rules with their button where both fit $where", async ({ width, height, hints, def }) => {
  await page.viewport(width, height);
  document.body.style.setProperty("--safe-bottom", hints);
  show(def);
  await button("So geht's").click();
  await expect.element(button("Verstanden")).toBeInViewport({ ratio: 1 });
  const [lastLine, confirm] = [page.getByText(/^Tastatur:/), button("Verstanden")].map((part) =>
    part.element().getBoundingClientRect(),
  );
  document.body.style.removeProperty("--safe-bottom");
  expect(confirm.top).toBeGreaterThan(lastLine.bottom);
});

it.each([
  [844, 390],
  [900, 506],
])("brings the way back to all games out from under a controller's hints at %i × %i", async (width, height) => {
  await page.viewport(width, height);
  document.body.style.setProperty("--safe-bottom", "60px");
  show();
  await expect.element(button("Start")).toHaveFocus();
  press("down");
  press("right");
  await expect.element(button("Spielauswahl")).toHaveFocus();
  await expect
    .poll(() => button("Spielauswahl").element().getBoundingClientRect().bottom)
    .toBeLessThanOrEqual(height - 60);
  document.body.style.removeProperty("--safe-bottom");
});

it("shows buttons to riders with a controller, and keys to those without", async () => {
  const shown = new Set<string>();
  const watched = (made: GameSession): GameSession =>
    Object.assign(Object.create(made) as GameSession, {
      draw(_ctx: CanvasRenderingContext2D, { device }: GameView) {
        shown.add(device);
      },
    });
  show({ ...game, preview: (cfg) => watched(tinyGame.preview(cfg)) });
  await expect.poll(() => [...shown]).toEqual(["buttons"]);
  await trainerHub.removeController(controller);
  await expect.poll(() => [...shown]).toEqual(["buttons", "keys"]);
});

it("keeps what is written over the game readable before snow", async () => {
  await page.viewport(1024, 768);
  show();
  const stage = document.querySelector<HTMLElement>(".g-stage")!;
  stage.style.background = "white";
  for (const picture of stage.querySelectorAll<HTMLElement>(".g-still, canvas")) picture.style.display = "none";
  await Promise.all(document.getAnimations().map(({ finished }) => finished));
  const picture = Object.assign(new Image(), {
    src: `data:image/png;base64,${await page.screenshot({ element: page.getByText(/^FTP \d+ W$/), save: false })}`,
  });
  await picture.decode();
  const ctx = new OffscreenCanvas(picture.width, picture.height).getContext("2d")!;
  ctx.drawImage(picture, 0, 0);
  const { data } = ctx.getImageData(0, 0, picture.width, picture.height);
  const green = data.filter((_, i) => i % 4 === 1);
  expect(green.reduce((sum, value) => sum + value, 0) / green.length).toBeLessThan(190);
});
