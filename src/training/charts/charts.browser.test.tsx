import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { setLanguage } from "../../i18n/translate";
import "../../ui/styles/index.css";
import type { WorkoutStep } from "../records";
import { FitnessChart } from "./FitnessChart";
import { LineChart } from "./LineChart";
import { PowerCurve } from "./PowerCurve";
import { SeriesPanels } from "./SeriesPanels";
import { themeColors } from "./themeColors";
import { WeekBars } from "./WeekBars";
import { WorkoutChart } from "./WorkoutChart";

let host: HTMLElement;
let root: Root;
const show = (chart: React.ReactNode) => flushSync(() => root.render(chart));

beforeEach(() => {
  host = document.body.appendChild(document.createElement("div"));
  host.style.width = "600px";
  root = createRoot(host);
  setLanguage("de");
});
afterEach(() => {
  root.unmount();
  host.remove();
  setLanguage("system");
  delete document.documentElement.dataset.theme;
});

it("draws five hours with 400 points, and a workout's trace with 600", () => {
  const steps: WorkoutStep[] = [{ kind: "steady", durS: 18_000, from: 0.7, to: 0.7 }];
  show(
    <>
      <LineChart series="power" values={Array.from({ length: 18_000 }, (_, s) => s % 300)} />
      <WorkoutChart steps={steps} trace={Array.from({ length: 18_000 }, (_, s) => [s, 9])} />
    </>,
  );
  const line = host.querySelector(".curve")!.getAttribute("d")!;
  const trace = host.querySelector("polyline")!.getAttribute("points")!.split(" ");
  expect([line.match(/[ML]/g)?.length, trace.length]).toEqual([400, 600]);
  // A power above the chart's top is drawn along its edge.
  expect(trace[0]).toBe("0.0,0.0");
});

it("draws nothing as ridden where the rider skipped", () => {
  const steps: WorkoutStep[] = [{ kind: "steady", durS: 1200, from: 0.7, to: 0.7 }];
  show(
    <WorkoutChart steps={steps} position={620} trace={[0, 1, 2, 600, 601, 602].map((positionS) => [positionS, 0.7])} />,
  );
  const lines = [...host.querySelectorAll(".trace")].map((line) =>
    line.getAttribute("points")!.split(" ").map(Number.parseFloat),
  );
  const skipped = [...host.querySelectorAll(".skipped")].map((part) => [
    part.getAttribute("x"),
    part.getAttribute("width"),
  ]);
  expect({ lines, skipped }).toEqual({
    lines: [
      [0, 1, 2],
      [600, 601, 602],
    ],
    skipped: [
      ["2", "598"],
      ["602", "18"],
    ],
  });
});

it("reads all panels at the pointer, and their means without it", async () => {
  const values = Array.from({ length: 101 }, (_, s) => s);
  show(
    <SeriesPanels
      durationS={101}
      list={[
        { label: "Leistung", series: "power", unit: "W", values },
        { label: "Puls", series: "heart", unit: "bpm", values: values.map(() => null) },
      ]}
    />,
  );
  const texts = () => [...host.querySelectorAll(".chart-value")].map(({ textContent }) => textContent);
  expect(texts()).toEqual(["Ø 50 · max 100 W", "-"]);
  await userEvent.hover(host.querySelector(".chart-plot")!);
  await expect.poll(texts).toEqual(["0:50\u200250 W", "0:50\u2002- bpm"]);
});

it("names five minutes until the pointer chooses", () => {
  show(<PowerCurve watts={{ 5: 800 }} />);
  expect(host.querySelector(".chart-value")!.textContent).toBe("5 min: -");
  expect(host.querySelector(".chart-y")!.textContent).toBe("02505007501.000");
});

it("shows the newest weeks that have room", async () => {
  const chosen: number[] = [];
  const items = Array.from({ length: 52 }, (_, start) => ({ start, durationS: start * 600 }));
  show(
    <WeekBars
      items={items}
      selected={51}
      label={(start) => `${start}.12.`}
      name={(start) => `Woche ${start}`}
      onSelect={(start) => {
        chosen.push(start);
      }}
    />,
  );
  await expect.poll(() => host.querySelectorAll("button")).toHaveLength(13);
  const last = host.querySelector("button:last-child")!;
  expect([last.ariaPressed, last.ariaLabel, last.querySelector<HTMLElement>(".label")!.dataset.text]).toEqual([
    "true",
    "Woche 51: 8 h 30 min",
    "51.12.",
  ]);
  await userEvent.click(host.querySelector("button")!);
  expect(chosen).toEqual([39]);
});

it("draws no fitness of a single day", () => {
  show(<FitnessChart days={[{ day: 0, tss: 1, ctl: 1, atl: 1, tsb: 0 }]} />);
  expect(host.childElementCount).toBe(0);
});

it("reads the theme's colours, seven of them for the zones", () => {
  const seen = ["dark", "light"].map((theme) => {
    document.documentElement.dataset.theme = theme;
    return themeColors();
  });
  expect(seen.map(({ bg }) => bg)).toEqual(["rgb(6, 22, 29)", "rgb(234, 240, 239)"]);
  expect(new Set(seen.flatMap(({ zones }) => zones)).size).toBe(14);
  expect(seen[0].font).toContain("Archivo");
});
