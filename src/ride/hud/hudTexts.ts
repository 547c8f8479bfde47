import { clamp, roundTo } from "../../core/numbers";
import { formatNumber } from "../../i18n/format";
import { translate, translateFormat, type TextKey } from "../../i18n/translate";
import type { ForkOption, TurnInfo } from "../../world/records";
import type { Climb } from "./climbs";

export const kmText = (metres: number): string => formatNumber(metres / 1000, metres < 10_000 ? 2 : 1);

/** Rounds a distance as riders need it: to 10 m below 200 m, to 50 m beyond. */
export const shownM = (metres: number): number =>
  metres < 200 ? Math.max(10, roundTo(metres, 10)) : roundTo(metres, 50);

/**
 * Describes the next climb, or what is left of the current one. Without any, tells the trainer's grade if it differs
 * from the road's.
 */
export function gradeNote(climb: Climb | null, gradePct: number, trainerGradePct: number): string {
  if (climb && climb.inM <= 0) return translateFormat("noch {m} m", { m: formatNumber(shownM(climb.lenM)) });
  if (climb && climb.inM >= 1000)
    return translateFormat("{g} % in {km} km", {
      g: formatNumber(climb.pct, 1),
      km: formatNumber(climb.inM / 1000, 1),
    });
  if (climb)
    return translateFormat("{g} % in {m} m", { g: formatNumber(climb.pct, 1), m: formatNumber(shownM(climb.inM)) });
  return Math.abs(trainerGradePct - gradePct) > 0.05
    ? translateFormat("Trainer {g} %", { g: formatNumber(trainerGradePct, 1) })
    : "";
}

const seenFromM = 180;

/** Null while the bend is too far away to matter. */
export function turnText({ inM, dir, sharp }: TurnInfo): { label: string; m: number } | null {
  if (inM > seenFromM) return null;
  return {
    label: translate(sharp ? "Kehre" : dir > 0 ? "Rechtskurve" : "Linkskurve"),
    m: Math.max(10, roundTo(inM, 10)),
  };
}

/** An arrow that bends as the road does, in a box of 60 × 70. */
export function turnGlyph({ dir, angleDeg }: TurnInfo): { way: string; head: string } {
  const radius = 15;
  const x0 = dir > 0 ? 18 : 42;
  const angle = (clamp(angleDeg, 40, 160) * Math.PI) / 180;
  const [x, y] = [x0 + dir * radius * (1 - Math.cos(angle)), 44 - radius * Math.sin(angle)];
  // The arrow's head points along the tangent at the end of the arc.
  const [alongX, alongY] = [dir * Math.sin(angle), -Math.cos(angle)];
  const corner = (along: number, across: number) =>
    `${(x + alongX * along - alongY * across).toFixed(1)} ${(y + alongY * along + alongX * across).toFixed(1)}`;
  return {
    way: `M${x0} 66V44A${radius} ${radius} 0 0 ${dir > 0 ? 1 : 0} ${x.toFixed(1)} ${y.toFixed(1)}`,
    head: `M${corner(9, 0)}L${corner(0, 6)}L${corner(0, -6)}Z`,
  };
}

const wayNames: Readonly<Record<ForkOption["kind"], TextKey>> = {
  main: "Hauptstrecke",
  short: "Abkürzung",
  loop: "Schleife",
  climb: "Bergvariante",
};

export function forkTexts({ kind, deltaM, climbM }: ForkOption): { name: string; length: string; climb: string } {
  const tenths = Math.round(deltaM / 100) + 0;
  const sign = tenths === 0 ? "" : tenths > 0 ? "+" : "-";
  return {
    name: translate(wayNames[kind]),
    length: kind === "main" ? "" : `${sign}${formatNumber(Math.abs(tenths) / 10, 1)} km`,
    climb: climbM < 5 ? "" : translateFormat("{m} Hm", { m: formatNumber(climbM) }),
  };
}
