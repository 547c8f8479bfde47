import type { Area } from "./tagPlaces";

/** Parts of the display that riders read, or will in a moment. */
const read = [
  ".w-hud :is(.w-panel, .w-gap, .w-turn, .w-fork-title, .w-fork-card)",
  ".w-nearby",
  ".w-hud-side > *",
  ".w-toast",
  ".w-safe",
  ".moment",
  ".rx-line",
  ".rx-feed > *",
  ".rx-actions",
  ".rx-erg",
  ".rx-picker",
].join();
/** Size of the display's letters in a window of 1280 × 720. */
const usualEmPx = 17.28;

/** Where the display beside the host lies over the picture. */
export function collectHudRects(host: HTMLElement): Area[] {
  const from = host.getBoundingClientRect();
  const areas: Area[] = [];
  for (const part of host.parentElement?.querySelectorAll(read) ?? []) {
    const { left, top, right, bottom, width, height } = part.getBoundingClientRect();
    if (width < 1 || height < 1) continue;
    const { visibility, opacity } = getComputedStyle(part);
    if (visibility !== "visible" || Number(opacity) < 0.1) continue;
    areas.push({ left: left - from.left, top: top - from.top, right: right - from.left, bottom: bottom - from.top });
  }
  return areas;
}

/** How much larger than usual the display is, as it grows with the window. Never below 1: small screens are near. */
export function displayGrowth(host: HTMLElement): number {
  const display = host.parentElement?.querySelector(".w-hud");
  return display ? Math.max(1, Number.parseFloat(getComputedStyle(display).fontSize) / usualEmPx) : 1;
}
