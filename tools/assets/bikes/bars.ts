import { Vector3 } from "three";
import { lerp, smoothStep } from "../../../src/core/easing";
import { at, moved } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { tubeBetween } from "../../../src/world/riders/bikes/tubes";
import { colours } from "./colours";
import { sides } from "./forks";
import { across, pipe } from "./tubes";
import type { Workbench } from "./workbench";

const mirrored = (points: readonly Vector3[], side: number) => points.map(({ x, y, z }) => at(side * x, y, z));

interface SweptBarForm {
  /**
   * The left half from the middle to its end. The grip is the straight piece between the last two points; hands hold
   * its middle.
   */
  half: readonly Vector3[];
  colour: number;
  grip: number;
  /** How far the brake levers stand ahead of the grips; 0 for none. */
  lever?: number;
  /** Where the brake cables reach the frame; without it there are no cables. */
  cablesTo?: Vector3;
  /** How far the cables swing out ahead of both of their ends. */
  cableBow?: number;
}

/** The bar of a bike that is ridden upright. */
export function buildSweptBar(
  { fork, detail }: Pick<Workbench, "fork" | "detail">,
  { half, colour, grip, lever = 0.045, cablesTo, cableBow = 0.085 }: SweptBarForm,
): void {
  const { hi, hd, lc } = detail;
  const bar = pipe(detail, [...mirrored(half.slice(1), -1).toReversed(), ...half], 0.0112, colour, {
    segments: levelPick(detail, 6, 3 * lc, 3 * lc),
    radial: levelPick(detail, 4, 6, 10),
  });
  fork.add(colour === colours.black ? "carbon" : "metal", bar);
  for (const side of sides) {
    const [from, to] = mirrored(half.slice(-2), side);
    const along = to.clone().sub(from).normalize();
    // Direction from a grip to its lever: the more the grips point back, the more the levers hang below them.
    const ahead = new Vector3()
      .crossVectors(along, at(0, side, 0))
      .add(at(0, 0.7 * along.z, 0))
      .normalize();
    fork.add(
      "rubber",
      pipe(
        detail,
        [from, moved(to, [0.004, along])],
        (t) => 0.0158 + 0.0012 * Math.sin(Math.PI * t) - 0.002 * smoothStep(0.94, 1, t),
        grip,
        {
          segments: levelPick(detail, 1, 3, 10),
          caps: true,
        },
      ),
    );
    if (hd) {
      fork.add(
        "rubber",
        tubeBetween(from, moved(from, [0.006, along]), 0.0185, 0.0185, 14, grip),
        tubeBetween(moved(to, [-0.002, along]), moved(to, [0.005, along]), 0.018, 0.017, 14, grip),
      );
    }
    if (!hi || lever === 0) continue;
    const clamp = moved(from, [-0.022, along]);
    const pivot = moved(clamp, [0.03, ahead], [-0.006, at(0, 1, 0)]);
    fork.add(
      "carbon",
      tubeBetween(
        moved(clamp, [-0.009, along]),
        moved(clamp, [0.009, along]),
        0.0165,
        0.0165,
        detail.cyl,
        colours.black,
      ),
      tubeBetween(clamp, pivot, 0.0095, 0.0085, detail.cyl, colours.black),
    );
    const blade = [
      pivot,
      moved(pivot, [0.03, along], [lever - 0.03, ahead]),
      moved(pivot, [0.075, along], [lever - 0.025, ahead]),
      moved(pivot, [0.115, along], [lever - 0.032, ahead], [-0.004, at(0, 1, 0)]),
    ];
    fork.add(
      "metal",
      pipe(detail, blade, 0.0035, colours.steel, {
        side: at(0, 1, 0),
        w: 0.0058,
        segments: levelPick(detail, 1, 3, 8),
        radial: hd ? 8 : 4,
        caps: true,
      }),
    );
    if (!cablesTo) continue;
    const end = moved(cablesTo, [side * 0.012, at(1, 0, 0)]);
    const start = moved(pivot, [-0.012, along]);
    const cable = [
      start,
      moved(start, [-0.055, along], [0.15 * cableBow, at(0, 0, 1)]),
      at(0.35 * start.x, lerp(end.y, start.y, 0.55), Math.max(start.z, end.z) + cableBow),
      moved(end, [0.6 * cableBow, at(0, 0.5, 0.86)]),
      end,
    ];
    fork.add(
      "carbon",
      pipe(detail, cable, 0.0025, colours.cable, {
        segments: levelPick(detail, 0, 6, 22),
        radial: levelPick(detail, 0, 3, 5),
      }),
    );
  }
}

