import { clamp } from "../../core/numbers";
import type { RoutePath } from "../../world/records";
import { gradeTone } from "./climbs";

export const near = { width: 400, height: 60, backM: 250, aheadM: 1750, steps: 64 } as const;
export const nearSpanM = near.backM + near.aheadM;
/** Horizontal place of the rider in the near profile. */
export const nearSelfX = (near.backM / nearSpanM) * near.width;
export const overview = { width: 400, height: 16, columns: 160 } as const;

export interface NearProfile {
  line: string;
  /** Easy grades first, so that steep ones lie on top. */
  fills: readonly { tone: number; path: string }[];
  selfY: number;
}

/** The road from a little behind the rider to well ahead, coloured by its grade. */
export function nearProfile(route: RoutePath, atM: number, endM: number): NearProfile {
  const stepM = nearSpanM / near.steps;
  const altAt = (m: number) => route.altAt(route.wrap(clamp(m, 0, endM)));
  const alts = Array.from({ length: near.steps + 1 }, (_, k) => {
    const m = atM - near.backM + k * stepM;
    return m < 0 || m > endM ? null : altAt(m);
  });
  const known = alts.filter((alt) => alt !== null);
  const [low, high] = known.length > 0 ? [Math.min(...known), Math.max(...known)] : [0, 1];
  const middle = (low + high) / 2;
  const half = Math.max(5, (high - low) / 2) * 1.12;
  const y = (alt: number) => 3 + (1 - (alt - (middle - half)) / (2 * half)) * 56;

  const fills: string[] = [];
  let line = "";
  for (let k = 0; k < near.steps; k++) {
    const [from, to] = [alts[k], alts[k + 1]];
    if (from === null || to === null) continue;
    const [x1, x2] = [k, k + 1].map((i) => ((i / near.steps) * near.width).toFixed(1));
    const [y1, y2] = [from, to].map((alt) => y(alt).toFixed(1));
    const tone = gradeTone(((to - from) / stepM) * 100);
    fills[tone] = `${fills[tone] ?? ""}M${x1} ${near.height}V${y1}L${x2} ${y2}V${near.height}Z`;
    line += `${line === "" || alts[k - 1] === null ? `M${x1} ${y1}` : ""}L${x2} ${y2}`;
  }
  const isOnRoute = atM >= 0 && atM <= endM;
  return {
    line,
    fills: fills.flatMap((path, tone) => (path ? [{ tone, path }] : [])),
    selfY: y(isOnRoute ? altAt(atM) : middle),
  };
}

/** Outline of the whole ride's elevation, as an SVG path. */
export function overviewPath(route: RoutePath, totalM: number): string {
  if (!(totalM > 0)) return "";
  const { width, height, columns } = overview;
  const tops = Array.from({ length: columns + 1 }, (_, k) =>
    Math.max(
      ...[0, 1, 2, 3].map((j) => route.altAt(route.wrap(clamp(((k + j / 4 - 0.5) * totalM) / columns, 0, totalM)))),
    ),
  );
  const low = Math.min(...tops);
  const range = Math.max(20, Math.max(...tops) - low);
  const points = tops.map(
    (alt, k) => `L${((k / columns) * width).toFixed(1)} ${(height - 1 - ((alt - low) / range) * 14).toFixed(1)}`,
  );
  return `M0 ${height}${points.join("")}L${width} ${height}Z`;
}
