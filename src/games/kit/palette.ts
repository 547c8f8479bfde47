import { clamp } from "../../core/numbers";

/** Colours of games and their displays. */
export const hudPalette = {
  orange: "#ff5a2e",
  orangeHi: "#ff8a5c",
  orangeDeep: "#d63b12",
  teal: "#2dd4bf",
  tealHi: "#8ff3e3",
  tealDeep: "#0e9f93",
  gold: "#ffc94a",
  violet: "#8b6cff",
  rose: "#ff4f7b",
  ink: "#0d121c",
  white: "#ffffff",
  hudBg: "rgba(9, 13, 22, 0.62)",
  hudLine: "rgba(255, 255, 255, 0.10)",
  hudText: "#f5f7fb",
  hudDim: "rgba(235, 240, 248, 0.72)",
  good: "#3ee08a",
  bad: "#ff5d5d",
} as const;

/** Colours of the racers by id; the rider is the first. */
export const playerColours = [hudPalette.orange, hudPalette.teal, hudPalette.violet, hudPalette.gold] as const;

function channels(hex: string): number[] {
  const digits = hex.slice(1);
  const full = digits.length === 3 ? digits.replace(/./g, "$&$&") : digits;
  return [0, 2, 4].map((at) => parseInt(full.slice(at, at + 2), 16));
}

export const hexToRgba = (hex: string, alpha: number): string =>
  `rgba(${channels(hex).join(",")},${clamp(alpha, 0, 1).toFixed(3)})`;

export function mixHex(a: string, b: string, t: number): string {
  const to = channels(b);
  return `#${channels(a)
    .map((from, i) =>
      Math.round(from + (to[i] - from) * t)
        .toString(16)
        .padStart(2, "0"),
    )
    .join("")}`;
}
