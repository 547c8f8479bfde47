import type { Vector3 } from "three";
import { smoothStep } from "../../../../core/easing";
import { fract } from "../../../../core/numbers";
import type { Steps } from "../../../../core/steps";
import { darker, lightness } from "../../kitColors";
import { at, barCentre, hoodPoint, moved, palette, steerAxis, steerNormal, steerPivot } from "../bikeGeometry";
import { type BikeColours, type DetailSpec, levelPick } from "../detail";
import type { PartBins } from "../partBins";
import { splinePoints } from "../paths";
import { sweepTube } from "../sweepTube";
import { tubeBetween } from "../tubes";
import { buildFork, buildStem } from "./buildFork";

type Sides = readonly [left: Vector3, right: Vector3];

/** Where hands hold the bar. */
export interface Grips {
  hood: Sides;
  drop: Sides;
  top: Sides;
}

const barPath = [
  [0.055, 0, 0],
  [0.12, 0, 0],
  [0.172, 0, 0.007],
  [0.2, 0, 0.034],
  [0.208, -0.012, 0.068],
  [0.21, -0.045, 0.086],
  [0.211, -0.088, 0.072],
  [0.212, -0.118, 0.032],
  [0.214, -0.127, -0.015],
  [0.219, -0.122, -0.058],
] as const;

const besideBar = (x: number, y: number, z: number) => at(x, y, z).add(barCentre);

/** Builds everything that turns with the bar, except for the wheel and its brake. */
export function* buildCockpit(bins: PartBins, colours: BikeColours, detail: DetailSpec): Steps<Grips> {
  const { hi } = detail;
  buildFork(bins, colours, detail);
  yield;
  buildStem(bins, detail);
  for (const s of [1, -1]) {
    yield;
    buildHalfBar(bins, colours, detail, s);
  }
  bins.add(
    "carbon",
    tubeBetween(
      besideBar(-0.06, 0, 0),
      besideBar(0.06, 0, 0),
      0.0159,
      0.0159,
      levelPick(detail, 5, 10, 18),
      palette.carbon,
      false,
    ),
  );
  for (const s of [1, -1]) {
    yield;
    buildHood(bins, colours, detail, s);
    if (hi) buildCable(bins, detail, s);
  }
  const both = (x: number, y: number, z: number): Sides => [besideBar(x, y, z), besideBar(-x, y, z)];
  return {
    hood: [hoodPoint.clone(), hoodPoint.clone().setX(-hoodPoint.x)],
    drop: both(0.214, -0.127, -0.012),
    top: both(0.12, 0, 0),
  };
}

function buildHalfBar(bins: PartBins, { tape }: BikeColours, detail: DetailSpec, s: number): void {
  const { hi, hd } = detail;
  const path = barPath.map(([x, y, z]) => besideBar(s * x, y, z));
  const radius = (away: number) =>
    away < 0.085 ? 0.0159 - 0.004 * smoothStep(0.04, 0.085, away) : 0.0119 + 0.0024 * smoothStep(0.095, 0.105, away);
  const away = ({ x }: Vector3) => Math.abs(x - barCentre.x);
  const barRadius = (_: number, point: Vector3) => radius(away(point));
  // The tape runs around the bar in a spiral.
  const wrap = (t: number, angle: number) => fract((t * 0.36) / 0.024 + angle / (2 * Math.PI));
  const edge = darker(tape, lightness(tape) > 0.5 ? 0.82 : 0.6);
  bins.add(
    "rubber",
    sweepTube(splinePoints(path, levelPick(detail, 5, 12, 48)), {
      radial: levelPick(detail, 4, 8, 12),
      w: barRadius,
      d: barRadius,
      caps: true,
      warp: hd
        ? (x, y, t, angle, point) => {
            if (away(point) < 0.1) return [x, y];
            const turn = wrap(t, angle);
            const ridge = 1 + 0.07 * (turn < 0.18 ? turn / 0.18 : 1 - (turn - 0.18) / 0.82);
            return [x * ridge, y * ridge];
          }
        : undefined,
      color: (t, x, y, position) =>
        away(position) < 0.1 ? palette.carbon : hi && wrap(t, Math.atan2(y, x)) < 0.12 ? edge : tape,
    }),
  );
  if (!hi) return;
  const [before, end] = path.slice(-2);
  const plug = end.clone().add(end.clone().sub(before).setLength(0.004));
  bins.add("carbon", tubeBetween(end, plug, 0.0148, 0.0145, levelPick(detail, 5, 10, 16), palette.carbon));
}

