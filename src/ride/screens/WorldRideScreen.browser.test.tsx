import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { FastRide } from "../../../tests/tools/fastRide";
import { trainerHub } from "../../core/trainerHub";
import { setLanguage } from "../../i18n/translate";
import { installNavigation } from "../../ui/navigation/navigation";
import { loadWorldSelection } from "../session/worldSelection";
import { difficultyLevel } from "./routeFacts";
import { WorldRideScreen } from "./WorldRideScreen";
import "../../ui/styles/index.css";
import "../../ui/popups/popups.css";

const key = "quenmark.world.select.v1";
const usual = { routeId: "spiegelsee", laps: 1, bots: 4, ghost: true, rings: false, quality: "auto" };

let root: Root;
let exits: number;
let ride: FastRide;
let stopNavigation: () => void;

beforeEach(async () => {
  setLanguage("de");
  localStorage.removeItem(key);
  await page.viewport(1280, 800);
  const host = document.body.appendChild(document.createElement("div"));
  host.id = "root";
  root = createRoot(host);
  exits = 0;
  ride = new FastRide();
  stopNavigation = installNavigation();
});

afterEach(async () => {
  root.unmount();
  stopNavigation();
  document.body.replaceChildren();
  document.documentElement.classList.remove("nav-hints-on");
  trainerHub.setTrainer(null);
  for (const one of trainerHub.controllers) await trainerHub.removeController(one);
  localStorage.removeItem(key);
  setLanguage("system");
  await page.viewport(414, 896);
});

const show = () =>
  root.render(
    <WorldRideScreen
      parts={ride.parts}
      onExit={() => {
        exits++;
      }}
    />,
  );
const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
const choice = (group: string, name: string) =>
  page.getByRole("group", { name: group, exact: true }).getByRole("button", { name, exact: true });

describe("the stored choice", () => {
  it.each([
    { stored: null, read: usual },
    { stored: "{", read: usual },
    { stored: "[1]", read: usual },
    {
      stored: JSON.stringify({ routeId: "gone", laps: 2.4, bots: 9, ghost: "yes", rings: 1, quality: 2 }),
      read: { ...usual, laps: 2 },
    },
    {
      stored: JSON.stringify({ routeId: "weitblick", laps: 2, bots: 3, ghost: false, rings: true }),
      read: { routeId: "weitblick", laps: 1, bots: 3, ghost: false, rings: true, quality: "auto" },
    },
  ])("$stored is repaired", ({ stored, read }) => {
    if (stored !== null) localStorage.setItem(key, stored);
    expect(loadWorldSelection()).toEqual(read);
  });
});

it.each([
  [24_000, 240, "easy"],
  [28_000, 300, "medium"],
  [60_000, 660, "hard"],
] as const)("%d m with %d m of climbing are %s", (lengthM, ascentM, level) => {
  expect(difficultyLevel(lengthM, ascentM)).toBe(level);
});

it("keeps what was chosen, and offers only the laps that a route has", async () => {
  show();
  await expect.element(button("Losfahren")).toHaveFocus();
  const names = [...document.querySelectorAll(".rs-card b")].map(({ textContent }) => textContent);
  expect([names.length, names[0], names.at(-1)]).toEqual([9, "Domrunde", "Weitblickrunde"]);
  await choice("Runden", "2").click();
  await expect.element(page.getByText("2 Runden")).toBeVisible();
  await choice("Begleiter", "8").click();
  await choice("Sammelringe", "An").click();
  expect(loadWorldSelection()).toMatchObject({ laps: 2, bots: 8, rings: true });
  await button(/^Felder/).click();
  expect(loadWorldSelection()).toMatchObject({ routeId: "weitblick", laps: 1, bots: 8 });
  const { miniMap } = trainerHub.settings;
  await choice("Minikarte", miniMap ? "Aus" : "An").click();
  expect(trainerHub.settings.miniMap).toBe(!miniMap);
  trainerHub.applySettings({ ...trainerHub.settings, miniMap });
});

