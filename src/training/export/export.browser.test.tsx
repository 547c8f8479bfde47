import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { afterEach, beforeAll, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { ConfirmDialog } from "../../ui/ConfirmDialog";
import { runBackHandlers } from "../../ui/navigation/backStack";
import "../../ui/styles/index.css";
import { routeList } from "../../world/routes/routeList";
import { analyzeRide } from "../analysis/rideAnalysis";
import { summarizeRide } from "../record/samples";
import type { RideSample } from "../records";
import { canShareFiles, copyText, saveOrShareFile, type TarnwellFiles } from "./handOff";
import { canvasToPng, drawShareImage, ellipsizeText } from "./shareImage";
import { writeTcx } from "./tcx";

// Texts are measured below, and the system's own font is wider than the program's.
beforeAll(async () => {
  await Promise.all([...document.fonts].map((face) => face.load()));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const rideOf = (seconds: number, more: Partial<RideSample> = {}) =>
  summarizeRide(
    { id: "1", kind: "world", title: "", routeId: "domrunde", startedAt: 0, ftpW: 240 },
    Array.from({ length: seconds }, (_, s) => ({
      xM: s,
      zM: s,
      s,
      powerW: 200,
      cadenceRpm: 90,
      heartRateBpm: 140,
      speedMs: 8,
      distanceM: s * 8,
      gradePct: 0,
      altM: 0,
      gear: 1,
      ...more,
    })),
  );

/** Order of the elements in the format's schema. */
const published: Record<string, string[]> = {
  Activity: ["Id", "Lap", "Notes", "Training", "Creator", "Extensions"],
  Lap: [
    "TotalTimeSeconds",
    "DistanceMeters",
    "MaximumSpeed",
    "Calories",
    "AverageHeartRateBpm",
    "MaximumHeartRateBpm",
    "Intensity",
    "Cadence",
    "TriggerMethod",
    "Track",
    "Notes",
    "Extensions",
  ],
  Trackpoint: [
    "Time",
    "Position",
    "AltitudeMeters",
    "DistanceMeters",
    "HeartRateBpm",
    "Cadence",
    "SensorState",
    "Extensions",
  ],
  Creator: ["Name", "UnitId", "ProductID", "Version"],
  TPX: ["Speed", "RunCadence", "Watts"],
  LX: ["AvgSpeed", "MaxBikeCadence", "AvgRunCadence", "MaxRunCadence", "Steps", "AvgWatts", "MaxWatts"],
};

it("writes a TCX file that other programs can parse, in the published order", () => {
  const file = new DOMParser().parseFromString(writeTcx(rideOf(3), { notes: "<b>&\f" }), "application/xml");
  expect(file.querySelector("parsererror")).toBeNull();
  expect(file.querySelector("Notes")?.textContent).toBe("<b>&");
  for (const [name, order] of Object.entries(published)) {
    const element = file.getElementsByTagNameNS("*", name)[0];
    const children = [...element.children].map(({ localName }) => localName);
    expect(children).toEqual(order.filter((child) => children.includes(child)));
    expect(children.length).toBeGreaterThan(1);
  }
});

it("draws the picture of any ride, also of one without a second", async () => {
  for (const seconds of [0, 1, 900]) {
    const ride = rideOf(seconds, { heartRateBpm: null });
    const picture = drawShareImage(
      ride,
      analyzeRide(ride, 0),
      "Ein sehr langer Titel, der auf kein Bild der Welt passt",
      [5],
    );
    const png = await canvasToPng(picture);
    expect([picture.width, picture.height, String.fromCharCode(...png.subarray(1, 4))]).toEqual([1080, 1350, "PNG"]);
  }
  const context = document.createElement("canvas").getContext("2d")!;
  context.font = "20px sans-serif";
  const short = ellipsizeText(context, "Rund um den See", 90);
  expect(short).toMatch(/^Rund.*[^ ]\.\.\.$/);
  expect(context.measureText(short).width).toBeLessThanOrEqual(90);
});

it.each([
  { time: "1:00:00", seconds: 3600 },
  { time: "10:00:00", seconds: 36_000 },
])("keeps the figures on the picture apart when a ride takes $time", ({ time, seconds }) => {
  const lines = new Map<number, { text: string; left: number; right: number }[]>();
  vi.spyOn(CanvasRenderingContext2D.prototype, "fillText").mockImplementation(function (
    this: CanvasRenderingContext2D,
    text,
    x,
    y,
  ) {
    if (this.textAlign === "left")
      lines.set(y, [...(lines.get(y) ?? []), { text, left: x, right: x + this.measureText(text).width }]);
  });
  const ride = rideOf(seconds);
  drawShareImage(ride, analyzeRide(ride, 240), "Titel", []);
  expect([...lines.values()].flat().map(({ text }) => text)).toContain(time);
  for (const line of lines.values())
    for (const [i, { right }] of line.entries()) expect(right).toBeLessThan(line[i + 1]?.left ?? 1080);
});

it("writes the titles of all routes whole on the picture, and cuts only what would become too small", () => {
  const titles: { text: string; size: number }[] = [];
  vi.spyOn(CanvasRenderingContext2D.prototype, "fillText").mockImplementation(function (
    this: CanvasRenderingContext2D,
    text,
    _,
    y,
  ) {
    if (y === 200) titles.push({ text, size: parseFloat(this.font.replace(/^\S+ /, "")) });
  });
  const ride = rideOf(1);
  const draw = (title: string) => {
    drawShareImage(ride, analyzeRide(ride, 240), title, []);
    return titles.pop()!;
  };
  for (const { name } of routeList) {
    const title = `Nachmittagsrunde: ${name()}`;
    expect(draw(title).text).toBe(title);
  }
  expect(draw("Titel")).toEqual({ text: "Titel", size: 64 });
  expect(draw("Ein sehr langer Titel, der auf kein Bild der Welt passt")).toEqual({
    text: expect.stringMatching(/^Ein sehr .*\.\.\.$/),
    size: 44,
  });
});

it("hands a file over as the device allows", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const downloads: HTMLAnchorElement[] = [];
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (this: HTMLAnchorElement) {
    downloads.push(this);
  });
  expect(await saveOrShareFile("a.fit", "x/y", new Uint8Array([1]))).toBe("saved");
  expect(await saveOrShareFile("b.fit", "x/y", "text", "share")).toBe("saved");
  expect(downloads.map(({ download }) => download)).toEqual(["a.fit", "b.fit"]);
  // Browsers may read the file only after asking where to save it.
  vi.advanceTimersByTime(20_000);
  expect(await (await fetch(downloads[1].href)).text()).toBe("text");

  const share = vi.fn<(sheet: ShareData) => Promise<void>>(async () => {});
  Object.assign(navigator, { share, canShare: () => true });
  expect([canShareFiles(), await saveOrShareFile("c.fit", "x/y", "text", "share")]).toEqual([true, "shared"]);
  expect(share.mock.calls[0][0].files?.[0].name).toBe("c.fit");
  share.mockRejectedValueOnce(new DOMException("", "AbortError"));
  expect(await saveOrShareFile("c.fit", "x/y", "text", "share")).toBe("cancelled");
  Object.assign(navigator, { share: undefined, canShare: undefined });
  expect(downloads).toHaveLength(2);

  const files = {
    save: vi.fn<TarnwellFiles["save"]>(async () => ({ saved: false })),
    share: vi.fn<TarnwellFiles["share"]>(async () => ({ shared: true })),
  };
  expect([
    await saveOrShareFile("ü.tcx", "x/y", "ü", "save", files),
    await saveOrShareFile("ü.tcx", "x/y", "ü", "share", files),
  ]).toEqual(["cancelled", "shared"]);
  expect(files.share).toHaveBeenCalledWith({ name: "ü.tcx", mime: "x/y", data: "w7w=", title: "ü.tcx" });
});

it("copies without a clipboard, and leaves nothing behind", async () => {
  vi.spyOn(navigator.clipboard, "writeText").mockRejectedValue(new DOMException("", "NotAllowedError"));
  const copy = vi
    .spyOn(document, "execCommand")
    .mockImplementation(() => (document.activeElement as HTMLTextAreaElement).value === "Titel");
  const before = document.body.childElementCount;
  expect([await copyText("Titel"), document.body.childElementCount]).toEqual([true, before]);
  copy.mockImplementation(() => {
    throw new Error("refused");
  });
  expect(await copyText("Titel")).toBe(false);
});

it("asks before something is lost, and lets a step back cancel", async () => {
  const answers: string[] = [];
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  flushSync(() =>
    root.render(
      <ConfirmDialog
        title="Fahrt löschen?"
        text="Endgültig."
        confirm="Löschen"
        onConfirm={() => answers.push("yes")}
        onCancel={() => answers.push("no")}
      />,
    ),
  );
  await expect.poll(() => document.activeElement).toBe(host.querySelector("button"));
  expect(runBackHandlers()).toBe(true);
  await userEvent.click(host.querySelector(".primary")!);
  root.unmount();
  host.remove();
  expect([answers, runBackHandlers()]).toEqual([["no", "yes"], false]);
});