function buildHood(bins: PartBins, { accent }: BikeColours, detail: DetailSpec, s: number): void {
  const { hi, hd } = detail;
  const { carbon, grey, hood, silver } = palette;
  const onHood = (points: readonly (readonly [number, number, number])[]) =>
    points.map(([x, y, z]) => besideBar(s * x, y, z));
  bins.add(
    "rubber",
    sweepTube(
      splinePoints(
        onHood([
          [0.209, 0.004, 0.052],
          [0.21, 0.012, 0.09],
          [0.21, 0.017, 0.122],
          [0.211, 0.033, 0.142],
        ]),
        levelPick(detail, 2, 6, 14),
      ),
      {
        radial: levelPick(detail, 4, 8, 14),
        n: 2.6,
        caps: true,
        w: (t) => 0.0155 - 0.0055 * t ** 2,
        d: (t) => 0.0195 + 0.003 * Math.sin(Math.PI * t) - 0.012 * smoothStep(0.6, 1, t),
        color: (t, x, y) =>
          t > 0.9 && y > 0
            ? grey
            : hd && Math.abs(x) > 0.8 && t > 0.25 && t < 0.7 && Math.floor(40 * t) % 2 === 0
              ? 0x26272b
              : hood,
      },
    ),
  );
  if (!hi) {
    const [top, tip] = onHood([
      [0.21, 0, 0.125],
      [0.215, -0.12, 0.08],
    ]);
    bins.add("carbon", tubeBetween(top, tip, 0.006, 0.006, 4, carbon, false));
    return;
  }
  bins.add(
    "carbon",
    sweepTube(
      splinePoints(
        onHood([
          [0.21, 0, 0.128],
          [0.212, -0.04, 0.124],
          [0.214, -0.09, 0.106],
          [0.216, -0.128, 0.078],
        ]),
        hd ? 14 : 5,
      ),
      {
        radial: hd ? 10 : 5,
        n: 3,
        w: 0.0055,
        d: (t) => 0.0095 - 0.003 * t,
        color: (t) => (t < 0.08 ? silver : carbon),
        caps: true,
      },
    ),
  );
  if (hd)
    bins.add(
      "carbon",
      sweepTube(
        splinePoints(
          onHood([
            [0.207, -0.035, 0.118],
            [0.205, -0.075, 0.104],
          ]),
          3,
        ),
        { radial: 8, n: 3, w: 0.002, d: 0.007, color: accent, caps: true },
      ),
    );
}

function buildCable(bins: PartBins, detail: DetailSpec, s: number): void {
  const atSteerer = (up: number, ahead: number, x: number) =>
    moved(steerPivot, [up, steerAxis], [ahead, steerNormal]).add(at(s * x, 0, 0));
  const path = [
    besideBar(0.05 * s, -0.012, 0.004),
    besideBar(0.06 * s, -0.06, 0.035),
    atSteerer(0.03, 0.075, 0.028),
    atSteerer(0.018, 0.03, 0.012),
    atSteerer(0.018, 0.012, 0.008),
  ];
  bins.add(
    "carbon",
    sweepTube(splinePoints(path, levelPick(detail, 4, 10, 18)), {
      radial: levelPick(detail, 4, 5, 6),
      w: 0.0026,
      d: 0.0026,
      color: 0x141518,
    }),
  );
}