it.each([
  [1272, 597],
  [1024, 768],
])("leads a mouse without a sideways wheel to every route at %d × %d", async (width, height) => {
  // At these sizes, the cards stand in a row.
  await page.viewport(width, height);
  show();
  await expect.element(button("Losfahren")).toBeVisible();
  const cards = [...document.querySelectorAll<HTMLElement>(".rs-card")];
  const press = (card: HTMLElement, detail: number) =>
    card.dispatchEvent(new PointerEvent("click", { bubbles: true, pointerType: "mouse", detail }));
  const isInSight = (card: HTMLElement) => card.getBoundingClientRect().left < innerWidth - 50;
  expect(isInSight(cards.at(-1)!)).toBe(false);
  for (const [i, card] of cards.entries()) {
    await expect.poll(() => isInSight(card), { message: `card ${i}` }).toBe(true);
    press(card, 1);
  }
  // The second press of a double click must not choose the card that has moved there.
  press(cards[0], 2);
  await expect.element(page.getByRole("heading", { name: "Weitblickrunde", exact: true })).toBeVisible();
});

it.each([
  { place: "above the hints on a small screen", height: 720, hints: true },
  { place: "in a laptop's window", height: 600, hints: false },
])("shows all about each route $place", async ({ height, hints }) => {
  await page.viewport(1280, height);
  document.documentElement.classList.toggle("nav-hints-on", hints);
  show();
  await expect.element(button("Losfahren")).toHaveFocus();
  for (const card of document.querySelectorAll<HTMLElement>(".rs-card")) {
    card.click();
    const name = card.querySelector("b")!.textContent;
    await expect.element(page.getByRole("heading", { name, exact: true })).toBeVisible();
    const summary = document.querySelector(".rs-summary")!;
    // Until the fonts are there, the words are wider.
    await expect.poll(() => summary.scrollHeight - summary.clientHeight, { message: name }).toBe(0);
  }
});

it.each(["Runden", "Begleiter", "Geist", "Sammelringe"])(
  "leads from the row %s to the start, and back to the choices",
  async (row) => {
    await page.viewport(1280, 720);
    show();
    await expect.element(button("Losfahren")).toHaveFocus();
    const options = await page.getByRole("group", { name: row, exact: true }).findElement();
    options.scrollIntoView({ block: "start", behavior: "instant" });
    scrollBy({ top: -100, behavior: "instant" });
    options.querySelector<HTMLElement>("button:last-child")!.focus({ preventScroll: true });
    await userEvent.keyboard("{ArrowRight}{ArrowRight}");
    await expect.element(button("Losfahren")).toHaveFocus();
    await userEvent.keyboard("{ArrowLeft}{ArrowLeft}");
    expect(document.activeElement!.closest(".rs-aside")).toBeNull();
  },
);

it("connects simulated devices, rides, rides again, and comes back to the choice", async () => {
  show();
  await button("Ohne Rad testen").click();
  await expect.element(button("Ohne Rad testen")).not.toBeInTheDocument();
  expect([trainerHub.trainer?.kind, trainerHub.controllers.length]).toEqual(["sim", 2]);
  await userEvent.click(button("Losfahren"));
  // While all cores are busy, the land of the first ride takes half a minute.
  await expect
    .poll(
      () => {
        ride.pass(1);
        return ride.view?.frames ?? 0;
      },
      { timeout: 300_000 },
    )
    .toBeGreaterThan(0);
  ride.pass(10);
  const first = ride.view;
  await userEvent.keyboard("{Escape}");
  await button("Beenden und speichern").click();
  await button("Nochmal").click();
  await expect.poll(() => ride.view !== first && first!.disposed).toBe(true);
  await expect
    .poll(() => {
      ride.pass(1);
      return ride.view!.frames;
    })
    .toBeGreaterThan(0);
  await userEvent.keyboard("{Escape}");
  await button("Verwerfen").click();
  await expect.element(button("Losfahren")).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  expect(exits).toBe(1);
});
