import { smoothStep } from "../../../src/core/easing";
import { clamp } from "../../../src/core/numbers";
import { darker } from "../../../src/world/riders/kitColors";
import { at, moved } from "../../../src/world/riders/bikes/bikeGeometry";
import { levelPick } from "../../../src/world/riders/bikes/detail";
import { splinePoints } from "../../../src/world/riders/bikes/paths";
import { sweepTube } from "../../../src/world/riders/bikes/sweepTube";
import { tubeBetween } from "../../../src/world/riders/bikes/tubes";
import { colours } from "./colours";
import { across, pipe, wire } from "./tubes";
import type { Workbench } from "./workbench";

interface SaddleForm {
  /**
   * Size of the saddle in metres: at most 0.26 wide, 0.33 long and, with its springs, 0.075 thick. When the program
   * moves a saddle to the rider's height, whatever lies outside of that room stays behind, except the post.
   */
  width: number;
  length: number;
  /** Width of the nose. */
  nose: number;
  /** Thickness of the padding. */
  thickness: number;
  colour: number;
  /** A groove along the middle. */
  hasChannel?: boolean;
  /** Two coils below the tail. */
  hasSprings?: boolean;
  /** Rivets and a rim like those of a leather saddle. */
  hasRivets?: boolean;
  rails?: number;
}

/** Builds the saddle, the top of whose cover passes through the catalog's saddle point. */
export function buildSaddle({ frame, layout: { saddle }, detail }: Workbench, form: SaddleForm): void {
  const { width, length, nose, thickness, colour, hasChannel, hasSprings, hasRivets, rails = colours.steel } = form;
  const from = (x: number, y: number, z: number) => at(x, y, z).add(saddle);
  const [tail, tip] = [-length / 2 - 0.004, length / 2 - 0.004];
  const round = (share: number) => Math.sqrt(Math.max(0.02, 1 - share ** 2));
  const halfWidth = (t: number) =>
    (width / 2 - 0.04 * width * smoothStep(0, 0.35, t) - (0.46 * width - nose / 2) * smoothStep(0.3, 0.78, t)) *
    (t < 0.11 ? round((0.11 - t) / 0.11) : 1) *
    (t > 0.93 ? round((t - 0.93) / 0.07) : 1);
  const depth = (t: number) =>
    (thickness / 2) * (1 - 0.25 * t) * (t < 0.06 ? 0.55 + 7.5 * t : 1) * (t > 0.95 ? 0.5 + 10 * (1 - t) : 1);
  const top = [
    from(0, 0.009, tail),
    from(0, 0.003, -0.27 * length),
    from(0, -0.0015, 0.05 * length),
    from(0, -0.003, 0.3 * length),
    from(0, -0.01, tip),
  ];
  const path = splinePoints(top, levelPick(detail, 5, 9, 22)).map((point) =>
    point.setY(point.y - depth(clamp((point.z - saddle.z - tail) / length, 0, 1))),
  );
  frame.add(
    "rubber",
    sweepTube(path, {
      radial: levelPick(detail, 6, 10, 20),
      n: 2.9,
      w: halfWidth,
      d: depth,
      caps: true,
      warp: (x, y, t) => [
        // The cover is narrower below, and may have a groove on top.
        x * (y < 0 ? 1 - 0.16 * y * y : 1),
        y > 0 && hasChannel
          ? y - 0.3 * (1 - x ** 2) ** 3 * y ** 4 * smoothStep(0.12, 0.3, t) * (1 - smoothStep(0.7, 0.88, t))
          : y,
      ],
      color: (t, x, y) =>
        y < -0.35
          ? darker(colour, 0.55)
          : hasChannel && detail.hi && Math.abs(x) < 0.12 && y > 0.5 && t > 0.2 && t < 0.8
            ? darker(colour, 0.6)
            : colour,
    }),
  );
  if (!detail.hi) return;
  const below = -thickness - 0.012;
  for (const side of [1, -1]) {
    const spread = hasSprings ? 0.3 * width : 0.026;
    const rail = [
      from(0.008 * side, -thickness * 0.7 - 0.006, tip - 0.035),
      from(0.019 * side, below - 0.006, 0.2 * length),
      from(0.021 * side, below - 0.012, 0),
      from(0.021 * side, below - 0.012, -0.12 * length),
      from(spread * side, hasSprings ? -0.07 : -thickness * 0.8, tail + 0.035),
    ];
    frame.add("metal", wire(detail, rail, 0.0035, rails));
    if (hasSprings) {
      const [turns, steps] = [4, levelPick(detail, 0, 16, 34)];
      const coil = Array.from({ length: steps + 1 }, (_, k) => {
        const angle = (k / steps) * turns * 2 * Math.PI;
        return from(
          side * spread + 0.0125 * Math.cos(angle),
          -0.071 + (k / steps) * (0.071 - thickness * 0.75),
          tail + 0.04 + 0.0125 * Math.sin(angle),
        );
      });
      frame.add("metal", sweepTube(coil, { radial: 4, w: 0.0026, d: 0.0026, color: colours.chrome }));
    }
    if (!hasRivets || !detail.hd) continue;
    for (const [x, z] of [
      [0.25, 0.014],
      [0.12, 0.009],
    ]) {
      frame.add(
        "metal",
        tubeBetween(
          from(side * x * width, 0.001, tail + z),
          from(side * x * width, 0.0075, tail + z - 0.002),
          0.0042,
          0.003,
          8,
          0xb98b4a,
        ),
      );
    }
  }
}