/** A tube that rises from the fork, and an arm to the bar. */
export function buildQuillStem(
  { fork, layout: { onSteerer }, detail }: Workbench,
  bar: Vector3,
  { rise, colour }: { rise: number; colour: number },
): void {
  const top = onSteerer(rise);
  const material = colour === colours.black ? "carbon" : "metal";
  fork.add(material, pipe(detail, [onSteerer(0.004), top], 0.0112, colour, { caps: true }));
  fork.add(
    material,
    pipe(detail, [onSteerer(rise - 0.012), bar], (t) => 0.0135 - 0.0015 * t, colour, { caps: true }),
  );
  if (!detail.hi) return;
  fork.add(
    material,
    across(detail, bar, -0.022, 0.022, 0.0172, colour),
    pipe(detail, [onSteerer(rise - 0.03), onSteerer(rise + 0.004)], 0.0145, colour, { caps: true }),
  );
  if (detail.hd)
    fork.add(
      "metal",
      tubeBetween(onSteerer(rise + 0.004), onSteerer(rise + 0.008), 0.006, 0.0055, 8, colours.darkMetal),
    );
}

interface DropBarForm {
  /** Middle of the bar where the stem holds it. */
  centre: Vector3;
  /** The left half from the stem to its end. */
  half: readonly Vector3[];
  /** Where along `half` the tape begins, as a share of the way. */
  tapeFrom: number;
  tape: number;
  /** The left hood from the bar to its tip; hands hold its top. */
  hood: readonly Vector3[];
  /** The left brake lever, below the hood. */
  lever: readonly Vector3[];
  /** Whether the bar's middle is built elsewhere, as a wing. */
  isWing?: boolean;
}

export function buildDropBar(
  { fork, detail }: Pick<Workbench, "fork" | "detail">,
  { centre, half, tapeFrom, tape, hood, lever, isWing }: DropBarForm,
): void {
  const { hi, hd } = detail;
  if (!isWing) fork.add("carbon", across(detail, centre, half[0].x, -half[0].x, 0.0158, colours.black));
  for (const side of sides) {
    const radius = (t: number) => (t < tapeFrom ? 0.0155 - 0.0035 * smoothStep(0, tapeFrom, t) : 0.0146);
    fork.add(
      "rubber",
      pipe(detail, mirrored(half, side), radius, (t) => (t < tapeFrom ? colours.black : tape), {
        segments: levelPick(detail, 6, 12, 34),
        radial: levelPick(detail, 4, 7, 10),
        caps: true,
        breaks: hi ? [tapeFrom] : undefined,
      }),
    );
    fork.add(
      "rubber",
      pipe(detail, mirrored(hood, side), (t) => 0.0165 - 0.0045 * t ** 2, colours.hood, {
        n: 2.6,
        d: (t) => 0.0205 + 0.004 * smoothStep(0.55, 0.9, t) - 0.011 * smoothStep(0.88, 1, t),
        segments: levelPick(detail, 2, 4, 9),
        radial: levelPick(detail, 4, 7, 12),
        caps: true,
      }),
    );
    fork.add(
      "carbon",
      pipe(detail, mirrored(lever, side), 0.0052, colours.carbon, {
        n: 3,
        d: (t) => 0.0095 - 0.0035 * t,
        segments: levelPick(detail, 1, 4, 10),
        radial: levelPick(detail, 3, 5, 8),
        caps: hi,
      }),
    );
    if (!hd) continue;
    const [before, end] = mirrored(half.slice(-2), side);
    fork.add(
      "carbon",
      tubeBetween(end, moved(end, [0.005, end.clone().sub(before).normalize()]), 0.0155, 0.0135, 12, colours.black),
    );
  }
}
