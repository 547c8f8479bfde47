import { WebGLRenderer } from "three";
import { realTimes, realWeathers, type WorldTime, type WorldWeather } from "../../../core/settings";
import type { QualityLevel } from "../../quality/tiers";
import type { ThemeId } from "../../records";
import { themeIds, themePresets } from "../../routes/themes";
import { drawPlain, type View } from "./plainScene";

const query = new URLSearchParams(location.search);
const text = (name: string, usual: string) => query.get(name) ?? usual;
const number = (name: string, usual: number) => Number(query.get(name) ?? usual);

const usual: View = {
  theme: themePresets[text("theme", "lake") as ThemeId],
  time: text("time", "auto") as WorldTime,
  weather: text("weather", "auto") as WorldWeather,
  quality: number("quality", 2) as QualityLevel,
  turn: number("turn", 35),
  pitch: number("pitch", 8),
  fov: number("fov", 62),
  heightM: number("height", 2.5),
  city: query.has("city"),
  computed: query.has("computed"),
  post: query.has("post"),
};

const sheets: Record<string, View[][]> = {
  one: [[usual]],
  /** Snow is shown in the winter theme, as it falls nowhere else. */
  weathers: realTimes.map((time) =>
    realWeathers.map((weather) => ({
      ...usual,
      theme: weather === "snow" ? themePresets.winter : usual.theme,
      time,
      weather,
    })),
  ),
  themes: [0, 4].map((from) => themeIds.slice(from, from + 4).map((id) => ({ ...usual, theme: themePresets[id] }))),
  hours: (["morning", "evening", "dusk", "night"] as const).map((time) =>
    [0, 60, 180].map((turn) => ({ ...usual, time, turn })),
  ),
  around: [0, 180].map((away) => [0, 60, 120].map((turn) => ({ ...usual, turn: turn + away }))),
};

const rows = sheets[text("sheet", "one")];
const [width, height] = [Math.floor(innerWidth / rows[0].length), Math.floor(innerHeight / rows.length)];
const sheet = Object.assign(document.createElement("canvas"), { width: innerWidth, height: innerHeight });
document.body.append(sheet);
const renderer = new WebGLRenderer({ antialias: true });
renderer.setSize(width, height);
for (const [row, views] of rows.entries()) {
  for (const [column, view] of views.entries()) {
    await drawPlain(renderer, view);
    sheet.getContext("2d")!.drawImage(renderer.domElement, column * width, row * height);
  }
}
renderer.dispose();
document.title = "ready";
