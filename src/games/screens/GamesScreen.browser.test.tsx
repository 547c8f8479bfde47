import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { FakeTrainer } from "../../../tests/tools/fakeDrivers";
import { watchLeftovers } from "../../../tests/tools/leftovers";
import { tinyGame } from "../../../tests/tools/tinyGame";
import { trainerHub } from "../../core/trainerHub";
import { setLanguage } from "../../i18n/translate";
import type { GameDefinition, GameSession } from "../records";
import { GamesScreen } from "./GamesScreen";
import { GameTile } from "./GameTile";
import "../../ui/styles/index.css";

let root: Root;
const onExit = vi.fn<() => void>();
const tile = (name: string) => page.getByRole("button", { name: new RegExp(`^${name}`) });
const preview = () => document.querySelector(".g-thumb canvas[data-drawn]");

beforeEach(() => {
  setLanguage("de");
  localStorage.clear();
  root = createRoot(document.body.appendChild(Object.assign(document.createElement("div"), { id: "root" })));
  onExit.mockClear();
});
afterEach(async () => {
  flushSync(() => root.unmount());
  document.body.replaceChildren();
  setLanguage("system");
  trainerHub.setTrainer(null);
  for (const controller of trainerHub.controllers) await trainerHub.removeController(controller);
});

it("shows what riders have reached in each game, and comes back to the one they left", async () => {
  localStorage.setItem(
    "quenmark.games.scores.v1",
    JSON.stringify({
      sprint: [{ score: 1234, at: 1, diff: "easy", stars: 2 }],
      beat: [{ score: 7, at: 1, diff: "hard" }],
    }),
  );
  flushSync(() => root.render(<GamesScreen onExit={onExit} />));
  const told = [...document.querySelectorAll(".g-tile")].map((one) => [
    one.querySelector(".g-new")?.textContent,
    one.querySelector(".g-tile-best")?.textContent,
    one.querySelectorAll(".g-stars .lit").length,
  ]);
  expect(told).toEqual([
    ["Neu", undefined, 0],
    [undefined, "Bestwert 1.234", 2],
    [undefined, "Bestwert 7", 0],
    ["Neu", undefined, 0],
  ]);
  await expect.element(tile("Ruvavaz")).toHaveFocus();
  // The preview's backdrop is painted a little in each frame.
  await expect.poll(preview).not.toBeNull();

  await tile("Dudivide").click();
  await page.getByRole("button", { name: "Spielauswahl" }).click();
  await expect.element(tile("Dudivide")).toHaveFocus();
  await page.getByRole("button", { name: "Zurück" }).click();
  expect(onExit).toHaveBeenCalledOnce();
});

it("shows its previews each time, and leaves nothing of them behind", async () => {
  const visit = async () => {
    flushSync(() => root.render(<GamesScreen onExit={onExit} />));
    await expect.poll(preview).not.toBeNull();
    flushSync(() => root.render(null));
  };
  // The first visit doesn't count, because React's own listeners stay.
  await visit();
  const leftovers = watchLeftovers();
  try {
    await visit();
    await expect.poll(() => leftovers.count()).toBe(0);
  } finally {
    leftovers.dispose();
  }
});

it("offers a simulator until a trainer is connected", async () => {
  const trainer = new FakeTrainer();
  trainer.become("reconnecting");
  trainerHub.setTrainer(trainer);
  flushSync(() => root.render(<GamesScreen onExit={onExit} />));
  const offer = page.getByRole("button", { name: "Ohne Rad testen" });
  await offer.click();
  await expect.element(page.getByText(/^Simulator verbunden/)).toBeVisible();
  await expect.element(offer).not.toBeInTheDocument();
  expect([trainerHub.trainer?.kind, trainerHub.controllers.length]).toEqual(["sim", 2]);
});

const fail = () => {
  throw new Error("no picture");
};
const spoiled = (made: GameSession): GameSession => Object.assign(Object.create(made) as GameSession, { draw: fail });
it.each<{ when: string; opens: GameDefinition["preview"] }>([
  { when: "opened", opens: fail },
  { when: "drawn", opens: (cfg) => spoiled(tinyGame.preview(cfg)) },
])("keeps the tile of a game whose preview fails as it is $when", async ({ opens }) => {
  const complain = vi.spyOn(console, "error").mockImplementation(() => {});
  const onPick = vi.fn<(id: string) => void>();
  const def = { ...tinyGame, preview: opens };
  flushSync(() =>
    root.render(
      <GameTile def={def} best={null} theme="" index={0} isHighlighted onHighlight={() => {}} onPick={onPick} />,
    ),
  );
  await expect.poll(() => complain.mock.calls.filter(([text]) => text === "Vorschau flight:")).toHaveLength(1);
  complain.mockRestore();
  expect(document.querySelector("canvas")).toBeNull();
  await userEvent.click(tile("Torfahrt"));
  expect(onPick).toHaveBeenCalledWith("flight");
});