interface PostForm {
  radius: number;
  /** How far below the saddle the seat tube ends, and how far the post goes on inside it. */
  tubeEnd: number;
  inside: number;
  colour: number;
  /** Whether the post is narrow across the bike, like a wing. */
  isAero?: boolean;
}

/**
 * Builds the seat post. It has no ring of vertices between the seat tube's end and the clamp below the saddle: such a
 * ring would stay where it is when a rider lowers the saddle.
 */
export function buildPost(
  { frame, layout: { onPost }, detail }: Workbench,
  { radius, tubeEnd, inside, colour, isAero }: PostForm,
): void {
  const isMetal = colour !== colours.black && colour !== colours.carbon;
  frame.add(
    isMetal ? "metal" : "carbon",
    pipe(detail, [onPost(tubeEnd + inside), onPost(detail.hi ? 0.052 : 0.018)], radius, colour, {
      caps: true,
      ...(isAero ? { w: 0.75 * radius, d: 1.35 * radius, aero: 0.4 } : {}),
    }),
  );
  if (!detail.hi) return;
  const head = onPost(0.047);
  frame.add("carbon", across(detail, head, -0.024, 0.024, 0.0125, colours.grey));
  if (detail.hd)
    for (const ahead of [0.014, -0.014])
      frame.add("metal", tubeBetween(onPost(0.062, ahead), onPost(0.036, ahead), 0.0028, 0.0028, 6, colours.silver));
}

/** Builds the clamp around the seat tube's end. */
export function buildCollar(
  { frame, layout: { onPost }, detail }: Workbench,
  tubeEnd: number,
  radius: number,
  colour = colours.black,
): void {
  if (!detail.hi) return;
  frame.add(
    "metal",
    tubeBetween(onPost(tubeEnd + 0.012), onPost(tubeEnd - 0.003), radius + 0.0028, radius + 0.0028, detail.rad, colour),
  );
  if (!detail.hd) return;
  const bolt = onPost(tubeEnd + 0.005, -radius - 0.005);
  frame.add(
    "metal",
    tubeBetween(
      moved(bolt, [0.013, at(1, 0, 0)]),
      moved(bolt, [-0.013, at(1, 0, 0)]),
      0.0045,
      0.0045,
      8,
      colours.silver,
    ),
  );
}
